import { setTimeout as wait } from 'node:timers/promises'
import type { CloudAnswer } from '../../platform/http/cloud_answer.ts'
import { LOG_INF } from '../../platform/logging/core_log.ts'

export const TASK_RUNNING = 601001
export const TASK_UNKNOWN = 601003

const FIRST_WAIT_S = 5
/** The waits double; with this one they would add up to more than 635 s. */
const TOO_LONG_S = 635

export type Wait = (ms: number, signal: AbortSignal) => Promise<void>

/** Rejects when the signal aborts it. */
export const abortableWait: Wait = (ms, signal) => wait(ms, undefined, { signal })

/**
 * Asks the cloud for a task's result until it has one: at once, then after 5 s, 10 s and so on. Undefined when the task
 * still runs after the last question; any other code is the caller's to judge. Rejects once `signal` is aborted.
 */
export async function pollCloudTask(
  what: string,
  ask: () => Promise<CloudAnswer>,
  signal: AbortSignal,
  pause = abortableWait,
): Promise<CloudAnswer | undefined> {
  for (let seconds = FIRST_WAIT_S; ; seconds *= 2) {
    const answer = await ask()
    signal.throwIfAborted()
    if (answer.code !== TASK_RUNNING) return answer
    LOG_INF(`execAIGCTASK任务处理中，再次请求一次：${what},delayTime:${seconds}`)
    if (seconds >= TOO_LONG_S) return undefined
    await pause(seconds * 1000, signal)
  }
}
