const DEFAULT_CLI_SYNC_TIMEOUT_MS = 600_000
/** A timer with more fires at once. */
const LONGEST_TIMER_MS = 2 ** 31 - 1

export class CliSyncTimeoutError extends Error {
  override readonly name = 'CliSyncTimeoutError'
  readonly timeoutMs: number

  constructor(timeoutMs: number) {
    super(`CLI 增量同步已超过 ${timeoutMs} 毫秒。`)
    this.timeoutMs = timeoutMs
  }
}

function getCliSyncTimeoutMs(): number {
  const ms = Number.parseInt(process.env.STRIVO_CLI_SYNC_TIMEOUT_MS ?? '', 10)
  return ms > 0 ? Math.min(ms, LONGEST_TIMER_MS) : DEFAULT_CLI_SYNC_TIMEOUT_MS
}

/** Fails when the task takes longer; the task itself goes on. */
export async function withCliSyncTimeout<T>(task: Promise<T>, ms = getCliSyncTimeoutMs()): Promise<T> {
  const { promise: timeout, reject } = Promise.withResolvers<never>()
  const timer = setTimeout(() => reject(new CliSyncTimeoutError(ms)), ms)
  try {
    return await Promise.race([task, timeout])
  } finally {
    clearTimeout(timer)
  }
}
