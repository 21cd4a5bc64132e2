import type { AskReplyRoutes } from './ask_replies.ts'
import type { AutomationRoutes } from './automation.ts'
import type {
  AgentStopRequest,
  AgentStopResult,
  OpencodeAgentRunPayload,
  OpencodeSessionMessage,
  OpencodeSessionSummary,
} from './chat_stream.ts'
import type { AssistantSettingsRoutes } from './assistant_settings_routes.ts'
import type { AssistantTurnRoutes } from './assistant_turn_routes.ts'
import type { RemoteControlRoutes } from './remote_control.ts'

/**
 * The assistant's HTTP routes, as "METHOD path" below "/opencode": what each takes (path, query or body) and what its
 * answer carries in `data`. Pages and core both read this table.
 */
export interface AssistantRoutes
  extends AskReplyRoutes, AssistantSettingsRoutes, AssistantTurnRoutes, AutomationRoutes, RemoteControlRoutes {
  /** Answers with server-sent events, each a `ChatSseFrame`. */
  'POST /chat/stream': { params: OpencodeAgentRunPayload; data: void }
  'POST /chat/stop': { params: AgentStopRequest; data: AgentStopResult }
  'GET /runtime/warmup': {
    params: {}
    data: { success: true; model?: string; reason: 'lazy-runtime' | 'feature-disabled' } | Refusal
  }
  'GET /sessions': {
    params: { limit?: number; search?: string }
    data: { sessions: readonly OpencodeSessionSummary[] } & ({ success: true } | Refusal)
  }
  'POST /sessions': { params: { title?: string }; data: { success: true; sessionId: string } | Refusal }
  'POST /sessions/:sessionId/switch': { params: {}; data: { sessionId?: string } & ({ success: true } | Refusal) }
  'GET /sessions/:sessionId/messages': {
    params: {}
    data: { sessionId?: string; messages: readonly OpencodeSessionMessage[] } & ({ success: true } | Refusal)
  }

  'POST /skills/install/git': { params: {}; data: Refusal }
  'POST /skills/install/command': { params: {}; data: Refusal }
}

export type AssistantRoute = keyof AssistantRoutes

export const ASSISTANT_ROUTE_PREFIX = '/opencode'

/** The assistant's operations report their failures inside a successful envelope. */
export interface Refusal {
  readonly success: false
  readonly error: string
}
