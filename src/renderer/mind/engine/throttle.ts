interface Throttled<Args extends unknown[]> {
  (...args: Args): void
  /** Runs what is waiting now. */
  flush(): void
  cancel(): void
}

/** Runs at the end of the interval, once, with the arguments of the last call. */
export function throttle<Args extends unknown[]>(run: (...args: Args) => void, intervalMs: number): Throttled<Args> {
  let waiting: Args | undefined
  let timer: number | undefined
  const cancel = () => {
    window.clearTimeout(timer)
    waiting = timer = undefined
  }
  const flush = () => {
    const args = waiting
    cancel()
    if (args) run(...args)
  }
  const schedule = (...args: Args) => {
    waiting = args
    timer ??= window.setTimeout(flush, intervalMs)
  }
  return Object.assign(schedule, { flush, cancel })
}
