const SILENCES = 3
const HOLD_MS = 10_000

/**
 * A store that hangs costs seconds for each file, and a note may have hundreds. After a few silences in a row the next
 * files fail at once; now and then one of them finds out whether the store answers again.
 */
export class StoreSilence {
  private inARow = 0
  private heldUntil = 0

  isHeld(): boolean {
    return Date.now() < this.heldUntil
  }

  answered(): void {
    this.inARow = 0
    this.heldUntil = 0
  }

  /** Takes the failure of a request; only silence counts. */
  failed(error: unknown): void {
    if (!(error instanceof Error) || error.name !== 'TimeoutError') return
    this.inARow++
    if (this.inARow >= SILENCES) this.heldUntil = Date.now() + HOLD_MS
  }
}

export const storeSilence = new StoreSilence()
