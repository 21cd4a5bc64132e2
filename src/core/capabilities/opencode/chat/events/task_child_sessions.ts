/** Looks after sub-agents that work for a long time, for whoever reads the log. */
import { errorMessage } from '../../../../../base/error_message.ts'
import { assistantLogger } from '../../common/assistant_logger.ts'
import { trimText } from '../../common/text_utils.ts'
import type { RuntimeRef } from '../runtime/runtime_bootstrap.ts'
import { listSessionSummaries, readStoredMessages, textOfParts } from '../session_views.ts'

const CREATED_BEFORE_TOOL_MS = 5000
const RECENT_MS = 120_000
const MAX_SESSIONS = 200

const UNKNOWN = {
  hasChildSession: false,
  childCount: 0,
  /** Of the child that was updated last, as the rest. */
  latestSessionId: '',
  latestTitle: '',
  latestUpdatedAt: 0,
  latestRecentlyUpdated: false,
  latestMessageId: '',
  latestMessageRole: '',
  latestMessageFinish: '',
  latestMessageTokens: '',
  latestMessagePreview: '',
  error: '',
}
export type TaskChildSessionActivity = Readonly<typeof UNKNOWN>

/** Never fails. */
export async function inspectTaskChildSessionActivity(
  runtime: RuntimeRef | undefined,
  parentId: string,
  toolStartedAt: number,
): Promise<TaskChildSessionActivity> {
  if (!runtime) return { ...UNKNOWN, error: 'runtime-unavailable' }
  try {
    const children = (await listSessionSummaries(runtime, { limit: MAX_SESSIONS })).filter(
      (session) => session.parentId === parentId && session.createdAt >= toolStartedAt - CREATED_BEFORE_TOOL_MS,
    )
    const [latest] = children
    if (!latest) return UNKNOWN
    return {
      ...UNKNOWN,
      hasChildSession: true,
      childCount: children.length,
      latestSessionId: latest.id,
      latestTitle: trimText(latest.title, 160),
      latestUpdatedAt: latest.updatedAt,
      latestRecentlyUpdated: Date.now() - latest.updatedAt <= RECENT_MS,
      ...(await describeLastMessage(runtime, latest.id)),
    }
  } catch (error) {
    assistantLogger.warn('[opencode-chat] child sessions not read', { parentId, error: errorMessage(error) })
    return { ...UNKNOWN, error: trimText(errorMessage(error), 400) }
  }
}

async function describeLastMessage(runtime: RuntimeRef, sessionId: string): Promise<Partial<TaskChildSessionActivity>> {
  try {
    const last = (await readStoredMessages(runtime, sessionId)).at(-1)
    if (!last) return {}
    const { id, role } = last.info
    const message = {
      latestMessageId: id,
      latestMessageRole: role,
      latestMessagePreview: trimText(textOfParts(last.parts), 240),
    }
    if (last.info.role !== 'assistant') return message
    const { finish, tokens } = last.info
    const latestMessageTokens = `input=${tokens.input},output=${tokens.output},total=${tokens.total ?? 0},cacheRead=${tokens.cache.read}`
    return { ...message, latestMessageFinish: trimText(finish, 80), latestMessageTokens }
  } catch (error) {
    return { latestMessagePreview: `read-child-message-failed:${trimText(errorMessage(error), 180)}` }
  }
}
