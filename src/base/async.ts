/** Queues, concurrency limits and delays, for every process. */

/** Node code that must cancel the wait, or not be kept alive by it, takes `setTimeout` of `node:timers/promises`. */
export const delay = (ms: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, ms))

/** A queue for each key: its tasks run one at a time, and other keys do not wait. */
export class KeyedQueue {
  private readonly tails = new Map<string, Promise<unknown>>()

  /**
   * Settles as `task` does; a failure does not stop the tasks behind it. With several keys it waits for all of them and
   * blocks all of them. A task that awaits another task of its own key deadlocks.
   */
  run<T>(key: string | readonly string[], task: () => Promise<T>): Promise<T> {
    const keys = typeof key === 'string' ? [key] : key
    const result = Promise.allSettled(keys.flatMap((one) => this.tails.get(one) ?? [])).then(task)
    for (const one of keys) this.tails.set(one, result)
    const forget = () => {
      for (const one of keys) if (this.tails.get(one) === result) this.tails.delete(one)
    }
    result.then(forget, forget)
    return result
  }

  /** Fulfilled when the queue is empty, including the tasks that are added meanwhile. */
  async drain(): Promise<void> {
    while (this.tails.size) await Promise.allSettled(this.tails.values())
  }
}

/** Does the work at the first call and keeps its result. After a failure the next call tries again. */
export function onceDone<T>(work: () => Promise<T>): () => Promise<T> {
  let result: Promise<T> | undefined
  return () =>
    (result ??= work().catch((error: unknown) => {
      result = undefined
      throw error
    }))
}

/**
 * One after the other; those that fail hold up no other, and are given back. `onFailure` logs each with its reason, and
 * may tell the user.
 */
export async function tryEach<T>(
  items: Iterable<T>,
  task: (item: T) => Promise<unknown>,
  onFailure: (item: T, error: unknown) => void,
): Promise<T[]> {
  const failed: T[] = []
  for (const item of items) {
    try {
      await task(item)
    } catch (error) {
      failed.push(item)
      onFailure(item, error)
    }
  }
  return failed
}

/**
 * Runs `task` for each item, at most `limit` at a time. After a failure no further task starts; the first failure is
 * thrown once the running tasks have ended.
 */
export async function limitConcurrency<T>(
  items: Iterable<T>,
  limit: number,
  task: (item: T) => Promise<unknown>,
): Promise<void> {
  const waiting = items[Symbol.iterator]()
  const failures: unknown[] = []
  const worker = async () => {
    for (let next = waiting.next(); !next.done; next = waiting.next()) {
      try {
        await task(next.value)
      } catch (error) {
        failures.push(error)
      }
      if (failures.length) return
    }
  }
  await Promise.all(Array.from({ length: limit }, worker))
  if (failures.length) throw failures[0]
}
