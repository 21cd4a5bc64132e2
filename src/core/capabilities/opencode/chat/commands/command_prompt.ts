/** "/name" at the start of a message puts the text of that command into the prompt. */
import { createHash } from 'node:crypto'
import { errorMessage } from '../../../../../base/error_message.ts'
import { assistantLogger } from '../../common/assistant_logger.ts'
import { trimText } from '../../common/text_utils.ts'
import { COMMAND_LOG, normalizeCommandName, parseCommandFile, readCommandFile } from './command_files.ts'

const MAX_COMMAND_PROMPT_BODY_CHARS = 8000

export interface ResolvedCommandPrompt {
  readonly name: string
  readonly source: 'cache'
  readonly expandedBody: string
  /** Of the whole body, also when it was cut. */
  readonly bodyLength: number
  readonly bodyHash: string
  readonly bodyTruncated: boolean
}

/** The menu of the chat input puts an invisible U+2064 on both sides of a command. */
export const stripCommandRenderMarkers = (text: string): string =>
  text.replace(/\u2064\s*\/[^\u2064\n]+?\s*\u2064\s*/g, '').trim()

/** Never fails: a command that cannot be read is no command. */
export async function resolveCommandPromptForInput(message: string): Promise<ResolvedCommandPrompt | undefined> {
  const [, typed, rest = ''] = /^\s*\/([\p{L}\p{M}\p{N}_.:-]+)(?:\s([\s\S]*))?$/u.exec(message) ?? []
  const requested = normalizeCommandName(typed)
  const file = requested ? await loadCommandPromptDefinition(requested) : undefined
  if (!file?.body) return undefined
  const argumentsText = trimText(stripCommandRenderMarkers(rest), 20_000)
  const summary = {
    name: normalizeCommandName(file.name) || requested,
    source: 'cache',
    bodyLength: file.body.length,
    bodyHash: createHash('sha256').update(file.body).digest('hex').slice(0, 16),
    bodyTruncated: file.body.length > MAX_COMMAND_PROMPT_BODY_CHARS,
  } as const
  assistantLogger.info(`${COMMAND_LOG} matched explicit command input`, { ...summary, hasArguments: !!argumentsText })
  const expandedBody = file.body.slice(0, MAX_COMMAND_PROMPT_BODY_CHARS).replaceAll('$ARGUMENTS', () => argumentsText)
  return { ...summary, expandedBody }
}

export function buildCommandPromptBlock(command?: ResolvedCommandPrompt): string {
  if (!command?.expandedBody) return ''
  return [
    '本轮用户显式触发了本地 command prompt。',
    '以下固定文本只适用于当前请求，不是系统长期规则，也不是用户前台输入；不要在最终答案中提及该内部 command，除非用户明确询问。',
    `commandName: ${command.name}`,
    `commandSource: ${command.source}`,
    `bodyHash: ${command.bodyHash}`,
    `bodyLength: ${command.bodyLength}`,
    ...(command.bodyTruncated ? [`注意：固定文本已按 ${MAX_COMMAND_PROMPT_BODY_CHARS} 字符预算截断。`] : []),
    '固定文本：',
    command.expandedBody,
  ].join('\n')
}

async function loadCommandPromptDefinition(name: string) {
  try {
    const content = await readCommandFile(name)
    return content === undefined ? undefined : parseCommandFile(content)
  } catch (error) {
    const details = { name, source: 'cache', error: errorMessage(error) }
    assistantLogger.warn(`${COMMAND_LOG} 读取 command prompt 失败`, details)
    return undefined
  }
}
