/** One run of a task: a turn of the assistant that nobody watches, and what becomes of its answer. */
import { setTimeout as sleep } from 'node:timers/promises'
import { v1 as timeUuid } from 'uuid'
import type { OpencodeAgentRunPayload, OpencodeAgentRunResult } from '../../../base/assistant/chat_stream.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { assistantLogger } from '../opencode/common/assistant_logger.ts'
import { trimText } from '../opencode/common/text_utils.ts'
import type { WechatPushRequest, WechatPushResult } from '../wechat/wechat_result_push.ts'
import { saveAutomationChatHistoryTurn } from './automation_chat_history.ts'
import {
  type AutomationRunKind,
  type ConditionPayload,
  buildAutomationFailureWechatReply,
  buildExecutionContext,
} from './automation_run_texts.ts'
import { AUTOMATION_SEND_APP_WECHAT, type AutomationTask } from './automation_task.ts'

export const AUTOMATION_EXECUTION_TIMEOUT_MS = 120_000
const STOP_WAIT_MS = 5000
const AUTOMATION_SESSION_TITLE_PREFIX = '自动任务'

interface AutomationRun {
  readonly task: AutomationTask
  readonly kind: AutomationRunKind
  readonly payload?: ConditionPayload | undefined
  readonly startedAt: number
}

export type RunOutcome = Pick<
  AutomationTask,
  'executionStatus' | 'lastError' | 'lastNotificationError' | 'lastSessionId' | 'lastChatId'
>

export interface RunPorts {
  readonly runTurn: (payload: OpencodeAgentRunPayload, signal: AbortSignal) => Promise<OpencodeAgentRunResult>
  readonly push: (request: WechatPushRequest) => Promise<WechatPushResult>
  readonly saveChat: typeof saveAutomationChatHistoryTurn
  readonly limitMs: number
}

const CORE: RunPorts = {
  runTurn: runUnwatchedTurn,
  push: async (request) => (await import('../wechat/wechat_result_push.ts')).sendWechatAutomationResult(request),
  saveChat: saveAutomationChatHistoryTurn,
  limitMs: AUTOMATION_EXECUTION_TIMEOUT_MS,
}

/** Never fails. Each part of the outcome is told as soon as it is known. */
export async function runAutomationTask(
  { task, kind, payload, startedAt }: AutomationRun,
  onOutcome: (outcome: Partial<RunOutcome>) => void,
  ports: Partial<RunPorts> = {},
): Promise<void> {
  const { runTurn, push, saveChat, limitMs } = { ...CORE, ...ports }
  const { name: taskName, action } = task
  const isPushed = task.sendApps.includes(AUTOMATION_SEND_APP_WECHAT)
  const ids = { requestId: `automation-${task.id}-${startedAt}`, uid: timeUuid() }
  let sessionId = task.lastSessionId

  const tellWechat = async (reply: string) => {
    if (!isPushed) return
    const answer = await push({ taskName, sessionId, reply })
    if (answer.success) return
    const lastNotificationError = trimText(answer.error, 1200) || '微信通知发送失败'
    assistantLogger.warn(`[automation-task] wechat notification failed taskId=${task.id} ${lastNotificationError}`)
    onOutcome({ lastNotificationError })
  }
  const fail = (error: string) => {
    const lastError = trimText(error, 1200) || '自动任务执行失败'
    onOutcome({ executionStatus: 'error', lastError, lastNotificationError: '' })
    return tellWechat(buildAutomationFailureWechatReply(taskName, lastError))
  }

  try {
    const { noteId, noteName, noteType } = payload ?? {}
    const note = kind === 'note-upsert' && noteId ? { noteId, noteName, noteType } : undefined
    const result = await withinLimit(limitMs, (signal) =>
      runTurn(
        {
          ...ids,
          userMessage: action,
          conversationContext: buildExecutionContext(task, kind, payload),
          sessionTitle: `${AUTOMATION_SESSION_TITLE_PREFIX} · ${taskName.slice(0, 80)}`,
          ...(note && { noteReferences: [note], noteMeta: note }),
        },
        signal,
      ),
    )
    sessionId = trimText(result.sessionId, 200) || sessionId
    onOutcome({ lastSessionId: sessionId })
    const { ok, error, refusal, subText } = result
    if (!ok || refusal) return await fail([refusal ?? error, subText].filter(Boolean).join('\n'))

    onOutcome({ executionStatus: 'success', lastError: '', lastNotificationError: '' })
    const assistantText = [result.reply, subText].filter(Boolean).join('\n\n')
    await tellWechat(assistantText)
    const turn = { taskId: task.id, taskName, userText: action, assistantText, subText, ...ids }
    const saved = await saveChat(turn).catch((failure: unknown) => {
      assistantLogger.warn('[automation-task] save automation chat history failed', errorMessage(failure))
    })
    if (saved) onOutcome({ lastChatId: trimText(saved.chatId, 200) })
  } catch (error) {
    await fail(errorMessage(error))
  }
}

/** Over its time the turn is stopped. What it has changed by then is told, if it ends soon. */
async function withinLimit(
  limitMs: number,
  run: (signal: AbortSignal) => Promise<OpencodeAgentRunResult>,
): Promise<OpencodeAgentRunResult> {
  const limit = new AbortController()
  const turn = run(limit.signal)
  const waitFor = (ms: number) => Promise.race([turn, sleep(ms, undefined, { ref: false })])
  const inTime = await waitFor(limitMs)
  if (inTime) return inTime
  limit.abort()
  const stopped = await waitFor(STOP_WAIT_MS)
  return { resultStatus: 'failed', ...stopped, ok: false, error: '自动任务执行超时，已停止本次任务' }
}

async function runUnwatchedTurn(payload: OpencodeAgentRunPayload, signal: AbortSignal) {
  const { runOpencodeAgent } = await import('../opencode/chat/opencode_chat_service.ts')
  return runOpencodeAgent(payload, { emit: () => undefined }, { source: 'automation', signal })
}
