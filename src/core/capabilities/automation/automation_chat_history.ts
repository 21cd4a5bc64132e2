/** Keeps a run as a chat of its own, in the cloud and in the local store. */
import { randomUUID } from 'node:crypto'
import { LOCAL_ACTION_UPDATE } from '../../../base/assistant/chat_store.ts'
import { findSentMessage } from '../../../base/assistant/sent_messages.ts'
import { KeyedQueue } from '../../../base/async.ts'
import config from '../../../base/config.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { cloudClient } from '../../platform/http/core_http_client.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'
import { MentraChatLocalDao } from '../chat_store/mentra_chat_local_dao.ts'
import {
  keepSentMessage,
  keepUnsentMessage,
  type NewMessage,
  type SavedMessage,
  saveMessageToChat,
} from '../chat_store/saved_chat_message.ts'
import { assistantLogger } from '../opencode/common/assistant_logger.ts'
import { trimText } from '../opencode/common/text_utils.ts'

interface AutomationChatTurn {
  readonly taskId: string
  readonly taskName: string
  readonly userText: string
  readonly assistantText: string
  /** The small lines at the end of the text. */
  readonly subText?: string | undefined
  readonly requestId: string
  /** Of both messages. */
  readonly uid: string
}

const LOG = '[automation-chat-history]'

/**
 * The answer's place in its chat, or null without any. The turn is stored here first: the cloud may not take it, and
 * nobody can ask for it again.
 */
export async function saveAutomationChatHistoryTurn(turn: AutomationChatTurn): Promise<SavedMessage | null> {
  const question = trimText(turn.userText, 4000)
  const answer = trimText(turn.assistantText, 60_000)
  if (!question || !answer) return null
  const baseId = trimText(turn.requestId || turn.taskId, 160) || `automation-${Date.now()}`
  const shared = { uid: trimText(turn.uid, 200), chatName: trimText(turn.taskName, 120) }
  const asked = { ...shared, role: 'user', content: question, sid: `${baseId}-user` } as const
  const { subText } = turn
  const answered = { ...shared, role: 'assistant', content: answer, subText, sid: `${baseId}-assistant` } as const
  // By this form the pages know a chat that the cloud does not have.
  const chatId = `mentra-${Date.now()}-${randomUUID().slice(0, 8)}`
  for (const message of [asked, answered]) await keepUnsentMessage({ ...message, chatId })
  const { userId } = UserContext.getInstance()
  await MentraChatLocalDao.getInstance().setChatReadFlag({ userId, chatId, readFlag: false })
  const { place } = await sendChat(chatId)
  return { chatId, syncTime: '', uid: shared.uid, ...place }
}

/**
 * Sends what earlier runs have left here, unless somebody has read it: the pages may be going on with that chat. False when
 * something still waits.
 */
export async function sendWaitingRuns(): Promise<boolean> {
  const { userId } = UserContext.getInstance()
  const chats = await MentraChatLocalDao.getInstance().listChatSummaries(userId)
  const waiting = chats.filter(({ readFlag, localAction }) => !readFlag && localAction === LOCAL_ACTION_UPDATE)
  let isDone = true
  for (const { chatId } of waiting) isDone = (await sendChat(chatId, true)).isDone && isDone
  return isDone
}

/** A chat that two send at once would be there twice. */
const sending = new KeyedQueue()

/** The cloud may have what was sent before. `place` is that of the last message that it has. */
function sendChat(from: string, wasSent = false): Promise<{ place?: SavedMessage; isDone: boolean }> {
  return sending.run('chats', async () => {
    const chats = MentraChatLocalDao.getInstance()
    const { userId } = UserContext.getInstance()
    const detail = await chats.getChatDetail(userId, from)
    const waiting = (detail?.messages ?? []).flatMap(({ role, content, sid = '', uid, subText, localAction }) => {
      const isOfRun = sid.startsWith('automation-') && role !== 'system'
      return isOfRun && localAction === LOCAL_ACTION_UPDATE
        ? { chatName: detail?.name, role, content, sid, uid, subText }
        : []
    })
    let place = from.startsWith('mentra-') ? undefined : { chatId: from, syncTime: detail?.syncTime ?? '', uid: '' }
    for (const [count, message] of waiting.entries()) {
      const saved = await send({ ...message, ...(place && { ...place, uid: message.uid }) }, wasSent)
      if (!saved) return { ...(place && { place }), isDone: false }
      if (!place) {
        // all of it stands in one chat here, whatever becomes of the rest
        for (const next of waiting.slice(count + 1)) await keepUnsentMessage({ ...next, chatId: saved.chatId })
        await chats.removeChats({ userId, chatIds: [from] })
      }
      place = saved
    }
    return { ...(place && { place }), isDone: true }
  })
}

async function send(message: NewMessage, wasSent: boolean): Promise<SavedMessage | null> {
  try {
    const known = wasSent ? await findSentMessage(askCloud, message.sid, message.chatId) : ''
    if (known === undefined) return null
    return await (known ? keepSentMessage(message, known, LOG) : saveMessageToChat(message, LOG))
  } catch (error) {
    assistantLogger.warn(`${LOG} not sent`, errorMessage(error))
    return null
  }
}

async function askCloud(call: 'getEffectiveList' | 'getChatDetail', fields: object) {
  const { userId } = UserContext.getInstance()
  return (await cloudClient.post(config.URL_MENTRA_CHAT[call], { userId, ...fields })).data
}
