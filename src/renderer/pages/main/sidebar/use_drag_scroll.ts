import { onScopeDispose, type Ref } from 'vue'

export const DRAG_SCROLL_CONFIG = {
  /** The area scrolls when the pointer is this near to its upper or lower edge, in px. */
  SCROLL_THRESHOLD: 50,
  SCROLL_SPEED: 3,
  /** The largest step in px. */
  MAX_SCROLL_SPEED: 10,
  /** ms between two steps. */
  SCROLL_INTERVAL: 30,
} as const

/** Scrolls an area while something is dragged near its upper or lower edge. */
export function useDragScroll({ scrollContainer }: { scrollContainer: Ref<HTMLElement | undefined> }) {
  const { SCROLL_THRESHOLD, SCROLL_SPEED, MAX_SCROLL_SPEED, SCROLL_INTERVAL } = DRAG_SCROLL_CONFIG
  let timer: number | undefined

  function handleDragOver({ clientY }: Pick<DragEvent, 'clientY'>): void {
    const area = scrollContainer.value
    if (!area) return
    const { top, bottom } = area.getBoundingClientRect()
    const below = clientY - (bottom - SCROLL_THRESHOLD)
    const above = top + SCROLL_THRESHOLD - clientY
    const depth = Math.max(below, above)
    if (depth <= 0) return clearDragScroll()
    if (timer !== undefined) return
    const step = Math.min(Math.max(1, (SCROLL_THRESHOLD - depth) / SCROLL_SPEED), MAX_SCROLL_SPEED)
    const move = below > 0 ? step : -step
    timer = window.setInterval(() => {
      const end = area.scrollHeight - area.clientHeight
      const next = Math.min(end, Math.max(0, area.scrollTop + move))
      if (next === area.scrollTop) clearDragScroll()
      else area.scrollTop = next
    }, SCROLL_INTERVAL)
  }

  function clearDragScroll(): void {
    window.clearInterval(timer)
    timer = undefined
  }

  // wherever the drag ends, the area stands still
  window.addEventListener('dragend', clearDragScroll, true)
  window.addEventListener('drop', clearDragScroll, true)
  onScopeDispose(() => {
    clearDragScroll()
    window.removeEventListener('dragend', clearDragScroll, true)
    window.removeEventListener('drop', clearDragScroll, true)
  })
  return { handleDragOver, clearDragScroll }
}
