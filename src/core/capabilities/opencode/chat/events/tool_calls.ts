/** What has become of a turn's tool calls, in all its prompts and sub-agents. */
import type { ToolPart } from '@redizozeza-ai/sdk/v2/client'
import {
  CHANGING_TOOL_LABELS,
  OPENCODE_CHAT_STEP_COPY as COPY,
} from '../../../../../base/assistant/opencode_chat_step_copy.ts'
import { buildDetailedToolActivity } from '../../../../../base/assistant/step_lines.ts'
import { fieldsOf } from '../../../../../base/is_record.ts'
import { extractUserFacingResultFromToolOutputs } from '../reply/tool_results.ts'

interface EndedCall {
  readonly tool: string
  /** As the user is shown it. */
  readonly step: string
  /** Of what it creates or renames. One that was refused as a link holds the one that is taken then. */
  readonly title: string
  readonly failure: ReturnType<typeof failureOf>
  readonly start: number
  readonly end: number
  /** What the memory tool has stored. */
  readonly remembered: string
}

export class ToolCalls {
  private readonly calls = new Map<string, EndedCall>()

  take({ id, tool: called, state }: ToolPart): void {
    if (state.status !== 'completed' && state.status !== 'error') return
    // The server's stand-in for a call that it could not parse.
    const isInvalid = called === 'invalid'
    const tool = isInvalid ? String(state.input.tool) : called
    const failure = isInvalid ? '未成功' : failureOf(state, fieldsOf(state.metadata))
    const isStored = tool === 'memory' && !failure && state.status === 'completed'
    const remembered = isStored ? extractUserFacingResultFromToolOutputs([state.output]) : ''
    const title = [state.input.title, state.input.name].find((one) => typeof one === 'string') ?? ''
    const step = buildDetailedToolActivity(tool, state.input)
    this.calls.set(id, { tool, step, title, failure, ...state.time, remembered })
  }

  /** Of those that have done their work or were refused by the user. */
  get completedToolNames(): ReadonlySet<string> {
    return new Set(this.settled.map(({ tool }) => tool))
  }

  /** For the small line under the answer: which changes were not made, whatever it says, and what is remembered now. */
  get summary(): string {
    const undone = [...this.calls.values()].filter(
      ({ tool, title, failure, end }) =>
        failure === '未成功' &&
        CHANGING_TOOL_LABELS.has(tool) &&
        !this.settled.some(
          (later) =>
            later.tool === tool && (!title || title.includes(later.title)) && !later.failure && later.start >= end,
        ),
    )
    const steps = [...new Set(undone.map(({ step }) => step))].join('、')
    const remembered = this.settled.map((call) => call.remembered)
    return [steps && COPY.undoneChangesPrefix + steps, ...remembered].filter(Boolean).join('\n')
  }

  private get settled(): EndedCall[] {
    return [...this.calls.values()].filter(({ failure }) => failure !== '未成功')
  }
}

/** Our own tools and commands end in good order also when they have not done their work. */
export function failureOf(
  state: ToolPart['state'],
  { ok, exit, isRefused }: Record<string, unknown>,
): '已拒绝' | '未成功' | undefined {
  if (isRefused === true) return '已拒绝'
  if (state.status === 'error') return /rejected|dismissed/.test(state.error) ? '已拒绝' : '未成功'
  return state.status === 'completed' && (ok === false || Number(exit) > 0) ? '未成功' : undefined
}
