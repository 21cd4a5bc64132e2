/** Changes how the agent server asks the model, where its own way would lose an answer or its end. */
import type { OpencodeClient } from '@redizozeza-ai/sdk'
import type { Model } from '@redizozeza-ai/sdk/v2/client'
import { fieldsOf } from '../../../../base/is_record.ts'
import { DEFAULT_MODEL_OUTPUT_TOKENS } from '../common/model_limit.ts'

/** Nothing can be added to a note, or to anything else that our own tools make. */
const FILE_TOOLS = ['write', 'edit', 'bash']

interface Compaction {
  readonly sessionID: string
  readonly message: { readonly id: string }
}

/** The sessions whose model takes PDF files as they are. */
const pdfSessions = new Set<string>()

export const modelCallHooks = (client: OpencodeClient) => ({
  /** The server would ask the model to go on, and what it says to that would take the place of the answer. */
  'experimental.compaction.autocontinue': async (compaction: Compaction, output: { enabled: boolean }) => {
    output.enabled = await isWorkOpen(client, compaction)
  },

  'chat.params': async (
    { sessionID, agent, model }: { sessionID: string; agent: string; model: Model },
    output: { maxOutputTokens: number | undefined },
  ) => {
    // The title is written meanwhile, by a model of its own.
    if (model.capabilities.input.pdf) pdfSessions.add(sessionID)
    else if (agent !== 'title') pdfSessions.delete(sessionID)
    // The default stands for "nobody gave a limit". The server only keeps that much of the context free.
    if (model.limit.output === DEFAULT_MODEL_OUTPUT_TOKENS) output.maxOutputTokens = undefined
  },
})

/** The server says "read successfully" of a PDF, then that nobody can read it, and to tell the user so. */
export function assertReadable(sessionID: string, path: unknown): void {
  const type = /\.(pdf|docx|xlsx|pptx)$/i.exec(String(path))?.[1]?.toLowerCase()
  if (type && !(type === 'pdf' && pdfSessions.has(sessionID)))
    throw new Error(`read 不能读取 ${type} 文件。请用技能 ${type} 读取它。`)
}

/** What the model hears of a call that it has not finished, in place of the parser's words and all that it wrote. */
export function explainCutCall(args: unknown): string | undefined {
  const { tool, error } = fieldsOf(args)
  if (!String(error).includes('JSON parsing failed')) return undefined
  const advice = FILE_TOOLS.includes(String(tool)) ? '，或分几次写（先写开头，再逐段追加）' : ''
  return `没有执行 ${String(tool)}：参数不是完整的 JSON，多半是内容太长，写到一半被截断了。请缩短内容${advice}。`
}

/** When its conversation was compacted after the answer, the server hands over the summary as a sub-agent's result. */
export async function withSubAgentsAnswer(client: OpencodeClient, output: string): Promise<string> {
  const id = /^<task id="(ses\w+)"/.exec(output)?.[1]
  const { data = [] } = id ? await client.session.messages({ path: { id } }) : {}
  const said = data.flatMap(({ info, parts }) => (info.role === 'assistant' ? { isSummary: info.summary, parts } : []))
  const answer = said.at(-1)?.isSummary && said.findLast(({ isSummary }) => !isSummary)
  const text = answer && answer.parts.flatMap((part) => (part.type === 'text' ? part.text : [])).join('\n')
  return text
    ? output.replace(/(<task_result>\n)[^]*(\n<\/task_result>)/, (_all, start, end) => start + text + end)
    : output
}

/** False when the last message before the compaction was an answer; the core itself has a cut one finished. */
async function isWorkOpen(client: OpencodeClient, { sessionID, message }: Compaction): Promise<boolean> {
  const { data = [] } = await client.session.messages({ path: { id: sessionID } })
  const last = data[data.findIndex(({ info }) => info.id === message.id) - 1]
  if (last?.info.role !== 'assistant') return true
  const { finish } = last.info
  return finish !== 'stop' && (finish !== 'length' || last.parts.some(({ type }) => type === 'tool'))
}
