/** Keeps a run as a chat of its own, in the cloud and in the local store. */
import config from '../../../base/config.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { coreHttpClient } from '../../platform/http/core_http_client.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'
import {
  extractResponseData,
  extractSavedChatId,
  extractSavedSyncTime,
  extractSavedUid,
  findServerMessageWithUid,
} from '../chat_store/cloud_chat_answers.ts'
import { MentraChatLocalDao } from '../chat_store/mentra_chat_local_dao.ts'
import { assistantLogger } from '../opencode/common/assistant_logger.ts'
import { trimText } from '../opencode/common/text_utils.ts'

export interface AutomationChatTurn {
  readonly taskId: string
  readonly taskName: string
  readonly userText: string
  readonly assistantText: string
  readonly requestId: string
  /** Of both messages. */
  readonly uid: string
}

export interface SavedTurn {
  readonly chatId: string
  readonly syncTime: string
  readonly uid: string
}

interface Message extends Partial<SavedTurn> {
  readonly role: 'user' | 'assistant'
  readonly content: string
  readonly sid: string
  readonly chatName: string
}

const LOG = '[automation-chat-history]'
const { URL_MENTRA_CHAT } = config

/** The answer's place in the chat, or null when the turn is not saved. */
export async function saveAutomationChatHistoryTurn(turn: AutomationChatTurn): Promise<SavedTurn | null> {
  const question = trimText(turn.userText, 4000)
  const answer = trimText(turn.assistantText, 60_000)
  if (!question || !answer) return null
  const baseId = trimText(turn.requestId || turn.taskId, 160) || `automation-${Date.now()}`
  const shared = { uid: trimText(turn.uid, 200), chatName: trimText(turn.taskName, 120) }
  const asked = await saveMessage({ ...shared, role: 'user', content: question, sid: `${baseId}-user` })
  if (!asked) return null
  const { chatId, syncTime } = asked
  const answered = {
    ...shared,
    chatId,
    syncTime,
    role: 'assistant',
    content: answer,
    sid: `${baseId}-assistant`,
  } as const
  return saveMessage(answered)
}

async function saveMessage({ chatId = '', chatName, ...given }: Message): Promise<SavedTurn | null> {
  const { userId } = UserContext.getInstance()
  if (!userId) return null
  const { role, content, sid, uid, syncTime = '' } = given
  const createTime = Date.now()
  const message = { code: 0, role, content, contentType: 'text', attachments: [], sid, uid, model: '', createTime }
  const form = { userId, message: JSON.stringify(message), syncTime, readFlag: 0, ...(chatId && { chatId }) }
  const { data: reply } = await coreHttpClient.post(URL_MENTRA_CHAT.saveChat, form)
  if (Number(reply.code) !== 200) {
    const text = trimText(reply.msg ?? reply.message, 800)
    assistantLogger.warn(`${LOG} saveChat failed`, { role, code: reply.code, message: text })
    return null
  }
  const data = extractResponseData(reply)
  const savedId = extractSavedChatId(data, chatId)
  if (!savedId) {
    assistantLogger.warn(`${LOG} saveChat returned empty server chatId`, { role, hasChatId: !!chatId })
    return null
  }
  const savedSyncTime = extractSavedSyncTime(data, syncTime)
  const copy = extractSavedUid(data) ? data : await resolveServerMessageFromDetail(userId, savedId, message)
  const savedUid = extractSavedUid(copy) || uid || ''
  await keepLocally({
    userId,
    chatId: savedId,
    chatName,
    syncTime: savedSyncTime,
    message: { ...message, uid: savedUid },
  })
  return { chatId: savedId, syncTime: savedSyncTime, uid: savedUid }
}

async function resolveServerMessageFromDetail(
  userId: string,
  chatId: string,
  sent: { role: string; content: string; sid: string },
): Promise<unknown> {
  try {
    const { data: reply } = await coreHttpClient.post(URL_MENTRA_CHAT.getChatDetail, { userId, chatId })
    if (Number(reply.code) === 200) return findServerMessageWithUid(reply.data, sent)
    assistantLogger.warn(`${LOG} getChatDetail failed while resolving server uid`, { chatId, code: reply.code })
  } catch (error) {
    const details = { chatId, role: sent.role, message: errorMessage(error) }
    assistantLogger.warn(`${LOG} getChatDetail exception while resolving server uid`, details)
  }
  return undefined
}

/** The chat is in the cloud already: without its local copy it comes with the next list. */
async function keepLocally(chat: Parameters<MentraChatLocalDao['saveChatMessage']>[0]): Promise<void> {
  const { userId, chatId } = chat
  try {
    await MentraChatLocalDao.getInstance().saveChatMessage(chat)
    await MentraChatLocalDao.getInstance().setChatReadFlag({ userId, chatId, readFlag: false })
  } catch (error) {
    assistantLogger.warn(`${LOG} save local chat failed`, { chatId, message: errorMessage(error) })
  }
}
