/** Cleans every record on its way into and out of the chat store. */
import {
  CHAT_DELETE_STATUS_DELETEING,
  CHAT_DELETE_STATUS_EXIST,
  type ChatDeleteStatus,
  DEFAULT_CHAT_NAME,
  type MentraChatLocalDetail,
  type MentraChatLocalIndex,
  type MentraChatLocalMessage,
  type MentraChatLocalSummary,
  readChatBoolean,
} from '../../../base/assistant/chat_store.ts'
import { shortText } from '../../../base/assistant/opencode_chat_step_copy.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { listOf } from '../../../base/read_values.ts'

const MAX_CONTENT = 200_000

export const cutUserId = (value: unknown): string => shortText(value, 120)
export const cutChatId = (value: unknown): string => shortText(value, 200)
export const cutChatIds = (ids: unknown): string[] => [...new Set(listOf(ids).map(cutChatId))].filter(Boolean)
export const optionalText = (value: unknown, limit: number) => shortText(value, limit) || undefined

export function optionalTime(value: unknown): number | undefined {
  const time = Math.floor(Number(value))
  return Number.isFinite(time) && time > 0 ? time : undefined
}

export function optionalAction(value: unknown): number | undefined {
  const action = Math.floor(Number(value))
  return Number.isFinite(action) ? Math.max(action, 0) : undefined
}

export function optionalStatus(value: unknown): ChatDeleteStatus | undefined {
  const status = shortText(value, 40)
  if (!status) return undefined
  return status === CHAT_DELETE_STATUS_DELETEING ? status : CHAT_DELETE_STATUS_EXIST
}

export const isPendingDelete = (chat: MentraChatLocalSummary): boolean =>
  chat.deleteStatus === CHAT_DELETE_STATUS_DELETEING

export const newestFirst = (chats: readonly MentraChatLocalSummary[]): MentraChatLocalSummary[] =>
  chats.toSorted((a, b) => b.updateTime - a.updateTime)

export function normalizeSummary(record: unknown): MentraChatLocalSummary {
  const fields = fieldsOf(record)
  return {
    chatId: cutChatId(fields.chatId),
    userId: cutUserId(fields.userId),
    name: shortText(fields.name, 120) || DEFAULT_CHAT_NAME,
    createTime: optionalTime(fields.createTime) ?? Date.now(),
    updateTime: optionalTime(fields.updateTime) ?? Date.now(),
    syncTime: optionalText(fields.syncTime, 120),
    readFlag: readChatBoolean(fields.readFlag) ?? true,
    deleteStatus: optionalStatus(fields.deleteStatus) ?? CHAT_DELETE_STATUS_EXIST,
    lastMessagePreview: optionalText(fields.lastMessagePreview, 200),
    localAction: optionalAction(fields.localAction) ?? 0,
  }
}

export function normalizeUserIndex(userId: string, raw: unknown, now: number): MentraChatLocalIndex {
  const entries = listOf(Array.isArray(raw) ? raw : fieldsOf(raw).sessions).map(normalizeSummary)
  return {
    userId,
    updatedAt: optionalTime(fieldsOf(raw).updatedAt) ?? now,
    sessions: newestFirst(entries.filter((chat) => chat.chatId && chat.userId === userId)),
  }
}

export function normalizeDetail(chatId: string, record: unknown): MentraChatLocalDetail {
  const fields = fieldsOf(record)
  return { ...normalizeSummary({ ...fields, chatId }), messages: normalizeMessages(chatId, fields.messages) }
}

/** Oldest first, without the empty ones; of two with the same key the later one stays. */
export function normalizeMessages(chatId: string, values: unknown): MentraChatLocalMessage[] {
  const messages = listOf(values).flatMap((value) => normalizeMessage(chatId, value) ?? [])
  const byKey = new Map(messages.map((message) => [message.messageKey, message]))
  return [...byKey.values()].toSorted((a, b) => a.createTime - b.createTime)
}

export function normalizeMessage(chatId: string, value: unknown): MentraChatLocalMessage | undefined {
  const fields = fieldsOf(value)
  const content = shortText(fields.content, MAX_CONTENT)
  if (!content) return undefined
  const given = shortText(fields.role, 20)
  const role = given === 'assistant' || given === 'system' ? given : 'user'
  const uid = optionalText(fields.uid, 180)
  const sid = optionalText(fields.sid, 180)
  const createTime = optionalTime(fields.createTime) ?? Date.now()
  const key = sid ? [sid] : uid ? [uid, createTime] : [role, createTime, content.slice(0, 120)]
  return {
    code: typeof fields.code === 'number' ? fields.code : 0,
    role,
    content,
    uid,
    contentType: 'text',
    reference: normalizeReference(fields.reference),
    attachments: listOf(fields.attachments),
    tools: listOf(fields.tools),
    tool_calls: listOf(fields.tool_calls),
    sid,
    model: optionalText(fields.model, 180),
    createTime,
    localAction: optionalAction(fields.localAction) ?? 0,
    subText: optionalText(fields.subText, 4000),
    messageKey: [chatId, ...key].join('::'),
  }
}

function normalizeReference(value: unknown): MentraChatLocalMessage['reference'] {
  const fields = fieldsOf(value)
  const content = optionalText(fields.content, MAX_CONTENT)
  const type = optionalText(typeof fields.type === 'number' ? String(fields.type) : fields.type, 64)
  return content || type ? { content, type } : undefined
}
