/** Writes to the bound WeChat user without being asked. */
import { errorMessage } from '../../../base/error_message.ts'
import { assistantLogger } from '../opencode/common/assistant_logger.ts'
import { sanitizeWechatOutgoingText, trimText } from '../opencode/common/text_utils.ts'
import { WECHAT_TEXT_CHUNK_LIMIT, readWechatRecentContext, readWechatToken } from './wechat_acp_storage.ts'
import { normalizeWechatNotificationError } from './wechat_api_error.ts'
import { requestWechatApiPost } from './wechat_bot_request.ts'

export interface WechatPushRequest {
  readonly taskName: string
  readonly sessionId: string
  readonly reply: string
}

export type WechatPushResult =
  | { readonly success: true; readonly skipped?: true }
  | { readonly success: false; readonly error: string }

const LOG = '[wechat-automation]'
const PUSH_TIMEOUT_MS = 15_000

/** Never fails. Of several pieces, those before a failure have arrived. */
export async function sendWechatAutomationResult(request: WechatPushRequest): Promise<WechatPushResult> {
  const ids = { taskName: trimText(request.taskName, 160), sessionId: trimText(request.sessionId, 180) }
  try {
    const login = await readWechatToken()
    if (!login?.userId) {
      assistantLogger.warn(`${LOG} push failed because token or target user is missing`)
      return { success: false, error: '微信未连接，请先重新连接微信后再试' }
    }
    const chunks = splitWechatText(sanitizeWechatOutgoingText(request.reply))
    if (!chunks.length) {
      assistantLogger.info(`${LOG} skip push because reply is empty`, ids)
      return { success: true, skipped: true }
    }
    const recent = await readWechatRecentContext(login.userId)
    assistantLogger.info(`${LOG} start push`, { ...ids, chunks: chunks.length, contextSavedAt: recent?.savedAt })
    for (const text of chunks) {
      const msg = {
        from_user_id: '',
        to_user_id: login.userId,
        client_id: `mentra-automation-${Date.now()}-${Math.random().toString(36).slice(2, 10)}`,
        message_type: 2,
        message_state: 2,
        ...(recent && { context_token: recent.contextToken }),
        item_list: [{ type: 1, text_item: { text } }],
      }
      const limit = { timeoutMs: PUSH_TIMEOUT_MS, timeoutText: '微信通知发送超时' }
      await requestWechatApiPost({ login, path: 'ilink/bot/sendmessage', fields: { msg }, ...limit })
    }
    assistantLogger.info(`${LOG} push success`, ids)
    return { success: true }
  } catch (error) {
    const reason = normalizeWechatNotificationError(errorMessage(error)) || '微信通知发送失败'
    assistantLogger.warn(`${LOG} push failed`, { ...ids, reason })
    return { success: false, error: reason }
  }
}

/** In pieces that one message holds, cut at the ends of lines where there are any. */
export function splitWechatText(text: string): string[] {
  const chunks: string[] = []
  let rest = trimText(text, 60_000)
  while (rest.length > WECHAT_TEXT_CHUNK_LIMIT) {
    const line = rest.lastIndexOf('\n', WECHAT_TEXT_CHUNK_LIMIT)
    // a character of two units stays whole
    const isSplit = /[\uD800-\uDBFF]$/.test(rest.slice(0, WECHAT_TEXT_CHUNK_LIMIT))
    const cut = line > 0 ? line : WECHAT_TEXT_CHUNK_LIMIT - Number(isSplit)
    chunks.push(rest.slice(0, cut))
    rest = rest.slice(cut).replace(/^\n/, '')
  }
  return rest ? [...chunks, rest] : chunks
}
