/** The nonces of accepted requests, in the order of their arrival. */
export class NonceCache {
  private readonly acceptedAt = new Map<string, number>()

  /** Forgets what lies before the window; only expired entries are visited, so a full cache costs nothing. */
  has(nonce: string, now: number, windowMs: number): boolean {
    for (const [old, time] of this.acceptedAt) {
      if (now - time <= windowMs) break
      this.acceptedAt.delete(old)
    }
    return this.acceptedAt.has(nonce)
  }

  add(nonce: string, now: number): void {
    this.acceptedAt.set(nonce, now)
  }

  get size(): number {
    return this.acceptedAt.size
  }
}
