/** Lists, makes and reads agent sessions. Any running server will do for that, so none is restarted. */
import { assistantLogger } from '../common/assistant_logger.ts'
import { isMentraVidiFeatureEnabled } from '../common/assistant_switch.ts'
import { serializeErrorForLog, trimText } from '../common/text_utils.ts'
import { FEATURE_OFF_MESSAGE, normalizeErrorMessage } from './error_messages.ts'
import type { RuntimeBootstrap, RuntimeRef } from './runtime/runtime_bootstrap.ts'
import { toSessionMessages } from './session_message_view.ts'
import { SESSION_ID, createSession, listSessionSummaries, readStoredMessages } from './session_views.ts'

export function createSessionApiHandlers(bootstrap: RuntimeBootstrap) {
  async function withServer<T extends object>(reason: string, work: (runtime: RuntimeRef) => Promise<T>) {
    if (!isMentraVidiFeatureEnabled()) return { success: false, error: FEATURE_OFF_MESSAGE } as const
    const activity = bootstrap.beginRuntimeActivity(reason)
    try {
      const runtime = await bootstrap.ensureRuntime({ activity, deferBuiltinProxy: true })
      return { success: true, ...(await work(runtime)) } as const
    } catch (error) {
      assistantLogger.error(`[opencode-chat] ${reason} failed`, serializeErrorForLog(error))
      return { success: false, error: normalizeErrorMessage(error) } as const
    } finally {
      activity()
    }
  }

  async function getOpencodeSessionMessages(id: unknown) {
    const sessionId = trimText(id, 180)
    if (!sessionId) return { success: false, messages: [], error: '缺少 sessionId' } as const
    if (!SESSION_ID.test(sessionId))
      return { success: false, sessionId, messages: [], error: '会话不存在或不可访问' } as const
    const read = async (runtime: RuntimeRef) => ({
      messages: toSessionMessages(await readStoredMessages(runtime, sessionId)),
    })
    return { sessionId, messages: [], ...(await withServer('session-messages', read)) }
  }

  return {
    getOpencodeSessionMessages,

    listOpencodeSessions: async (options: { limit?: number; search?: string }) => {
      const list = async (runtime: RuntimeRef) => ({ sessions: await listSessionSummaries(runtime, options) })
      return { sessions: [], ...(await withServer('session-list', list)) }
    },

    createOpencodeSession: (title: unknown) =>
      withServer('session-create', async (runtime) => ({ sessionId: await createSession(runtime, title) })),

    /** The page remembers its session; here it is only checked. */
    switchOpencodeSession: async (id: unknown) => {
      const { messages: _messages, ...answer } = await getOpencodeSessionMessages(id)
      return answer
    },
  }
}
