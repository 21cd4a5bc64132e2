/** A time limit that can be set anew and lifted. It does not keep the process alive. */
export class Deadline {
  /** In ms since 1970; null while there is none. */
  expiresAt: number | null = null
  private timer: NodeJS.Timeout | undefined
  private readonly limitMs: number
  private readonly onExpired: () => void

  constructor(limitMs: number, onExpired: () => void) {
    this.limitMs = limitMs
    this.onExpired = onExpired
  }

  arm(): number {
    this.clear()
    this.timer = setTimeout(this.onExpired, this.limitMs).unref()
    return (this.expiresAt = Date.now() + this.limitMs)
  }

  clear(): void {
    clearTimeout(this.timer)
    this.expiresAt = null
  }
}
