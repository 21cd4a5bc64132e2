import { delay } from '../../../base/async.ts'

/** Nobody who opens another note waits longer for a slow website. */
const LONGEST_MS = 3000

const pending = new Set<Promise<void>>()

/** A picture is on its way into the text. */
export function awaitPicture(coming: Promise<void>): void {
  const settled = coming.finally(() => pending.delete(settled))
  pending.add(settled)
}

/** Whoever takes the text away waits for this first; nothing when all pictures are in place. */
export const picturesArrived = (): Promise<unknown> | undefined =>
  pending.size ? Promise.race([Promise.all(pending), delay(LONGEST_MS)]) : undefined
