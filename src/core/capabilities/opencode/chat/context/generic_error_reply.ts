/** A provider's sentence for any failure, which it also sends when the conversation has grown too long. */
import { buildContextLengthExceededMessage } from '../../common/chat_session_utils.ts'
import { trimText } from '../../common/text_utils.ts'
import type { RuntimeRef } from '../runtime/runtime_bootstrap.ts'
import { assessSessionContextLimitRisk } from './session_preflight_compaction.ts'

export const GENERIC_UNEXPECTED_ERROR_REPLY =
  '很抱歉，出现了一个意外错误。请您稍后再尝试操作，如果问题仍然存在，请联系我们的客服团队。'

export const isGenericUnexpectedErrorReply = (reply: string): boolean =>
  trimText(reply, 600).replace(/\s+/g, '').includes(GENERIC_UNEXPECTED_ERROR_REPLY)

/** The failure that such a reply stands for; empty when the conversation is not the reason. */
export async function resolvePossibleContextLimitMessageForGenericReply(
  runtime: RuntimeRef,
  { sessionId, model, reply }: { sessionId: string; model?: string; reply: string },
): Promise<string> {
  if (!isGenericUnexpectedErrorReply(reply)) return ''
  const risk = await assessSessionContextLimitRisk(runtime, sessionId, model)
  if (!risk.highRisk) return ''
  const detail = [
    '模型返回通用异常，当前会话上下文已接近模型输入上限',
    `当前估算 token=${risk.comparableTokens}`,
    `模型上限 token=${risk.maxInputTokens}`,
    `高风险阈值 token=${risk.riskThresholdTokens}`,
  ]
  return buildContextLengthExceededMessage(detail.join('；'))
}
