/** Failures as the user reads them. */
import { fieldsOf, isRecord } from '../../../../base/is_record.ts'
import { trimText } from '../common/text_utils.ts'

export const FEATURE_OFF_MESSAGE = '溪溪Tessary已关闭'
export const CONNECTION_FAILED_MESSAGE = '溪溪服务连接失败，请稍后重试'

export function normalizeErrorMessage(failure: unknown): string {
  const [message] = extractPossibleErrorMessages(failure)
  return message ? normalizeProviderErrorMessage(message) : '溪溪调用失败'
}

export const normalizeProviderErrorMessage = (text: unknown): string => trimText(text) || 'OpenCode 会话执行失败'

/** The texts in an error or in one of the agent server's error records, the most specific first. */
export function extractPossibleErrorMessages(failure: unknown): string[] {
  const { message, data, cause } = fieldsOf(failure)
  const { content, message: dataMessage, error, responseBody } = fieldsOf(data)
  const texts = [message, content, dataMessage, fieldsOf(error).message, responseBody, fieldsOf(cause).message, failure]
  const found = texts.map((text) => trimText(text)).filter(Boolean)
  return found.length || !isRecord(failure) || failure instanceof Error ? found : [trimText(JSON.stringify(failure))]
}
