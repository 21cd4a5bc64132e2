/** A model provider's failures as the user reads them. */
import { fieldsOf } from '../../../../base/is_record.ts'
import { parseJson } from '../../../../base/read_values.ts'
import { buildProviderProtocolMismatchMessage, isLikelyProviderProtocolMismatchError } from './provider_protocol.ts'
import { trimText } from './text_utils.ts'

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

/** By the status or the words of a provider that refuses in English. */
const REFUSALS: readonly [RegExp, string][] = [
  [/content[ _-]?(?:filter|policy|management)/i, '模型服务认为内容不合适，没有回答。请换一种说法，或换一个模型。'],
  [/\b402\b|insufficient (?:balance|credits?|funds)/i, '模型服务的余额不足。请充值后重试，或换一个模型。'],
  [/\b429\b|rate limit|too many requests|\bquota\b/i, '请求太频繁，或模型服务的额度已用完。请稍后重试，或换一个模型。'],
  [/\b403\b|forbidden/i, '模型服务拒绝了这次请求：当前账号可能没有使用这个模型的权限。'],
  [
    /\b404\b|model .*(?:not (?:found|exist)|does not exist)/i,
    '找不到这个模型或接口，请在「设置-模型」中检查模型名称和 Base URL。',
  ],
  [
    /connection (?:reset|(?:was )?closed)|premature close|other side closed|^\s*terminated$/i,
    '模型服务中断了连接。请重试。',
  ],
  [
    /ECONNREFUSED|ECONNRESET|ENOTFOUND|EAI_AGAIN|(?:cannot|unable to) connect|socket (?:connection|hang up)|fetch failed/i,
    '连接不上模型服务。请检查网络，以及「设置-模型」中的 Base URL。',
  ],
  [/timed? ?out/i, '模型服务没有及时回应。请稍后重试。'],
  [/\b5\d\d\b|overloaded|internal (?:server )?error/i, '模型服务暂时出错。请稍后重试。'],
]
/** The agent server quotes the whole piece, which says nothing to anybody. */
const UNREADABLE_PIECE = /(?:JSON parsing|type validation) failed/i
const REFUSED = '模型服务没有完成这次请求。'

/** One sentence for a provider's refusal; the empty text when it speaks for itself or is none. */
export function describeRefusal(text: string, status?: number): string {
  if (/\p{Script=Han}/u.test(text)) return ''
  const known = REFUSALS.find(([pattern]) => pattern.test(`${status ?? ''} ${text}`))
  return known?.[1] ?? (status ? REFUSED : '')
}

/** A failure passes several layers that each call this: a text that is ours already is not wrapped again. */
export function normalizeProviderErrorMessage(message: unknown, status?: number): string {
  const text = trimText(message)
  if (!text) return '溪溪没有完成这次回答，请重试'
  if (text.startsWith(AUTHENTICATION_TITLE)) return text
  if (isLikelyProviderProtocolMismatchError(text)) return buildProviderProtocolMismatchMessage(text)
  if (GATEWAY_PAGE.test(text))
    return GATEWAY_MESSAGES.find(([pattern]) => pattern.test(text))?.[1] ?? '模型服务暂时异常，请稍后重试。'
  const business = businessMessageOf(text) || businessMessageOf(objectAfterValueMarker(text))
  if (isLikelyContextLengthExceededError(business || text)) return buildContextLengthExceededMessage(business || text)
  if (business) return business
  if (UNREADABLE_PIECE.test(text)) return '模型服务传来的内容有一段无法读取，请重试。'
  if (status === 401 || AUTHENTICATION.test(text)) return AUTHENTICATION_TITLE + RAW_ERROR_LABEL + text
  const refusal = describeRefusal(text, status)
  return refusal ? `${refusal}\n${RAW_ERROR_LABEL}${text}` : text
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
