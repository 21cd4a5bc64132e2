/** Gives up on the other side once it has been silent for too long, in whatever phase of a request. */
export class SilenceLimit {
  private readonly controller = new AbortController()
  private readonly timer: NodeJS.Timeout | undefined

  /** Without a limit the request may wait as long as it likes. */
  constructor(limitMs?: number) {
    if (limitMs === undefined) return
    this.timer = setTimeout(() => {
      this.controller.abort(new DOMException(`no answer for ${limitMs} ms`, 'TimeoutError'))
    }, limitMs)
  }

  get signal(): AbortSignal {
    return this.controller.signal
  }

  /** Passes the pieces of a body on; each one counts as a sign of life. */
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
