/**
 * Messages between the notebook and this computer, which the cloud's gateway passes on. They say that a chat has a new
 * question or answer, or that an answer is to stop; the text itself is read from the cloud.
 */
import { fieldsOf, isRecord } from '../is_record.ts'

export const MentraWsMessageType = { Question: '1', Answer: '2', Heartbeat: '5', Stop: '7' } as const

export interface MentraWsMessage {
  readonly code: '0'
  readonly type: (typeof MentraWsMessageType)[keyof typeof MentraWsMessageType]
  readonly data?: { readonly chatId: string }
  readonly status: string
  readonly message: string
}

export const MentraWsHeartbeat: MentraWsMessage = { code: '0', type: '5', status: '2', message: '心跳' }

/** The gateway has put this client offline. */
export const KICKED_CODE = -7

export interface ReadWsMessage {
  readonly type: string
  readonly chatId: string
  /** NaN when there is none. */
  readonly code: number
}

/** Other clients shape their messages more loosely; a bare text is the chat of a question. */
export function readWsMessage(message: unknown): ReadWsMessage {
  if (typeof message === 'string') return { type: MentraWsMessageType.Question, chatId: message.trim(), code: NaN }
  const outer = fieldsOf(message)
  const payload = fieldsOf(parsed(outer.data))
  const inner = { ...payload, ...fieldsOf(parsed(payload.data)) }
  return {
    type: firstWord(outer.type, outer.messageType, inner.type, inner.messageType, inner.msgType),
    chatId:
      firstWord(inner.chatId, inner.chat_id, inner.conversationId, inner.conversation_id, inner.id) ||
      firstWord(outer.chatId, outer.chat_id),
    code: outer.code === '' || outer.code === null ? NaN : Number(outer.code),
  }
}

function parsed(value: unknown): unknown {
  if (typeof value !== 'string') return value
  try {
    const record: unknown = JSON.parse(value)
    return isRecord(record) ? record : undefined
  } catch {
    return undefined
  }
}

const firstWord = (...values: unknown[]): string =>
  values.map((value) => (['string', 'number'].includes(typeof value) ? String(value).trim() : '')).find(Boolean) ?? ''
