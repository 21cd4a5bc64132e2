/**
 * Does the same for many things, some at a time: most of a sync is waiting for answers. The first failure ends it, when
 * what has begun is over.
 */
export async function inLanes<T>(
  items: Iterable<T>,
  atOnce: number,
  work: (item: T) => Promise<unknown>,
): Promise<void> {
  const waiting = Iterator.from(items)
  const failures: unknown[] = []
  const lane = async () => {
    for (const item of waiting) {
      try {
        // oxlint-disable-next-line no-await-in-loop -- a lane takes one after the other
        await work(item)
      } catch (error) {
        failures.push(error)
      }
      if (failures.length) return
    }
  }
  await Promise.all(Array.from({ length: atOnce }, lane))
  if (failures.length) throw failures[0]
}
