import { type Result, ResultUtils } from '../../../../../base/result.ts'

const refused = new WeakSet<Result>()
const waiting = new WeakSet<Result>()

/**
 * Pages read the envelope of a push, and a refused update has always been a success there. Whoever has to know what
 * became of the note asks `isPushAccepted`.
 */
export function asRefused<T extends Result>(result: T): T {
  refused.add(result)
  return result
}

export const isPushAccepted = (result: Result): boolean => ResultUtils.isSuccess(result) && !refused.has(result)

/** A pull that was skipped because of a concurrent local change: no failure, but it must be retried. */
export function asWaiting<T extends Result>(result: T): T {
  waiting.add(result)
  return result
}

export const isPullWaiting = (result: Result): boolean => waiting.has(result)
