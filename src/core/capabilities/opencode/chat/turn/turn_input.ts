/** Reads the unchecked request of a turn. */
import type { OpencodeAgentRunPayload, TaskScope } from '../../../../../base/assistant/chat_stream.ts'
import { fieldsOf } from '../../../../../base/is_record.ts'
import { sanitizeSessionId, trimText } from '../../common/text_utils.ts'
import { collectFolderReferences, collectNoteReferences } from '../attachments/note_attachment_stage.ts'

export type TurnSource = 'pc' | 'automation' | 'wechat-remote'
export type UncheckedPayload = { readonly [K in keyof OpencodeAgentRunPayload]?: unknown }

export interface ConversationContext {
  readonly payload: UncheckedPayload
  readonly source: TurnSource
  readonly requestId: string
  readonly clientChatId: string
  readonly incomingSessionId: string
  /** The id of the user's message. */
  readonly uid: string
  readonly selectedModel: string
  readonly requestedSkill: string
  readonly confirmedSkill: string
  /** With its quotation, and whole: whoever needs it short cuts it at `MAX_USER_MESSAGE_CHARS`. */
  readonly userMessage: string
  readonly taskScope: TaskScope
}

export function normalizeConversationContext(payload: UncheckedPayload, source?: TurnSource): ConversationContext {
  const requestId = trimText(payload.requestId ?? payload.streamRequestId, 120)
  const clientChatId = trimText(payload.chatId ?? payload.sessionId, 200)
  return {
    payload,
    source: source ?? (payload.isolatedSession ? 'automation' : 'pc'),
    requestId,
    clientChatId,
    incomingSessionId: trimText(payload.sessionId, 180),
    uid: trimText(payload.uid, 200) || `uid_${sanitizeSessionId(requestId || clientChatId || String(Date.now()))}`,
    selectedModel: trimText(payload.selectedModel, 180),
    requestedSkill: trimText(payload.requestedSkill, 800),
    confirmedSkill: trimText(payload.confirmedSkill, 800),
    userMessage: buildUserMessageWithReference(payload),
    taskScope: resolveTaskScope(payload),
  }
}

function buildUserMessageWithReference({ userMessage, reference }: UncheckedPayload): string {
  const { type, content } = fieldsOf(reference)
  const message = trimText(userMessage, Infinity)
  const quoted = type === '0' || type === 0 ? trimText(content, Infinity) : ''
  return message.endsWith(quoted) ? message : message + quoted
}

function resolveTaskScope(payload: UncheckedPayload): TaskScope {
  const hint = trimText(payload.taskScopeHint, 10).toLowerCase()
  if (hint === 'note' || hint === 'general') return hint
  const hasReference = collectNoteReferences(payload).length > 0 || collectFolderReferences(payload).length > 0
  return hasReference || trimText(payload.noteContext) ? 'note' : 'general'
}
