import { setImmediate as nextTurn } from 'node:timers/promises'

const STEP_MS = 20

/** Starts the same change for many records, yielding to the event loop in between; fulfilled when all are done. */
export async function inTimeSlices<T>(items: readonly T[], change: (item: T) => Promise<unknown>): Promise<void> {
  const started: Promise<unknown>[] = []
  let pauseAt = performance.now() + STEP_MS
  for (const item of items) {
    const running = change(item)
    running.catch(() => undefined) // one that fails during a pause is reported at the end
    started.push(running)
    if (performance.now() < pauseAt) continue
    await nextTurn()
    pauseAt = performance.now() + STEP_MS
  }
  await Promise.all(started)
}
