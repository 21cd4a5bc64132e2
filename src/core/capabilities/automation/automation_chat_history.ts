/** Keeps a run as a chat of its own, in the cloud and in the local store. */
import { randomUUID } from 'node:crypto'
import { errorMessage } from '../../../base/error_message.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'
import { MentraChatLocalDao } from '../chat_store/mentra_chat_local_dao.ts'
import { keepUnsentMessage, type SavedMessage, saveMessageToChat } from '../chat_store/saved_chat_message.ts'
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
  const chats = MentraChatLocalDao.getInstance()
  const { userId } = UserContext.getInstance()
  // By this form the pages know a chat that the cloud does not have.
  const localId = `mentra-${Date.now()}-${randomUUID().slice(0, 8)}`
  for (const message of [asked, answered]) await keepUnsentMessage({ ...message, chatId: localId })
  await chats.setChatReadFlag({ userId, chatId: localId, readFlag: false })

  const begun = await send(asked)
  if (!begun) return { chatId: localId, syncTime: '', uid: shared.uid }
  const { chatId, syncTime } = begun
  const saved = await send({ ...answered, chatId, syncTime })
  if (!saved) await keepUnsentMessage({ ...answered, chatId })
  await chats.removeChats({ userId, chatIds: [localId] })
  return saved ?? begun
}

const send = (message: Parameters<typeof saveMessageToChat>[0]): Promise<SavedMessage | null> =>
  saveMessageToChat(message, LOG).catch((error: unknown) => {
    assistantLogger.warn(`${LOG} not sent`, errorMessage(error))
    return null
  })
