/** What the bot service's complaints mean for the user. */
import { fieldsOf } from '../../../base/is_record.ts'
import { trimText } from '../opencode/common/text_utils.ts'

export const WECHAT_BINDING_GONE = '微信绑定已失效，可能已在其他平台重新绑定，请重新扫码'

const INVALID_BINDING =
  /session timeout|session expired|invalid token|token invalid|token expired|invalid access token|unauthorized|forbidden|微信连接超时|登录态失效|会话过期|凭证无效|token ?失效|token 无效|(?:errcode|ret)\s*=\s*-14(?!\d)|http\s+40[13](?!\d)/i
const EXPIRED_CONTEXT = /\bret(?:code)?\s*=\s*-2(?!\d)|context[ _]token/i

export const isWechatBindingInvalidError = (text: unknown): boolean => INVALID_BINDING.test(trimText(text, 1200))

export function normalizeWechatNotificationError(value: unknown): string {
  const text = trimText(value, 800)
  if (EXPIRED_CONTEXT.test(text)) return '微信通知发送上下文已过期，请先在微信给助手发送一条消息，刷新连接后再试'
  return isWechatBindingInvalidError(text) ? '微信连接已失效，请重新连接微信后再试' : text
}

export function normalizeWechatBindingInvalidError(value: unknown): string {
  const text = trimText(value, 800)
  return isWechatBindingInvalidError(text) ? WECHAT_BINDING_GONE : text
}

/** Empty when the answer reports no error. */
export function extractWechatApiError(body: unknown): string {
  const fields = fieldsOf(body)
  const message = trimText(fields.errmsg ?? fields.error ?? fields.message ?? fields.msg, 300)
  const code = (name: string, ...fine: number[]) => {
    const value = fields[name]
    const number = typeof value === 'number' || (typeof value === 'string' && value.trim()) ? Number(value) : 0
    return Number.isFinite(number) && number !== 0 && !fine.includes(number) ? `${name}=${String(value)}` : ''
  }
  const join = (...parts: string[]) => parts.filter(Boolean).join(' | ')
  const codes = join(code('errcode'), code('ret'))
  const summary = join(codes, message)
  const known = normalizeWechatNotificationError(summary)
  if (known !== trimText(summary, 800)) return known
  const refusal = fields.success === false ? 'success=false' : ''
  return join(refusal, codes, code('retcode'), code('code', 200), normalizeWechatNotificationError(message))
}
