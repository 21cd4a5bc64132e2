/** What an agent elsewhere does, as its model's stream tells it. Providers write their tool calls in many ways. */
import { parseIfJson } from '../../../../../base/assistant/chat_store.ts'
import { buildDetailedToolActivity, buildToolStepActivity } from '../../../../../base/assistant/step_lines.ts'
import { fieldsOf } from '../../../../../base/is_record.ts'
import { listOf } from '../../../../../base/read_values.ts'
import { trimText } from '../../common/text_utils.ts'
import { choicesOf } from './builtin_sse_transport.ts'

type Fields = Readonly<Record<string, unknown>>

interface ToolCall {
  readonly name: string
  readonly input: unknown
}

const NAMES = ['name', 'tool_name', 'toolName', 'functionName', 'function_name']
const INPUTS = ['input', 'arguments', 'args', 'parameters']
/** These say that it is a call, not of what. */
const GENERIC_LABELS = [
  'function',
  'function_call',
  'tool_call',
  'tool',
  'response.function_call_arguments.delta',
  'response.output_item.added',
]

/** The step line of a streamed chunk; empty for one that only carries text. */
export function resolveToolActivityText(payload: unknown): string {
  const { toolActivity, tool_activity, progress, metadata } = fieldsOf(payload)
  const told = toolActivity ?? tool_activity ?? fieldsOf(progress).message ?? fieldsOf(metadata).toolActivity
  const [call] = collectToolCalls(payload)
  const line = call && (buildDetailedToolActivity(call.name, call.input) || buildToolStepActivity(call.name))
  return trimText(told, 1600) || (line ?? '')
}

export function collectToolCalls(payload: unknown): ToolCall[] {
  const { output, item, tool_call, function_call } = fieldsOf(payload)
  const inChoices = choicesOf(payload).flatMap((choice) => {
    const [delta, message] = [fieldsOf(choice.delta), fieldsOf(choice.message)]
    return [...listOf(delta.tool_calls), ...listOf(message.tool_calls), delta.function_call, message.function_call]
  })
  return [...inChoices, ...listOf(output), item, tool_call, function_call].flatMap(
    (one) => readCall(fieldsOf(one)) ?? [],
  )
}

function readCall(call: Fields): ToolCall | undefined {
  const own = fieldsOf(call.function)
  const nested =
    [own, call.tool, call.call, ...INPUTS.map((key) => parseIfJson(call[key]))].map(fieldsOf).find(nameIn) ?? {}
  const direct = trimText(own.name ?? firstOf(call, [...NAMES.slice(1), 'name']), 120)
  const name = [direct, nameIn(nested)].find((one) => one && !GENERIC_LABELS.includes(one.toLowerCase()))
  if (!name) return undefined
  const input = parseIfJson(call.input ?? own.arguments ?? firstOf(call, INPUTS) ?? firstOf(nested, INPUTS))
  // Some wrap the arguments once more.
  return { name, input: parseIfJson(firstOf(fieldsOf(input), INPUTS) ?? input) }
}

const firstOf = (fields: Fields, keys: readonly string[]): unknown =>
  keys.map((key) => fields[key]).find((value) => value !== undefined && value !== null)

const nameIn = (fields: Fields): string => trimText(firstOf(fields, NAMES), 120)
