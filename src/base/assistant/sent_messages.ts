/** Which messages the cloud has: of some that were sent, the answer was lost. */
import { fieldsOf, isRecord } from '../is_record.ts'
import { listOf, textOf } from '../read_values.ts'
import { parseIfJson } from './chat_store.ts'

type Fields = Readonly<Record<string, unknown>>
type CloudChats = (
  call: 'getEffectiveList' | 'getChatDetail',
  fields: { readonly chatId?: string },
) => Promise<{ readonly code?: unknown; readonly data?: unknown }>

/** Of the newest chats: the lost one is among them, unless as many have been started since. */
const MOST_SEARCHED = 10

/**
 * The cloud's chat that has the message, for one that was sent without an answer. An empty text when none has it,
 * undefined when the cloud does not say. `chatId` is the only one that can have it.
 */
export async function findSentMessage(cloud: CloudChats, sid: string, chatId = ''): Promise<string | undefined> {
  const ids = chatId ? [chatId] : await newestChats(cloud)
  if (!ids) return undefined
  for (const id of ids) {
    const sent = await sentMessageIds(cloud, id)
    if (!sent) return undefined
    if (sent.has(sid)) return id
  }
  return ''
}

/** The `sid` of each message that the chat has in the cloud; undefined when the cloud does not say. */
export async function sentMessageIds(cloud: CloudChats, chatId: string): Promise<ReadonlySet<string> | undefined> {
  const { code, data } = await cloud('getChatDetail', { chatId })
  return Number(code) === 200 && data ? new Set(messagesIn(data).map(sidOf)) : undefined
}

async function newestChats(cloud: CloudChats): Promise<string[] | undefined> {
  const { code, data } = await cloud('getEffectiveList', {})
  const entries = Array.isArray(data) ? data : fieldsOf(data)['list']
  if (Number(code) !== 200 || !Array.isArray(entries)) return undefined
  const chats = entries.map(fieldsOf).toSorted((a, b) => timeOf(b) - timeOf(a))
  return chats.slice(0, MOST_SEARCHED).map(({ chatId, id, sessionId }) => textOf(chatId ?? id ?? sessionId))
}

function timeOf({ updateTime, updatedAt }: Fields): number {
  const time = updateTime ?? updatedAt
  return Number(time) || Date.parse(textOf(time)) || 0
}

export const sidOf = ({ sid, id }: Fields): string => textOf(sid ?? id).trim()

/** The messages in an answer with the whole chat. Which of these spellings it uses is not settled. */
export function messagesIn(detail: unknown): readonly Fields[] {
  return collectMessages(detail).map((one) => fieldsOf(parseIfJson(one)))
}

function collectMessages(answer: unknown): readonly unknown[] {
  const whole = parseIfJson(answer)
  if (Array.isArray(whole)) {
    // of the messages, or of the chat alone
    const ofChat = collectMessages(whole[0])
    return ofChat.length ? ofChat : whole
  }
  const { data, detail, chat } = fieldsOf(whole)
  const shaped = parseIfJson(data ?? detail ?? chat ?? whole)
  if (Array.isArray(shaped)) return shaped
  const { messages, message, chatMessages, chat_messages, chatContentList, chat_content_list } = fieldsOf(shaped)
  const list = parseIfJson(messages ?? message ?? chatMessages ?? chat_messages ?? chatContentList ?? chat_content_list)
  return isRecord(list) ? [list] : listOf(list)
}
