/** Writes a message that no page has sent into a chat, in the cloud and in the local store. */
import { LOCAL_ACTION_UPDATE } from '../../../base/assistant/chat_store.ts'
import config from '../../../base/config.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { cloudClient } from '../../platform/http/core_http_client.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'
import { assistantLogger } from '../opencode/common/assistant_logger.ts'
import { trimText } from '../opencode/common/text_utils.ts'
import {
  extractResponseData,
  extractSavedChatId,
  extractSavedSyncTime,
  extractSavedUid,
  findServerMessageWithUid,
} from './cloud_chat_answers.ts'
import { MentraChatLocalDao } from './mentra_chat_local_dao.ts'

/** A message's place in its chat. */
export interface SavedMessage {
  readonly chatId: string
  readonly syncTime: string
  readonly uid: string
}

export interface NewMessage extends Partial<SavedMessage> {
  readonly role: 'user' | 'assistant'
  readonly content: string
  readonly sid: string
  readonly chatName?: string
  readonly attachments?: readonly object[]
  readonly model?: string
  /** The small lines of an answer. Its text ends with them too, since the notebook shows nothing else. */
  readonly subText?: string | undefined
}

const { URL_MENTRA_CHAT } = config

/** Without a `chatId` a new chat begins. Null when the cloud does not take the message; `log` begins the log lines. */
export async function saveMessageToChat(given: NewMessage, log: string): Promise<SavedMessage | null> {
  const { userId } = UserContext.getInstance()
  if (!userId) return null
  const { chatId = '', chatName, role, content, sid, uid, syncTime = '', attachments = [], model = '' } = given
  const createTime = Date.now()
  const message = {
    code: 0,
    role,
    content,
    contentType: 'text',
    attachments,
    sid,
    uid,
    model,
    createTime,
    subText: given.subText,
  }
  const form = { userId, message: JSON.stringify(message), syncTime, readFlag: 0, ...(chatId && { chatId }) }
  const { data: reply } = await cloudClient.post(URL_MENTRA_CHAT.saveChat, form)
  if (Number(reply.code) !== 200) {
    const text = trimText(reply.msg ?? reply.message, 800)
    assistantLogger.warn(`${log} saveChat failed`, { role, code: reply.code, message: text })
    return null
  }
  const data = extractResponseData(reply)
  const savedId = extractSavedChatId(data, chatId)
  if (!savedId) {
    assistantLogger.warn(`${log} saveChat returned empty server chatId`, { role, hasChatId: !!chatId })
    return null
  }
  const savedSyncTime = extractSavedSyncTime(data, syncTime)
  const copy = extractSavedUid(data) ? data : await resolveServerMessageFromDetail(userId, savedId, message, log)
  const savedUid = extractSavedUid(copy) || uid || ''
  const saved = { chatId: savedId, syncTime: savedSyncTime, uid: savedUid }
  await keepLocally({ ...saved, userId, chatName, message: { ...message, uid: savedUid } }, log)
  return saved
}

/** For one whose answer was lost: the cloud has it in this chat. */
export async function keepSentMessage({ chatName, ...message }: NewMessage, chatId: string, log: string) {
  const { userId } = UserContext.getInstance()
  await keepLocally({ userId, chatId, chatName, message: { ...message, createTime: Date.now() } }, log)
  return { chatId, syncTime: '', uid: message.uid ?? '' }
}

/** For one that the cloud has not taken: the pages keep it when they load its chat. */
export async function keepUnsentMessage({ chatId = '', chatName, ...message }: NewMessage): Promise<void> {
  const { userId } = UserContext.getInstance()
  const unsent = { ...message, createTime: Date.now(), localAction: LOCAL_ACTION_UPDATE }
  await MentraChatLocalDao.getInstance().saveChatMessage({ userId, chatId, chatName, message: unsent })
}

async function resolveServerMessageFromDetail(
  userId: string,
  chatId: string,
  sent: { role: string; content: string; sid: string },
  log: string,
): Promise<unknown> {
  try {
    const { data: reply } = await cloudClient.post(URL_MENTRA_CHAT.getChatDetail, { userId, chatId })
    if (Number(reply.code) === 200) return findServerMessageWithUid(reply.data, sent)
    assistantLogger.warn(`${log} getChatDetail failed while resolving server uid`, { chatId, code: reply.code })
  } catch (error) {
    const details = { chatId, role: sent.role, message: errorMessage(error) }
    assistantLogger.warn(`${log} getChatDetail exception while resolving server uid`, details)
  }
  return undefined
}

/** The chat is in the cloud already: without its local copy it comes with the next list. */
async function keepLocally(chat: Parameters<MentraChatLocalDao['saveChatMessage']>[0], log: string): Promise<void> {
  const { userId, chatId } = chat
  try {
    await MentraChatLocalDao.getInstance().saveChatMessage(chat)
    await MentraChatLocalDao.getInstance().setChatReadFlag({ userId, chatId, readFlag: false })
  } catch (error) {
    assistantLogger.warn(`${log} save local chat failed`, { chatId, message: errorMessage(error) })
  }
}
