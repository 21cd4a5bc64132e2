/** Aborts a request when no byte has moved for `limitMs`, in any of its phases. */
export class IdleTimeout {
  private readonly controller = new AbortController()
  private timer: NodeJS.Timeout | undefined

  /** Without a limit the request may wait as long as it likes. */
  constructor(limitMs?: number) {
    if (limitMs !== undefined) this.restart(limitMs)
  }

  /** Another limit, counted from now. */
  restart(limitMs: number): void {
    clearTimeout(this.timer)
    this.timer = setTimeout(() => {
      this.controller.abort(new DOMException(`no answer for ${limitMs} ms`, 'TimeoutError'))
    }, limitMs)
  }

  get signal(): AbortSignal {
    return this.controller.signal
  }

  /** Passes the chunks of a body on; each one restarts the timer. */
  async *watch<T>(pieces: AsyncIterable<T>): AsyncGenerator<T> {
    for await (const piece of pieces) {
      this.timer?.refresh()
      yield piece
    }
  }

  end(): void {
    clearTimeout(this.timer)
  }
}
