/** Runs the first call for a key at once, and all that follow within the pause as one at its end. */
export class JoinedCalls {
  private readonly pauses = new Map<string, { readonly timer: NodeJS.Timeout; isDue: boolean }>()
  private readonly pauseMs: number
  private readonly run: (key: string) => void

  constructor(pauseMs: number, run: (key: string) => void) {
    this.pauseMs = pauseMs
    this.run = run
  }

  call(key: string): void {
    const pause = this.pauses.get(key)
    if (pause) {
      pause.isDue = true
      return
    }
    this.pauses.set(key, { timer: setTimeout(() => this.endPause(key), this.pauseMs), isDue: false })
    this.run(key)
  }

  stop(): void {
    for (const { timer } of this.pauses.values()) clearTimeout(timer)
    this.pauses.clear()
  }

  private endPause(key: string): void {
    const isDue = this.pauses.get(key)?.isDue
    this.pauses.delete(key)
    if (isDue) this.call(key)
  }
}
