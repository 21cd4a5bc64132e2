/** One turn of the assistant as its callers see it: the request, the streamed events and the result. */
import type { ToolActivityView } from './opencode_chat_step_activity.ts'
import type { ToolActivityKind } from './opencode_chat_step_copy.ts'

export type TaskScope = 'note' | 'general'
export type ResultStatus = 'completed' | 'completed_after_check' | 'indeterminate' | 'failed'

export interface ChatAttachment {
  readonly type?: 'file' | 'note' | 'note-item' | 'folder'
  readonly name?: string
  /** Of a note or a folder. */
  readonly id?: string
  /** Inline text. */
  readonly content?: string
  readonly url?: string
  readonly path?: string
  readonly size?: number
  readonly mimeType?: string
  readonly sourceType?: string
  readonly snippet?: string
}

export interface NoteReference {
  readonly noteId: string
  readonly noteName?: string
  readonly noteType?: number
}

export interface OpencodeAgentRunPayload {
  readonly requestId?: string
  /** Counts only when `requestId` is absent. */
  readonly streamRequestId?: string
  readonly chatId?: string
  /** The agent session to continue; without one, a new session is made and named in the result. */
  readonly sessionId?: string
  readonly sessionTitle?: string
  /** The id of the user's message. */
  readonly uid?: string
  readonly userMessage?: string
  /** A quotation of type "0" is appended to the message. */
  readonly reference?: { readonly type?: string | number; readonly content?: string }
  /** "provider/model", or the code of a built-in model. */
  readonly selectedModel?: string
  readonly requestedSkill?: string
  readonly confirmedSkill?: string
  readonly attachments?: readonly ChatAttachment[]
  readonly noteReferences?: readonly NoteReference[]
  /** The note that is open beside the chat. */
  readonly noteMeta?: NoteReference
  readonly noteContext?: string
  readonly taskScopeHint?: TaskScope | 'auto'
  readonly conversationContext?: string
  /** A query of the page's own, which the user does not see. */
  readonly isolatedSession?: boolean
}

export interface OpencodeAgentRunResult extends Partial<TurnIds> {
  readonly ok: boolean
  /** With an error: what had been written when the answer broke off. */
  readonly reply?: string
  readonly error?: string
  readonly resultStatus: ResultStatus
  readonly taskScope?: TaskScope
  readonly timing?: Readonly<Record<'totalMs' | 'promptMs' | 'invokeMs' | 'parseMs', number>> & {
    readonly transport: 'opencode-sdk'
  }
  /** The model that answered, as `selectedModel` names it. */
  readonly model?: string
  readonly skillsUsed?: readonly string[]
  /** Paths of the files that the reply announces. */
  readonly workspaceFilesCreated?: readonly string[]
  /** The small lines under the answer: what was changed, what was not, and what nobody knows. */
  readonly subText?: string
  /** Why the model service has refused a call. The agent took that for the model's answer. */
  readonly refusal?: string
}

export interface TurnIds {
  readonly requestId: string
  readonly sessionId: string
  readonly chatId: string
}

export type ProgressPhase = 'thinking' | 'tool' | 'waiting'

export interface PermissionRequest {
  readonly permissionRequestId: string
  readonly requestId: string
  readonly sessionId: string
  readonly skillName?: string
  readonly permission: string
  readonly toolName: string
  readonly title: string
  readonly message: string
  /** The whole command, file or address that is asked for. */
  readonly detail?: string
}

export interface AgentQuestion {
  readonly header: string
  readonly question: string
  readonly options: readonly { readonly label: string; readonly description: string }[]
  readonly multiple: boolean
  readonly custom: boolean
}

export interface QuestionRequest {
  readonly questionRequestId: string
  readonly requestId: string
  readonly sessionId: string
  readonly title: string
  readonly message: string
  readonly questions: readonly AgentQuestion[]
}

/** The frames of the chat stream by their event name. Each also carries the `TurnIds`. */
export interface ChatFrames {
  /** With `replaceContent` the reply starts again with this piece. */
  delta: { readonly delta: string; readonly replaceContent?: true }
  /** All text of this `eventKey`, not only the new piece. */
  reasoning: { readonly text: string; readonly eventKey?: string }
  toolActivity: {
    readonly toolActivity: string
    readonly toolName?: string
    readonly toolActivityKind?: ToolActivityKind
    readonly toolActivityEventKey?: string
    readonly toolActivityView?: ToolActivityView
  }
  notice: { readonly level: 'warning' | 'success'; readonly message: string; readonly key: string }
  progress: {
    readonly kind: 'step' | 'heartbeat'
    readonly message: string
    readonly phase: ProgressPhase
    readonly elapsedMs?: number
    readonly eventKey?: string
  }
  sessionStatus: {
    readonly type: 'busy' | 'retry'
    readonly attempt?: number
    readonly message?: string
    readonly next?: number
  }
  permissionRequest: PermissionRequest
  questionRequest: QuestionRequest
  /** A stream ends with `result` or `error`, and then `done`. */
  result: OpencodeAgentRunResult
  error: { readonly error: string }
  done: {}
}

export type ChatSseFrame = {
  [E in keyof ChatFrames]: { readonly event: E; readonly data: TurnIds & ChatFrames[E] }
}[keyof ChatFrames]

export type TurnEventKind = Exclude<keyof ChatFrames, 'result' | 'error' | 'done'>

/** What a running turn sends to its sink. */
export type ChatStreamEvent = Extract<ChatSseFrame, { event: TurnEventKind }>

export interface OpencodeAgentStreamSink {
  emit(event: ChatStreamEvent): void
}

/** With a request id, only that counts; else the session; else the chat. */
export type AgentStopRequest = Pick<OpencodeAgentRunPayload, 'requestId' | 'streamRequestId' | 'sessionId' | 'chatId'>

export interface AgentStopResult {
  readonly success: true
  readonly stopped: boolean
  readonly requestId?: string
  readonly sessionId?: string
}

export interface OpencodeSessionSummary {
  readonly id: string
  readonly title: string
  /** Only a sub-agent's session has one. */
  readonly parentId?: string
  readonly createdAt: number
  readonly updatedAt: number
}

export interface OpencodeSessionMessage {
  readonly id: string
  readonly role: 'user' | 'assistant'
  readonly content: string
  readonly createdAt: number
  readonly contentType: 'text'
  /** The skills that a user's message required. */
  readonly tools: readonly string[]
  readonly tool_calls: readonly string[]
  readonly sid: string
  readonly model: string
}

/** The `error` of a turn that was stopped. */
export const TURN_STOPPED_MESSAGE = '回答已暂停'
