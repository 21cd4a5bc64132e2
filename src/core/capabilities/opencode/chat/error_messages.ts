/** Failures as the user reads them. */
import { fieldsOf } from '../../../../base/is_record.ts'
import { extractPossibleErrorMessages, normalizeProviderErrorMessage } from '../common/chat_session_utils.ts'

export const FEATURE_OFF_MESSAGE = '溪溪Tessary已关闭'
export const NO_REPLY_MESSAGE = '模型未返回可展示的回复，请检查模型配置或稍后重试。'
export const CONNECTION_FAILED_MESSAGE = '溪溪服务连接失败，请稍后重试'

export function normalizeErrorMessage(failure: unknown): string {
  const [message] = extractPossibleErrorMessages(failure)
  if (!message) return '溪溪调用失败'
  // The agent server's message leaves out what tells a wrong key or a gateway's page: the status and the body.
  const { statusCode, responseBody } = fieldsOf(fieldsOf(failure).data)
  if (typeof responseBody === 'string' && /^\s*<(?:!doctype|html)/i.test(responseBody))
    return normalizeProviderErrorMessage(`<html> ${Number(statusCode)} ${message}`)
  return normalizeProviderErrorMessage(message, Number(statusCode))
}
