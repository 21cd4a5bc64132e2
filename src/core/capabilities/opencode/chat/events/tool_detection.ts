/** Which tools, skills and sub-agents a list of the agent's messages has used. */
import { fieldsOf } from '../../../../../base/is_record.ts'
import { listOf } from '../../../../../base/read_values.ts'
import { ensureArray, trimText } from '../../common/text_utils.ts'

const KINDS = ['tools', 'tool_calls', 'skillsUsed', 'agentsUsed'] as const

/** Names without repeats, sorted by their first use. */
export type ToolUsageSummary = Readonly<Record<(typeof KINDS)[number], readonly string[]>>

const NOTHING: ToolUsageSummary = { tools: [], tool_calls: [], skillsUsed: [], agentsUsed: [] }

/** The skill whose text a tool has answered. */
export const skillNameOf = (output: string): string | undefined =>
  (/<skill_content\s[^>]*?name="([^"]+)"/i.exec(output) ?? /skill:\s*([\w.-]+)/i.exec(output))?.[1]

export const detectToolsFromMessages = (messages: unknown): ToolUsageSummary =>
  listOf(messages).reduce<ToolUsageSummary>((summary, message) => {
    const { tools, tool_calls, agent, info, parts } = fieldsOf(message)
    const own = { ...NOTHING, tools: ensureArray(tools), tool_calls: ensureArray(tool_calls) }
    const agentsUsed = ensureArray([agent ?? fieldsOf(info).agent])
    return [{ ...own, agentsUsed }, ...listOf(parts).map(detectToolsFromPart)].reduce(
      mergeToolDetectionSummary,
      summary,
    )
  }, NOTHING)

export const mergeToolDetectionSummary = (first: ToolUsageSummary, second: ToolUsageSummary): ToolUsageSummary => {
  const join = (kind: (typeof KINDS)[number]) => [...new Set([...first[kind], ...second[kind]])]
  return {
    tools: join('tools'),
    tool_calls: join('tool_calls'),
    skillsUsed: join('skillsUsed'),
    agentsUsed: join('agentsUsed'),
  }
}

function detectToolsFromPart(part: unknown): ToolUsageSummary {
  const { tool, name, state, input, output, text } = fieldsOf(part)
  const inner = fieldsOf(state)
  const names = ensureArray([tool ?? name ?? inner.tool])
  const skill = skillNameOf(trimText(inner.output ?? output ?? text, 20_000))
  const agent = names[0] === 'task' ? (fieldsOf(inner.input).agent ?? fieldsOf(input).agent) : undefined
  return { tools: names, tool_calls: names, skillsUsed: ensureArray([skill]), agentsUsed: ensureArray([agent]) }
}
