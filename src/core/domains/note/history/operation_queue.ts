/** Work on the same note comes one after the other, in the order of the calls; other notes do not wait. */
export class NoteHistoryOperationQueue {
  private readonly lastTurns = new Map<string, Promise<unknown>>()

  run<T>(accountId: string, noteId: string, operation: () => Promise<T>): Promise<T> {
    return this.inTurn([keyOf(accountId, noteId)], operation)
  }

  runPair<T>(accountId: string, firstId: string, secondId: string, operation: () => Promise<T>): Promise<T> {
    return this.inTurn([keyOf(accountId, firstId), keyOf(accountId, secondId)], operation)
  }

  /** Fulfilled when nothing is left to do, also of what comes while it waits. */
  async drain(): Promise<void> {
    // oxlint-disable-next-line no-await-in-loop
    while (this.lastTurns.size) await Promise.allSettled(this.lastTurns.values())
  }

  private inTurn<T>(keys: readonly string[], operation: () => Promise<T>): Promise<T> {
    const earlier = keys.flatMap((key) => this.lastTurns.get(key) ?? [])
    const turn = takeTurn(earlier, operation)
    for (const key of keys) this.lastTurns.set(key, turn)
    const forget = () => {
      for (const key of keys) if (this.lastTurns.get(key) === turn) this.lastTurns.delete(key)
    }
    turn.then(forget, forget)
    return turn
  }
}

async function takeTurn<T>(earlier: readonly Promise<unknown>[], operation: () => Promise<T>): Promise<T> {
  // Whoever asked for the earlier work hears of its failure.
  await Promise.allSettled(earlier)
  return operation()
}

const keyOf = (accountId: string, noteId: string): string => JSON.stringify([accountId, noteId])
