/** Keeps a run as a chat of its own, in the cloud and in the local store. */
import { type SavedMessage, saveMessageToChat } from '../chat_store/saved_chat_message.ts'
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

/** The answer's place in the chat, or null when the turn is not saved. */
export async function saveAutomationChatHistoryTurn(turn: AutomationChatTurn): Promise<SavedMessage | null> {
  const question = trimText(turn.userText, 4000)
  const answer = trimText(turn.assistantText, 60_000)
  if (!question || !answer) return null
  const baseId = trimText(turn.requestId || turn.taskId, 160) || `automation-${Date.now()}`
  const shared = { uid: trimText(turn.uid, 200), chatName: trimText(turn.taskName, 120) }
  const asked = await saveMessageToChat({ ...shared, role: 'user', content: question, sid: `${baseId}-user` }, LOG)
  if (!asked) return null
  const { chatId, syncTime } = asked
  const answered = { ...shared, chatId, syncTime, content: answer, subText: turn.subText, sid: `${baseId}-assistant` }
  return saveMessageToChat({ ...answered, role: 'assistant' }, LOG)
}
