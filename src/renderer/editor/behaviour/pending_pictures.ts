import { delay } from '../../../base/async.ts'
import type { UpdateImageValue } from '../types.ts'

/** Begins the name that a picture has in the text until the host has stored it. What is saved is without it. */
export const PENDING = 'pending-'
export const PENDING_PICTURE = `img[data-mce-jmq-id^="${PENDING}"]`
/**
 * The pictures by those names, undefined until they are stored: one that was cut before can be pasted at any time. Those
 * that were refused are not in it.
 */
export const earlyPictures = new Map<string, UpdateImageValue | undefined>()

/** Nobody who opens another note waits longer for a slow website. */
const LONGEST_MS = 3000

const pending = new Set<Promise<void>>()

/** A picture is on its way into the text, which is lost with it when the text is taken away before. */
export function awaitPicture(coming: Promise<void>): void {
  const settled = coming.finally(() => pending.delete(settled))
  pending.add(settled)
}

/** The text has its address, and keeps that when the picture comes too late. */
export const awaitWebPicture = (coming: Promise<void>): void => awaitPicture(Promise.race([coming, delay(LONGEST_MS)]))

/** Whoever takes the text away waits for this first; nothing when all pictures are in place. */
export const picturesArrived = (): Promise<unknown> | undefined => (pending.size ? Promise.all(pending) : undefined)
