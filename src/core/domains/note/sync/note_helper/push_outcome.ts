import { type Result, ResultUtils } from '../../../../../base/result.ts'

/** Copies of the result have it, too, but not its JSON, which pages read. */
const OUTCOME = Symbol('outcome')

interface NoteResult extends Result {
  readonly [OUTCOME]?: 'refused' | 'waiting'
}

/**
 * Pages read the envelope of a push, and a refused update has always been a success there. Whoever has to know what
 * became of the note asks `isPushAccepted`.
 */
export const asRefused = (result: Result): NoteResult => ({ ...result, [OUTCOME]: 'refused' })

export const isPushAccepted = (result: NoteResult): boolean =>
  result[OUTCOME] !== 'refused' && ResultUtils.isSuccess(result)

/** A pull that was skipped because of a concurrent local change: no failure, but it must be retried. */
export const asWaiting = (result: Result): NoteResult => ({ ...result, [OUTCOME]: 'waiting' })

export const isPullWaiting = (result: NoteResult): boolean => result[OUTCOME] === 'waiting'
