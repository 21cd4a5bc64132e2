/** A hidden page draws no frames, but its answers go on. */
const HIDDEN_PAGE_MS = 250

/** Hands on together what comes within one drawn frame: one by one, thousands of small pieces would hold the page. */
export function joinFrames<T>(handle: (items: readonly T[]) => void) {
  let waiting: T[] = []
  let frame = 0
  let timer: ReturnType<typeof setTimeout> | undefined

  function flush(): void {
    cancelAnimationFrame(frame)
    clearTimeout(timer)
    timer = undefined
    const items = waiting
    waiting = []
    if (items.length) handle(items)
  }

  return {
    add(item: T): void {
      waiting.push(item)
      if (timer !== undefined) return
      frame = requestAnimationFrame(flush)
      timer = setTimeout(flush, HIDDEN_PAGE_MS)
    },
    flush,
  }
}
