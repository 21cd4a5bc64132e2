const MAX_TIMEOUTS = 3
const OPEN_MS = 10_000

/**
 * An object store that hangs costs seconds for each file, and a note may have hundreds. After a few timeouts in a row
 * the breaker opens and downloads fail at once; later a download is let through to see whether the store is back.
 */
class CircuitBreaker {
  private timeoutsInARow = 0
  private openUntil = 0

  isOpen(): boolean {
    return Date.now() < this.openUntil
  }

  reset(): void {
    this.timeoutsInARow = 0
    this.openUntil = 0
  }

  /** Only timeouts count. */
  recordFailure(error: unknown): void {
    if (!(error instanceof Error) || error.name !== 'TimeoutError') return
    this.timeoutsInARow++
    if (this.timeoutsInARow >= MAX_TIMEOUTS) this.openUntil = Date.now() + OPEN_MS
  }
}

export const objectStoreBreaker = new CircuitBreaker()
