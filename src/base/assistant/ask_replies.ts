/** The user's answers to the `PermissionRequest` and `QuestionRequest` events of a turn. */
import type { Refusal } from './assistant_routes.ts'

export interface PermissionReply {
  readonly permissionRequestId: string
  readonly requestId?: string
  readonly sessionId?: string
  /** Anything but "always", "allow_always", "once" and "allow_once" refuses. */
  readonly reply?: string
  /** For the agent, which goes on with a refusal only when there is one. */
  readonly message?: string
}

export interface QuestionReply {
  readonly questionRequestId: string
  readonly requestId?: string
  readonly sessionId?: string
  /** Anything but "reply", "allow" and "allow_once" refuses to answer. */
  readonly reply?: string
  /** The chosen labels of each question; without them, the first options. */
  readonly answers?: readonly (readonly string[])[]
}

/** A failure that names its `response` has not reached the agent, which still waits. Without it, the ask is over. */
export type PermissionReplyResult = { readonly permissionRequestId?: string } & Delivered<'always' | 'once' | 'reject'>
export type QuestionReplyResult = { readonly questionRequestId?: string } & Delivered<'reply' | 'reject'>

type Delivered<Response> =
  | { readonly success: true; readonly response: Response }
  | (Refusal & { readonly response?: Response })

export interface AskReplyRoutes {
  'POST /chat/permission-reply': { params: PermissionReply; data: PermissionReplyResult }
  'POST /chat/question-reply': { params: QuestionReply; data: QuestionReplyResult }
}
