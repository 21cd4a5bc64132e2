/** One turn, from its request to its result. It exists before its first wait, so that a stop always finds it. */
import { setTimeout as sleep } from 'node:timers/promises'
import {
  type OpencodeAgentStreamSink,
  TURN_STOPPED_MESSAGE,
  type TurnIds,
} from '../../../../../base/assistant/chat_stream.ts'
import { OPENCODE_CHAT_STEP_COPY as COPY } from '../../../../../base/assistant/opencode_chat_step_copy.ts'
import { splitSkillNames } from '../../../../../base/assistant/skill_names.ts'
import { UserContext } from '../../../../platform/runtime/user_context.ts'
import { PermissionReplies } from '../asks/permission_replies.ts'
import { ToolCalls } from '../events/tool_calls.ts'
import { STRIVO_COMPOSE_SKILL_NAME } from '../runtime/primary_agent_prompt.ts'
import type { RuntimeRef } from '../runtime/runtime_bootstrap.ts'
import type { PendingRequest } from './pending_request.ts'
import type { ConversationContext } from './turn_input.ts'
import type { PreparedTurn } from './turn_prompt.ts'
import { TurnStream, resolveStepPhase } from './turn_stream.ts'

const OPENCODE_PROGRESS_HEARTBEAT_MS = 6000
const ENDED = new Error('the turn has ended')

type TurnState =
  /** No prompt is out: before the first one, and while a reply is checked. */
  | { readonly kind: 'preparing' }
  | { readonly kind: 'running'; readonly pending: PendingRequest }
  /** The outcome is fixed; the session stays reserved until the agent has left it. */
  | { readonly kind: 'stopping' }
  | { readonly kind: 'settled' }

export class Turn {
  readonly context: ConversationContext
  readonly stream: TurnStream
  readonly startedAt = Date.now()
  /** The sessions of its sub-agents, of every level. */
  readonly childSessionIds = new Set<string>()
  readonly toolCalls = new ToolCalls()
  readonly skillsUsed = new Set<string>()
  readonly permissions = new PermissionReplies(this.toolCalls)
  /** The commands and files that were put to the user. */
  readonly shownAsks: string[] = []
  /** Empty until the turn has a session. */
  sessionId: string
  runtime?: RuntimeRef
  /** Why the model service has refused calls: the agent takes that for the model's words. */
  readonly refusals: string[] = []
  /** Set before the first prompt goes out. */
  prepared?: PreparedTurn
  private current: TurnState = { kind: 'preparing' }
  private readonly abort = new AbortController()
  private readonly end = Promise.withResolvers<void>()
  private heartbeat?: NodeJS.Timeout

  constructor(context: ConversationContext, sink: OpencodeAgentStreamSink) {
    this.context = context
    this.sessionId = context.incomingSessionId
    this.stream = new TurnStream(this, sink)
  }

  get state(): TurnState {
    return this.current
  }

  /** The skill that writes notes was asked for, or the agent has chosen it. */
  get isNoteExpected(): boolean {
    return splitSkillNames(this.context.requestedSkill).includes(STRIVO_COMPOSE_SKILL_NAME) || this.isNoteSkillUsed
  }

  get isNoteSkillUsed(): boolean {
    return this.skillsUsed.has(STRIVO_COMPOSE_SKILL_NAME)
  }

  get ids(): TurnIds {
    const { requestId, clientChatId } = this.context
    return { requestId, sessionId: this.sessionId, chatId: clientChatId || this.sessionId }
  }

  /** The prompt that is out, while the turn takes events. */
  get pending(): PendingRequest | undefined {
    return 'pending' in this.current ? this.current.pending : undefined
  }

  /** Aborted by a stop, with the error that the turn ends with, and when the turn has ended. */
  get signal(): AbortSignal {
    return this.abort.signal
  }

  /** Fulfilled when the turn has ended and its session is free. */
  get settled(): Promise<void> {
    return this.end.promise
  }

  startHeartbeat(): void {
    this.heartbeat ??= setInterval(() => this.beat(), OPENCODE_PROGRESS_HEARTBEAT_MS)
  }

  /** `message` becomes the turn's error. The first stop counts. */
  stop(message: string): void {
    if (this.signal.aborted) return
    this.stream.close()
    this.current = { kind: 'stopping' }
    this.abort.abort(new Error(message))
  }

  onRefusal(reason: string): void {
    this.refusals.push(reason)
  }

  /** Ends only the prompt that is out: an answer that is being checked stays. */
  fail(message: string): void {
    this.pending?.fail(message)
  }

  /** False when it runs on, or ends by itself meanwhile. */
  async isStoppedWithin(ms: number): Promise<boolean> {
    await sleep(ms, undefined, { signal: this.signal }).catch(() => undefined) // the abort only ends the wait
    return this.signal.aborted && this.signal.reason !== ENDED
  }

  /** Like `work`, but fails as soon as the turn is stopped. The work itself goes on. */
  unlessStopped<T>(work: Promise<T>): Promise<T> {
    const { signal } = this
    return new Promise<T>((resolve, reject) => {
      const fail = () => reject(signal.reason)
      if (signal.aborted) fail()
      signal.addEventListener('abort', fail)
      work.then(resolve, reject).finally(() => signal.removeEventListener('abort', fail))
    })
  }

  beginPrompt(pending: PendingRequest): void {
    this.signal.throwIfAborted()
    this.current = { kind: 'running', pending }
  }

  endPrompt(): void {
    if (this.pending) this.current = { kind: 'preparing' }
  }

  settle(): void {
    clearInterval(this.heartbeat)
    this.stream.close()
    this.current = { kind: 'settled' }
    this.abort.abort(ENDED)
    this.end.resolve()
  }

  private beat(): void {
    if (UserContext.getInstance().isSignedOut()) return this.stop(TURN_STOPPED_MESSAGE)
    const { stream, pending } = this
    pending?.tools.logSlowTasks()
    const line = stream.toolActivities.at(-1)
    if (pending?.asks.current) stream.emitProgress('heartbeat', line ?? COPY.waitingContinue, 'waiting')
    else if (pending?.tools.isAnyRunning) stream.emitProgress('heartbeat', line ?? COPY.skillOperating, 'tool')
    else if (line) stream.emitProgress('heartbeat', line, resolveStepPhase(line))
    else if (!pending?.messages.hasText) stream.emitProgress('heartbeat', COPY.assistantThinking, 'thinking')
  }
}
