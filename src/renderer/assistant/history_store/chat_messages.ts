/** Reads chats and messages in every form that the cloud's other clients write. */
import {
  type ChatReference,
  DEFAULT_CHAT_NAME,
  type MentraChatLocalMessage,
  normalizeChatRole,
  parseIfJson,
  readChatBoolean,
} from '../../../base/assistant/chat_store.ts'
import { OPENCODE_CHAT_STEP_COPY as COPY } from '../../../base/assistant/opencode_chat_step_copy.ts'
import { fieldsOf, isRecord } from '../../../base/is_record.ts'
import { listOf } from '../../../base/read_values.ts'
import { readableText } from '../input/skill_tokens.ts'
import { type ChatAttachment, normalizeChatAttachments } from './chat_attachments.ts'
import { firstText } from './loose_values.ts'

export interface ChatMessageRecord extends MentraChatLocalMessage {
  readonly sid: string
  readonly attachments: readonly ChatAttachment[]
  /** 0 none, 1 liked, 2 disliked. */
  readonly praiseStatus: number
}

export interface ChatSessionSummary {
  readonly id: string
  readonly title: string
  readonly createdAt: number
  readonly updatedAt: number
  readonly readFlag: boolean
  readonly source: 'history'
}

/** The small line under an answer whose connection broke; under others that have failed stands `resultFailed`. */
export const BROKEN_TEXT = '请求异常'
/** The small line under one that was stopped. */
export const STOPPED_TEXT = COPY.resultStopped

export const hasFailed = (subText = ''): boolean =>
  [BROKEN_TEXT, COPY.resultFailed].some((ending) => subText.split('\n')[0] === ending)

const ENDINGS: readonly string[] = [BROKEN_TEXT, COPY.resultFailed, STOPPED_TEXT]

/** The small lines that tell of changes, without the one that tells how the answer ended. */
export const changeLinesOf = (subText = ''): string =>
  subText
    .split('\n')
    .filter((line) => !ENDINGS.includes(line))
    .join('\n')

/**
 * As the cloud gets it. The notebook shows the text alone. Only of a stop do other clients know; whoever goes on there
 * after a failure has to know as well that something was changed before.
 */
export function asInCloud({ content, subText }: Pick<MentraChatLocalMessage, 'content' | 'subText'>) {
  const lines = changeLinesOf(subText)
  const failed = lines && `${STOPPED_TEXT}\n${lines}`
  return {
    content: [content, lines].filter(Boolean).join('\n\n'),
    subText: (hasFailed(subText) ? failed : subText) || undefined,
  }
}

function withoutChangeLines(content: string, subText?: string): string {
  const end = changeLinesOf(subText)
  return end && content.endsWith(`\n\n${end}`) ? content.slice(0, -end.length).trimEnd() : content
}

const TIME_MEMBERS = ['createTime', 'createdAt', 'syncTime', 'sync_time', 'updateTime', 'updatedAt']

/** Milliseconds from milliseconds, seconds or a date text; 0 for anything else. */
export function normalizeChatTime(value: unknown): number {
  const text = firstText(value)
  const number = Number(text)
  if (!Number.isFinite(number)) return Date.parse(text) || 0
  return Math.floor(number > 1e12 ? number : number * 1000)
}

const firstTime = (...values: unknown[]): number => values.map(normalizeChatTime).find((time) => time > 0) ?? 0

export const explicitReadFlag = (record: unknown): boolean | undefined =>
  readChatBoolean(fieldsOf(record).readFlag) ?? readChatBoolean(fieldsOf(record).read_flag)

export const syncTimeOf = (record: unknown): string => firstText(fieldsOf(record).syncTime, fieldsOf(record).sync_time)

export function chatIdOf(record: unknown, fallback = ''): string {
  const { chatId, id, sessionId } = fieldsOf(record)
  return firstText(chatId, id, sessionId, fallback)
}

export function normalizeChatReference(value: unknown): ChatReference | undefined {
  const fields = fieldsOf(parseIfJson(value))
  const [content, type] = [firstText(fields.content), firstText(fields.type)]
  return content || type ? { ...(content && { content }), ...(type && { type }) } : undefined
}

export function toChatSessionSummary(record: unknown, fallbackId = ''): ChatSessionSummary {
  const fields = fieldsOf(record)
  const createdAt = firstTime(fields.createTime, fields.createdAt) || Date.now()
  return {
    id: chatIdOf(record, fallbackId),
    title: readableText(firstText(fields.name, fields.title)) || DEFAULT_CHAT_NAME,
    createdAt,
    updatedAt: firstTime(fields.updateTime, fields.updatedAt) || createdAt,
    readFlag: explicitReadFlag(record) ?? true,
    source: 'history',
  }
}

export function normalizeChatMessages(value: unknown, chatId: string): ChatMessageRecord[] {
  const parsed = parseIfJson(value)
  const now = Date.now()
  return (isRecord(parsed) ? [parsed] : listOf(parsed)).flatMap((entry, place): ChatMessageRecord[] => {
    const fields = fieldsOf(entry)
    const subText = firstText(fields.subText) || undefined
    const content = withoutChangeLines(firstText(fields.content), subText)
    const praise = Number(fields.praiseStatus ?? fields.praise_status ?? fields.status)
    if (!content) return []
    return [
      {
        code: typeof fields.code === 'number' ? fields.code : 0,
        role: normalizeChatRole(fields.role),
        content,
        uid: firstText(fields.uid) || undefined,
        contentType: 'text',
        reference: normalizeChatReference(fields.reference),
        attachments: normalizeChatAttachments(fields.attachments),
        tools: listOf(fields.tools),
        tool_calls: listOf(fields.tool_calls),
        sid: firstText(fields.sid, fields.id, `${chatId}-${place + 1}`),
        model: firstText(fields.model),
        createTime: firstTime(...TIME_MEMBERS.map((name) => fields[name])) || now + place,
        localAction: Math.max(0, Math.floor(Number(fields.localAction)) || 0),
        praiseStatus: praise === 1 || praise === 2 ? praise : 0,
        subText,
      },
    ]
  })
}

/** The cloud answers a chat as a record, as a list of one record, or as the bare list of its messages. */
export function shapeChatDetail(payload: unknown): Readonly<Record<string, unknown>> | undefined {
  const value = parseIfJson(payload)
  const entries = listOf(value).map(fieldsOf)
  const [first] = entries
  if (!first) return isRecord(value) ? value : undefined
  const isMessage = (entry: typeof first) =>
    'content' in entry && (normalizeChatRole(entry.role) !== 'system' || firstText(entry.role) === 'system')
  if (!entries.every(isMessage)) return Object.keys(first).length ? first : undefined
  const timeOf = (entry: typeof first) =>
    normalizeChatTime(entry.syncTime ?? entry.updateTime ?? entry.createTime ?? entry.createdAt)
  const latest = entries.reduce((best, entry) => (timeOf(entry) >= timeOf(best) ? entry : best))
  return {
    createTime: firstTime(...TIME_MEMBERS.map((name) => first[name])),
    updateTime: timeOf(latest),
    syncTime: latest.syncTime,
    messages: entries,
  }
}
