/** Runs and stops turns, for the page, automation tasks and WeChat alike. */
import {
  type AgentStopResult,
  type OpencodeAgentRunResult,
  type OpencodeAgentStreamSink,
  TURN_STOPPED_MESSAGE,
} from '../../../../../base/assistant/chat_stream.ts'
import { assistantLogger } from '../../common/assistant_logger.ts'
import { isMentraVidiFeatureEnabled } from '../../common/assistant_switch.ts'
import { BUILTIN_RUNTIME_PROVIDER_ID } from '../../common/builtin_provider.ts'
import { parseModelRef } from '../../common/model_utils.ts'
import { serializeErrorForLog, trimText } from '../../common/text_utils.ts'
import { refreshLocalMemorySystemPromptSnapshot } from '../../memory/local_memory_system_prompt.ts'
import { FEATURE_OFF_MESSAGE, normalizeErrorMessage } from '../error_messages.ts'
import { requestPersonalization } from '../prompt/personalization.ts'
import { hasFinalReplyFileSuccessClaim, hasScheduleSuccessClaim } from '../reply/success_claims.ts'
import type { EndActivity, RuntimeBootstrap, RuntimeRef } from '../runtime/runtime_bootstrap.ts'
import { ServerRefusal } from '../server_calls.ts'
import { SESSION_ID, createSession } from '../session_views.ts'
import { type AgentPromptPayload, BrokenAnswer, runPrompt } from './prompt_dispatch.ts'
import { Turn } from './turn.ts'
import { finalizeTurn } from './turn_finalization.ts'
import { type TurnSource, type UncheckedPayload, normalizeConversationContext } from './turn_input.ts'
import { prepareTurn } from './turn_prompt.ts'
import type { TurnRegistry } from './turn_registry.ts'

const SESSION_BUSY_MESSAGE = '上一条请求仍在处理中，请稍后再试。'
const STOP_RACE_MS = 250

interface RunOptions {
  readonly source?: TurnSource
  /** Stops this very turn, whatever its ids. */
  readonly signal?: AbortSignal
}

export class TurnService {
  private readonly bootstrap: RuntimeBootstrap
  private readonly turns: TurnRegistry

  constructor(bootstrap: RuntimeBootstrap, turns: TurnRegistry) {
    this.bootstrap = bootstrap
    this.turns = turns
  }

  /** Never fails. When it returns, nothing more reaches the sink and the session takes the next turn. */
  async run(
    payload: UncheckedPayload,
    sink: OpencodeAgentStreamSink,
    { source, signal }: RunOptions = {},
  ): Promise<OpencodeAgentRunResult> {
    if (!isMentraVidiFeatureEnabled()) return { ok: false, error: FEATURE_OFF_MESSAGE, resultStatus: 'failed' }
    const turn = new Turn(normalizeConversationContext(payload, source), sink)
    // A page that stops a turn and sends the next uses two connections, and the second may overtake the first.
    const occupant = this.turns.bySession(turn.sessionId)
    if (occupant && !(await occupant.isStoppedWithin(STOP_RACE_MS))) return failed(turn, SESSION_BUSY_MESSAGE)
    if (!isMentraVidiFeatureEnabled()) return failed(turn, FEATURE_OFF_MESSAGE)
    // No wait between this check and `add`: of two turns that are sent at once, only one gets the session.
    if (this.turns.bySession(turn.sessionId)) return failed(turn, SESSION_BUSY_MESSAGE)
    const stopping = this.turns.all().filter(({ sessionId }) => sessionId && sessionId === turn.sessionId)
    this.turns.add(turn)
    const stop = () => turn.stop(TURN_STOPPED_MESSAGE)
    if (this.turns.takeStopMark(turn.ids.requestId) || signal?.aborted) stop()
    signal?.addEventListener('abort', stop, { signal: turn.signal })
    const activity = this.bootstrap.beginRuntimeActivity('conversation')
    turn.startHeartbeat()
    assistantLogger.info('[opencode-orchestrator] conversation start', { ...turn.ids, source: turn.context.source })
    try {
      await turn.unlessStopped(Promise.all(stopping.map(({ settled }) => settled)))
      const result = await this.converse(turn, activity)
      turn.signal.throwIfAborted()
      assistantLogger.info('[opencode-orchestrator] conversation done', { ...turn.ids, ...result.timing })
      return result
    } catch (error) {
      const { aborted, reason } = turn.signal
      const message = normalizeErrorMessage(aborted ? reason : error)
      const details = { ...turn.ids, ...(aborted ? { message } : serializeErrorForLog(error)) }
      assistantLogger[aborted ? 'info' : 'error']('[opencode-orchestrator] conversation ended early', details)
      return failed(turn, message, error instanceof BrokenAnswer ? error.written : undefined)
    } finally {
      this.turns.remove(turn)
      turn.settle()
      activity()
    }
  }

