import { parseIfJson } from '../../../base/assistant/chat_store.ts'
import { fieldsOf } from '../../../base/is_record.ts'

export const ABORTED_TEXT = '已中断'

const HTML_PAGE = /<(?:html|body|title)[\s>]/i
const GATEWAY_PAGE = /\b(?:502\s+bad\s+gateway|503\s+service\s+unavailable|gateway\s+time-?out|nginx)\b/i
const GATEWAY_TEXTS = [
  [/\b504\b|time-?out/i, '模型服务响应超时，请稍后重试。'],
  [/\b502\b|bad\s+gateway/i, '模型服务网关异常，请稍后重试。'],
  [/\b503\b|service\s+unavailable/i, '模型服务暂时不可用，请稍后重试。'],
] as const

/** Any failure as a sentence for the user; empty when it says nothing. */
export function extractBridgeErrorMessage(failure: unknown): string {
  if (typeof failure === 'object' && failure !== null) {
    const { error, message, msg, data } = fieldsOf(failure)
    const candidates = [fieldsOf(error).message, message, msg, fieldsOf(data).message, fieldsOf(data).error, error]
    return candidates.map(extractBridgeErrorMessage).find(Boolean) ?? ''
  }
  const isReadable = typeof failure === 'string' || (typeof failure === 'number' && failure !== 0)
  const text = isReadable ? String(failure).trim().slice(0, 2000) : ''
  const parsed = /^[[{]/.test(text) ? parseIfJson(text) : undefined
  const inner = typeof parsed === 'object' ? extractBridgeErrorMessage(parsed) : ''
  if (inner) return inner
  if (/\b(?:aborterror|aborted)\b/i.test(text)) return ABORTED_TEXT
  if (!HTML_PAGE.test(text) && !GATEWAY_PAGE.test(text)) return text
  return GATEWAY_TEXTS.find(([sign]) => sign.test(text))?.[1] ?? '模型服务暂时异常，请稍后重试。'
}
