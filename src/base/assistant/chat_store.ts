/** The assistant's chats on this computer: their records, and the core's routes to them. */

export const DEFAULT_CHAT_NAME = 'Mentra 对话'
export const CHAT_DELETE_STATUS_EXIST = 'exist'
/** Spelt so in the stored files. */
export const CHAT_DELETE_STATUS_DELETEING = 'deleteing'
export const LOCAL_ACTION_DEFAULT = 0
/** The cloud does not have this change. */
export const LOCAL_ACTION_UPDATE = 2

export type ChatDeleteStatus = typeof CHAT_DELETE_STATUS_EXIST | typeof CHAT_DELETE_STATUS_DELETEING
type ChatRole = 'user' | 'assistant' | 'system'

export interface ChatReference {
  readonly content?: string
  readonly type?: string
}

export interface MentraChatLocalSummary {
  readonly chatId: string
  readonly userId: string
  readonly name: string
  readonly createTime: number
  readonly updateTime: number
  readonly syncTime?: string
  readonly readFlag: boolean
  readonly deleteStatus: ChatDeleteStatus
  readonly lastMessagePreview?: string
  readonly localAction: number
}

export interface MentraChatLocalMessage {
  readonly code: number
  readonly role: ChatRole
  readonly content: string
  /** Shared by a question and its answer. */
  readonly uid?: string
  readonly contentType: 'text'
  readonly reference?: ChatReference
  readonly attachments: readonly unknown[]
  readonly tools: readonly unknown[]
  readonly tool_calls: readonly unknown[]
  /** The message's own id. */
  readonly sid?: string
  readonly model?: string
  readonly createTime: number
  readonly localAction: number
  /** Only an answer has one that was stopped or has failed, or whose tools have left something to tell. */
  readonly subText?: string
  /** In the file only. */
  readonly messageKey?: string
}

export interface MentraChatLocalDetail extends MentraChatLocalSummary {
  readonly messages: readonly MentraChatLocalMessage[]
}

export interface MentraChatLocalIndex {
  readonly userId: string
  readonly updatedAt: number
  readonly sessions: readonly MentraChatLocalSummary[]
}

export interface ChatPage<T> {
  readonly list: readonly T[]
  readonly page: number
  readonly pageSize: number
  readonly total: number
  readonly hasMore: boolean
}

/** Ignored while somebody is signed in. */
type OfUser = { userId?: string }
type OfChat = OfUser & { chatId: string }
type Meta = OfChat & Partial<Omit<MentraChatLocalSummary, 'chatId' | 'userId'>>
/** A list or a record, or its JSON text. */
type Json = unknown

export interface ChatStoreRoutes {
  '/mentra-chat-local/current-user': { params: OfUser; data: { userId: string } }
  '/mentra-chat-local/list-summaries': { params: OfUser; data: readonly MentraChatLocalSummary[] }
  '/mentra-chat-local/list-summaries-page': {
    params: OfUser & { page?: number; pageSize?: number }
    data: ChatPage<MentraChatLocalSummary>
  }
  '/mentra-chat-local/replace-summaries': { params: OfUser & { sessions: Json }; data: true }
  '/mentra-chat-local/get-detail': { params: OfChat; data: MentraChatLocalDetail | null }
  '/mentra-chat-local/save-message': {
    params: OfChat & { chatName?: string; syncTime?: string; message: Json }
    data: true
  }
  '/mentra-chat-local/update-message-attachments': {
    params: OfChat & { sid: string; attachments: Json; messageLocalAction?: number }
    data: boolean
  }
  '/mentra-chat-local/replace-detail': { params: Meta & { messages: Json }; data: true }
  '/mentra-chat-local/save-meta': { params: Meta; data: true }
  '/mentra-chat-local/mark-delete-status': { params: OfUser & { chatIds: Json; deleteStatus: string }; data: true }
  '/mentra-chat-local/list-pending-delete': { params: OfUser; data: readonly MentraChatLocalSummary[] }
  '/mentra-chat-local/remove-chats': { params: OfUser & { chatIds: Json }; data: true }
}

/** A flag in any of the forms that clients write; undefined for anything else. */
export function readChatBoolean(value: unknown): boolean | undefined {
  if (typeof value === 'boolean') return value
  const word = typeof value === 'string' || typeof value === 'number' ? String(value).trim().toLowerCase() : ''
  if (['0', 'false', 'off', 'no'].includes(word)) return false
  return ['1', 'true', 'on', 'yes'].includes(word) ? true : undefined
}

/** A text that holds JSON gives its value; any other text, and any other value, stays. */
export function parseIfJson(value: unknown): unknown {
  if (typeof value !== 'string') return value
  try {
    return JSON.parse(value)
  } catch {
    return value.trim()
  }
}

export const localActionOf = (messages: readonly { readonly localAction: number }[]): number =>
  messages.some(({ localAction }) => localAction === LOCAL_ACTION_UPDATE) ? LOCAL_ACTION_UPDATE : LOCAL_ACTION_DEFAULT

const USER_ROLES = ['user', 'human', 'sender', 'customer', 'wechat_user', 'user_sender']
const ASSISTANT_ROLES = ['assistant', 'ai', 'bot', 'model', 'wechat_assistant', 'assistant_sender']

/** Each of the cloud's clients has its own words for who speaks. */
export function normalizeChatRole(value: unknown): ChatRole {
  const role = typeof value === 'string' ? value.trim().toLowerCase() : ''
  return USER_ROLES.includes(role) ? 'user' : ASSISTANT_ROLES.includes(role) ? 'assistant' : 'system'
}