  /** Answers when the turn has ended. A stop for an unknown request id waits for its turn, which may be on its way. */
  async stop(request: UncheckedPayload): Promise<AgentStopResult> {
    const requestId = trimText(request.requestId, 120) || trimText(request.streamRequestId, 120)
    const ids = { requestId, sessionId: trimText(request.sessionId, 180), chatId: trimText(request.chatId, 200) }
    const turn = this.turns.find(ids)
    assistantLogger.info('[opencode-chat][stop-flow] stop', { ...ids, state: turn?.state.kind })
    if (!turn) {
      if (!requestId) return { success: true, stopped: false }
      this.turns.markStopped(requestId)
      return { success: true, stopped: true, requestId }
    }
    turn.stop(TURN_STOPPED_MESSAGE)
    await turn.settled
    return { success: true, stopped: true, requestId: turn.ids.requestId, sessionId: turn.sessionId || undefined }
  }

  private async converse(turn: Turn, activity: EndActivity): Promise<OpencodeAgentRunResult> {
    const promptStartMs = Date.now()
    requestPersonalization()
    const { runtime, model } = await this.obtainRuntime(turn, activity)
    if (!SESSION_ID.test(turn.sessionId)) await openSession(turn, runtime)
    const reference = parseModelRef(model)
    const modelName = reference?.provider === BUILTIN_RUNTIME_PROVIDER_ID ? reference.model : model
    const prepared = (turn.prepared = await turn.unlessStopped(prepareTurn(turn, runtime, modelName)))
    const prompt: AgentPromptPayload = {
      ...prepared.prompt,
      model: reference && { providerID: reference.provider, modelID: reference.model },
    }
    const promptDoneMs = Date.now()
    const result = await runPrompt(turn, runtime, prompt).catch(async (error: unknown) => {
      if (!(error instanceof ServerRefusal) || error.status !== 404) throw error
      // The chat remembers a session that the server has lost; without a new one it would never answer again.
      await openSession(turn, runtime)
      return runPrompt(turn, runtime, prompt)
    })
    const invokeDoneMs = Date.now()
    const outcome = await finalizeTurn({ turn, runtime, prompt, result })
    await prepared.workspaceUse.runOpencodeCompletionHooksAfter(outcome.reply ?? '')
    return {
      ok: true,
      ...outcome,
      ...describeTurn(turn, outcome.reply),
      model: modelName,
      skillsUsed: [...turn.skillsUsed],
      timing: buildTiming(turn.startedAt, { promptStartMs, promptDoneMs, invokeDoneMs }),
    }
  }

  /** While other turns run, the server keeps an older configuration; it still serves every model that it knows. */
  private async obtainRuntime(turn: Turn, activity: EndActivity): Promise<{ runtime: RuntimeRef; model: string }> {
    const { selectedModel } = turn.context
    const overrides = selectedModel
      ? { selectedModelOverride: selectedModel, fallbackModelOverride: selectedModel }
      : {}
    const { defaultModel } = await turn.unlessStopped(this.bootstrap.buildRuntimeConfig(overrides))
    turn.signal.throwIfAborted()
    const runtime = await turn.unlessStopped(this.bootstrap.ensureRuntime({ activity, ...overrides }))
    turn.runtime = runtime
    return { runtime, model: runtime.models.has(defaultModel) ? defaultModel : runtime.defaultModel }
  }
}

async function openSession(turn: Turn, runtime: RuntimeRef): Promise<void> {
  turn.sessionId = await turn.unlessStopped(createSession(runtime, turn.context.payload.sessionTitle))
  await refreshLocalMemorySystemPromptSnapshot()
}

function describeTurn(turn: Turn, reply = '') {
  const { requestId, sessionId, chatId } = turn.ids
  const { taskScope } = turn.context
  const isChangeExpected =
    !!turn.prepared?.forcedToolRule || hasScheduleSuccessClaim(reply) || hasFinalReplyFileSuccessClaim(reply)
  const subText = turn.toolCalls.summarize(isChangeExpected)
  // A check of the answer may be refused, too, or a sub-agent.
  const refusal = turn.refusals.find((reason) => !reply || reply.includes(reason))
  return {
    requestId,
    ...(sessionId && { sessionId }),
    ...(chatId && { chatId }),
    taskScope,
    ...(subText && { subText }),
    ...(refusal && { refusal }),
  }
}

const failed = (turn: Turn, error: string, written?: string): OpencodeAgentRunResult => ({
  ok: false,
  ...(written && { reply: written }),
  error,
  resultStatus: 'failed',
  ...describeTurn(turn, written),
})

function buildTiming(startMs: number, marks?: Record<'promptStartMs' | 'promptDoneMs' | 'invokeDoneMs', number>) {
  const now = Date.now()
  const { promptStartMs = now, promptDoneMs = now, invokeDoneMs = now } = marks ?? {}
  return {
    totalMs: now - startMs,
    promptMs: promptDoneMs - promptStartMs,
    invokeMs: invokeDoneMs - promptDoneMs,
    parseMs: now - invokeDoneMs,
    transport: 'opencode-sdk',
  } as const
}
