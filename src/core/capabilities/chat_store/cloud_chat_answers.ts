/** Reads what the cloud answers to a saved message. Which of these spellings it uses is not settled. */
import { normalizeChatRole, parseIfJson } from '../../../base/assistant/chat_store.ts'
import { messagesIn, sidOf } from '../../../base/assistant/sent_messages.ts'
import { fieldsOf, isRecord } from '../../../base/is_record.ts'
import { trimText } from '../opencode/common/text_utils.ts'

type Fields = Readonly<Record<string, unknown>>

interface SentMessage {
  readonly role: string
  readonly content: string
  readonly sid: string
}

const MAX_CONTENT = 60_000

export function extractResponseData(answer: unknown): unknown {
  if (!isRecord(answer) || answer.data === undefined || answer.data === null) return answer
  return isRecord(answer.data) && isRecord(answer.data.data) ? answer.data.data : answer.data
}

export function extractSavedChatId(data: unknown, sent: string): string {
  const { chatId, chat_id, chatid, id, chat } = fieldsOf(data)
  const inner = fieldsOf(chat)
  const found = firstPresent(chatId, chat_id, chatid, id, inner.chatId, inner.chat_id, inner.id)
  return trimText(found ?? (typeof data === 'string' ? data : sent), 200)
}

export function extractSavedSyncTime(data: unknown, sent: string): string {
  const { syncTime, sync_time, chat } = fieldsOf(data)
  return trimText(firstPresent(syncTime, sync_time, fieldsOf(chat).syncTime, fieldsOf(chat).sync_time) ?? sent, 120)
}

export function extractSavedUid(value: unknown): string {
  const data = fieldsOf(parseIfJson(value))
  const chat = fieldsOf(data.chat)
  const [message, content] = [parseIfJson(data.message), parseIfJson(data.content ?? data.chatContent)].map(fieldsOf)
  const nested = [data.chatMessage, data.chat_message, message, data.chatContent, content, chat, chat.message]
  const uids = nested.map((one) => fieldsOf(one).uid)
  return trimText(firstPresent(data.uid, data.messageUid, data.message_uid, ...uids), 200)
}

/** The cloud's copy of the message in an answer with the whole chat. */
export function findServerMessageWithUid(detail: unknown, sent: SentMessage): Fields | undefined {
  const named = messagesIn(detail).filter(extractSavedUid)
  const isSame = ({ role, content }: Fields) =>
    normalizeChatRole(role) === sent.role && trimText(content, MAX_CONTENT) === sent.content
  return named.find((one) => sent.sid && sidOf(one) === sent.sid) ?? named.findLast(isSame)
}

const firstPresent = (...values: unknown[]): unknown => values.find((value) => value !== undefined && value !== null)
