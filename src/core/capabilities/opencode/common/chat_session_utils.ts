/** A model provider's failures as the user reads them. */
import { fieldsOf } from '../../../../base/is_record.ts'
import { parseJson } from '../../../../base/read_values.ts'
import { buildProviderProtocolMismatchMessage, isLikelyProviderProtocolMismatchError } from './provider_protocol.ts'
import { trimText } from './text_utils.ts'

export const SESSION_FAILED_MESSAGE = 'OpenCode 会话执行失败'

const CONTEXT_LENGTH_TITLE = '当前任务执行过程中上下文已超过模型输入上限'
const AUTHENTICATION_TITLE = '模型鉴权失败：API Key 无效或已过期，请在「设置-模型」中更新令牌后重试。'
const RAW_ERROR_LABEL = '原始错误：'

const GATEWAY_PAGE =
  /<(?:html|body|title)[\s>]|\b(?:gateway\s+time-?out|502\s+bad\s+gateway|503\s+service\s+unavailable|nginx)\b/i
const GATEWAY_MESSAGES: readonly [RegExp, string][] = [
  [/\b504\b|time-?out/i, '模型服务响应超时，请稍后重试。'],
  [/\b502\b|bad\s+gateway/i, '模型服务网关异常，请稍后重试。'],
  [/\b503\b|service\s+unavailable/i, '模型服务暂时不可用，请稍后重试。'],
]
/** A blank stands for any run of white space, "_" and "-". */
const CONTEXT_LENGTH_PATTERNS = [
  'context length (?:exceeded|overflow|limit)',
  'maximum context length',
  'max(?:imum)? context window',
  String.raw`token (?:limit|length) (?:exceeded|overflow|too\s+long)`,
  'too many tokens',
  '(?:input|prompt) is too long',
  'exceed(?:ed|s)? (?:the )?max(?:imum)? (?:context|input) (?:length|window|token)',
  '(?:上下文|输入|token).*(?:超限|超出|超过|过长)',
  // The agent server's own words, after it has tried to shorten the conversation.
  'too large to compact',
].map((pattern) => new RegExp(pattern.replaceAll(' ', String.raw`[_\s-]*`), 'i'))
const AUTHENTICATION =
  /invalid token|(?:invalid|incorrect) api key|unauthorized|\b401\b|无效的令牌|令牌无效|鉴权失败|api\s*key.*无效/i

/** A failure passes several layers that each call this: a text that is ours already is not wrapped again. */
export function normalizeProviderErrorMessage(message: unknown, status?: number): string {
  const text = trimText(message)
  if (!text) return SESSION_FAILED_MESSAGE
  if (text.startsWith(AUTHENTICATION_TITLE)) return text
  if (isLikelyProviderProtocolMismatchError(text)) return buildProviderProtocolMismatchMessage(text)
  if (GATEWAY_PAGE.test(text))
    return GATEWAY_MESSAGES.find(([pattern]) => pattern.test(text))?.[1] ?? '模型服务暂时异常，请稍后重试。'
  const business = businessMessageOf(text) || businessMessageOf(objectAfterValueMarker(text))
  if (isLikelyContextLengthExceededError(business || text)) return buildContextLengthExceededMessage(business || text)
  if (business) return business
  return status === 401 || AUTHENTICATION.test(text) ? AUTHENTICATION_TITLE + RAW_ERROR_LABEL + text : text
}

export const isLikelyContextLengthExceededError = (text: unknown): boolean =>
  CONTEXT_LENGTH_PATTERNS.some((pattern) => pattern.test(trimText(text, 4000)))

export function buildContextLengthExceededMessage(detail: unknown): string {
  const text = trimText(detail)
  if (text.includes(CONTEXT_LENGTH_TITLE) && text.includes(RAW_ERROR_LABEL)) return text
  return `${CONTEXT_LENGTH_TITLE}。建议拆分任务，并在新的会话中继续。\n${RAW_ERROR_LABEL}${text || '未知上下文超限错误'}`
}

/** The texts in an error or in one of the agent server's error records, the most specific first. */
export function extractPossibleErrorMessages(failure: unknown): string[] {
  if (!failure) return []
  const { message, data, cause } = fieldsOf(failure)
  const { content, message: dataMessage, error, responseBody } = fieldsOf(data)
  const texts = [message, content, dataMessage, fieldsOf(error).message, responseBody, fieldsOf(cause).message, failure]
  const found = texts.map((text) => trimText(text)).filter(Boolean)
  if (found.length || failure instanceof Error) return found
  try {
    return [trimText(JSON.stringify(failure))].filter(Boolean)
  } catch {
    return [] // a record that holds itself has no text
  }
}

/** The message of the maker's failure envelope; the empty text for any other payload. */
export function extractBuiltinSseBusinessErrorMessage(payload: unknown): string {
  const { code, status, data, msg, message } = fieldsOf(payload)
  const isFailure = (Number.isFinite(Number(code)) && Number(code) !== 0) || trimText(status, 32) === '2'
  return isFailure ? trimText(fieldsOf(data).content ?? fieldsOf(data).message ?? msg ?? message, 1200) : ''
}

const businessMessageOf = (json: string): string => extractBuiltinSseBusinessErrorMessage(parseJson(json))

/** The agent server quotes an answer that it cannot read as "Value: {…}", with more text after it. */
function objectAfterValueMarker(text: string): string {
  const rest = /Value:[^{]*(\{.*)/s.exec(text)?.[1] ?? ''
  let depth = 0
  for (const { 0: token, index } of rest.matchAll(/"(?:[^"\\]|\\.)*"|[{}]/gs)) {
    if (token === '{') depth++
    else if (token === '}' && --depth === 0) return rest.slice(0, index + 1)
  }
  return ''
}
