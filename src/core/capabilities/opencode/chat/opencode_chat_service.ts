/** The chat engine of this core. Loading it starts nothing: the agent server starts with the first turn. */
import { onAssistantStop } from '../assistant_stop.ts'
import { assistantLogger } from '../common/assistant_logger.ts'
import { isMentraVidiFeatureEnabled } from '../common/assistant_switch.ts'
import { serializeErrorForLog } from '../common/text_utils.ts'
import { createRequestReplyHandlers } from './asks/request_reply_handlers.ts'
import { createBuiltinRuntimeProxyResolver } from './builtin/builtin_runtime_proxy.ts'
import { CONNECTION_FAILED_MESSAGE, FEATURE_OFF_MESSAGE, normalizeErrorMessage } from './error_messages.ts'
import { EventRouter } from './events/event_router.ts'
import { EventSubscription } from './events/event_subscription.ts'
import { requestPersonalization } from './prompt/personalization.ts'
import { createRuntimeBootstrap } from './runtime/runtime_bootstrap.ts'
import { createSessionApiHandlers } from './session_api.ts'
import { TurnRegistry } from './turn/turn_registry.ts'
import { TurnService } from './turn/turn_service.ts'

export const turns = new TurnRegistry()
const subscription = new EventSubscription(new EventRouter(turns))
export const { resolveBuiltinRuntimeBaseURL } = createBuiltinRuntimeProxyResolver({
  findTurn: (id) => turns.bySession(id),
  answerWechat: async (path, body) =>
    (await import('../../wechat/remote/wechat_remote_routes.ts')).answerWechatBridge(path, body),
  openWechatCall: async (body, session) =>
    (await import('../../wechat/remote/wechat_agent_calls.ts')).openWechatCall(body, session),
})

export const bootstrap = createRuntimeBootstrap({
  logger: assistantLogger,
  getActivePendingCount: () => turns.all().filter((turn) => turn.runtime).length,
  onRuntimeReady: (runtime) => subscription.open(runtime),
  onRuntimeDisposed() {
    subscription.close()
    for (const turn of turns.all()) turn.fail(CONNECTION_FAILED_MESSAGE)
  },
  resolveBuiltinRuntimeBaseURL,
})

// Registered after the bootstrap's listener, so the turns end before their server does.
onAssistantStop(async ({ isFinal }) => {
  const running = turns.all()
  for (const turn of running) turn.stop(isFinal ? CONNECTION_FAILED_MESSAGE : FEATURE_OFF_MESSAGE)
  if (!isFinal) await Promise.all(running.map((turn) => turn.settled))
})

const service = new TurnService(bootstrap, turns)

export const runOpencodeAgent = service.run.bind(service)
export const stopOpencodeAgent = service.stop.bind(service)
export const { replyOpencodePermissionRequest, replyOpencodeQuestionRequest } = createRequestReplyHandlers(turns)
export const { listOpencodeSessions, createOpencodeSession, getOpencodeSessionMessages, switchOpencodeSession } =
  createSessionApiHandlers(bootstrap)

/** Says which model a turn would get, and has the profile ready for it. It starts no server. */
export async function warmupOpencodeRuntime() {
  if (!isMentraVidiFeatureEnabled()) return { success: true, reason: 'feature-disabled' } as const
  requestPersonalization()
  try {
    const { selectedModel } = await bootstrap.buildRuntimeConfig({ deferBuiltinProxy: true })
    return { success: true, model: selectedModel, reason: 'lazy-runtime' } as const
  } catch (error) {
    assistantLogger.error('[opencode-chat] warm-up failed', serializeErrorForLog(error))
    return { success: false, error: normalizeErrorMessage(error) } as const
  }
}
