import { shallowReactive } from 'vue'
import type { ChatReference } from '../../../base/assistant/chat_store.ts'
import type { ChatAttachment } from '../history_store/chat_attachments.ts'
import { type ChatMessageRecord, STOPPED_TEXT } from '../history_store/chat_messages.ts'
import { orderByUid } from '../history_store/merge_messages.ts'
import { formatHistoryReferenceText } from '../messages/message_references.ts'
import type { ExecutionProcessCacheRecord } from './execution_process_cache.ts'
import { formatProgressElapsedLabel } from './execution_timeline.ts'
import { answerForModel, failedAnswer, keptSubText } from './failed_answers.ts'
import { answerTextOf, type ReplyRuntimeState, type RuntimePart } from './runtime_parts.ts'
import type { SendPayload } from './send_payload.ts'
import { normalizeUserTextForModel, resolveDisplayUserText } from './user_text.ts'

export interface ChatViewMessage {
  readonly id: string
  readonly uid?: string
  readonly role: 'user' | 'assistant'
  readonly content: string
  readonly createTime: number
  readonly model?: string
  readonly reference?: ChatReference
  readonly attachments?: readonly ChatAttachment[]
  readonly thinkingTime?: string
  /** The small lines under an answer. */
  readonly subText?: string
  readonly runtimeParts?: readonly RuntimePart[]
  /** 1 liked, 2 disliked. */
  readonly praiseStatus?: number
  /** Made in this page, so a load that does not have it yet takes nothing away. */
  readonly isOwn?: true
  /** Only on screen, never stored. The model is told of an answer that was cut off. */
  readonly transientSendState?: 'network-failed' | 'model-missing' | 'cut-off'
  /** What a question that could not go out is sent again with. */
  readonly retryPayload?: SendPayload
}

/**
 * One chat as this page holds it. Whatever waits for something (a load, a save, a turn) keeps its conversation and
 * writes only there, so it cannot reach the chat that is on screen by then.
 */
export interface Conversation {
  /** Empty before the first question; the page's own id until the cloud has given one. */
  chatId: string
  messages: readonly ChatViewMessage[]
  /** The answer that is being written; it joins `messages` when it ends. */
  reply: ReplyRuntimeState | undefined
  isLoading: boolean
  /** Between a send's first check and its question. */
  pendingSend: boolean
  unread: boolean
}

export const createConversation = (chatId = ''): Conversation =>
  shallowReactive({ chatId, messages: [], reply: undefined, isLoading: !!chatId, pendingSend: false, unread: false })

/** The part of it that is kept in the history. */
export function toStoredMessage(message: ChatViewMessage) {
  const { id: sid, uid, role, content, model, createTime, reference, attachments } = message
  return { sid, uid, role, content, model, createTime, reference, attachments, subText: keptSubText(message) }
}

export function patchMessage(conversation: Conversation, id: string, changes: Partial<ChatViewMessage>): void {
  conversation.messages = conversation.messages.map((one) => (one.id === id ? { ...one, ...changes } : one))
}

const CONTEXT_MESSAGES = 8
const CUT_OFF_TEXT = '应用异常关闭，请重试！'

/** The last turns as labelled text, for an agent session that does not know them. */
export const buildConversationContextFromUi = (messages: readonly ChatViewMessage[], asked?: string): string =>
  messages
    // a question that stood here too would be carried out twice
    .filter(({ transientSendState: state, role, uid }) =>
      role === 'user' ? !state && uid !== asked : state !== 'model-missing',
    )
    .slice(-CONTEXT_MESSAGES)
    .flatMap((message) => {
      const { role, content, attachments } = message
      if (role === 'assistant') return answerForModel(message) || []
      const references = formatHistoryReferenceText(attachments)
      const text = normalizeUserTextForModel(content) || (references && '（仅包含引用对象）')
      return text ? [`用户: ${text}`, references].filter(Boolean).join('\n') : []
    })
    .join('\n')

/** The stored messages with their cached steps, and what this page has added meanwhile. */
export function normalizeHistoryMessagesToUi(
  stored: readonly ChatMessageRecord[],
  processes: readonly ExecutionProcessCacheRecord[],
  shown: readonly ChatViewMessage[],
): ChatViewMessage[] {
  const own = new Map(shown.filter(({ isOwn }) => isOwn).map((message) => [message.id, message]))
  let askedAt = 0
  const loaded = stored.flatMap(({ sid: id, role, ...record }): ChatViewMessage[] => {
    const { uid, content, createTime, model, reference, attachments } = record
    const message = { id, uid, content, createTime, model, reference, attachments }
    if (role === 'user') askedAt = createTime
    if (role === 'system' || own.has(id)) return []
    if (role === 'user') return [{ ...message, role, content: resolveDisplayUserText(content) }]
    const process = processes.find((one) => one.assistantId === id || one.uid === uid)
    const subText = record.subText ?? process?.subText
    const timeSinceQuestion = askedAt && createTime - askedAt
    const thinkingTime =
      process?.thinkingTime ?? formatProgressElapsedLabel(timeSinceQuestion, subText?.startsWith(STOPPED_TEXT))
    const { praiseStatus } = record
    return [{ ...message, role, thinkingTime, subText, praiseStatus, runtimeParts: process?.runtimeParts }]
  })
  const messages = [...loaded, ...own.values()]
  return orderByUid([...messages, ...findWordlessReplies(messages, processes)])
}

/** Answers of which only the question is stored: stopped before the first word, or being written when the page was closed. */
function findWordlessReplies(
  messages: readonly ChatViewMessage[],
  processes: readonly ExecutionProcessCacheRecord[],
): ChatViewMessage[] {
  const answered = new Set(messages.flatMap(({ role, uid }) => (role === 'assistant' && uid) || []))
  return processes.flatMap(({ status, uid, assistantId: id, thinkingTime, subText, runtimeParts }) => {
    const question = messages.find((message) => message.role === 'user' && message.uid === uid)
    // where the core went first, the answer has failed, and could not be stored any more
    const isCutOff = status === 'running' || status === 'failed'
    const isStopped = status === 'stopped' && runtimeParts.length > 0
    if (!(isCutOff || isStopped) || !question || answered.has(uid)) return []
    const { createTime } = question
    if (isStopped) return [{ id, uid, role: 'assistant', content: '', createTime, thinkingTime, subText, runtimeParts }]
    const written = answerTextOf(runtimeParts).trim()
    const answer = { id, uid, role: 'assistant', createTime, thinkingTime, subText, runtimeParts } as const
    if (written) return { ...answer, content: failedAnswer(written, CUT_OFF_TEXT) }
    return { ...answer, content: CUT_OFF_TEXT, transientSendState: 'cut-off' }
  })
}
