import { onUnmounted, type Ref, ref, watch } from 'vue'

/** Rows beyond the edges, so that a quick turn of the wheel does not show a gap. */
const SPARE_ROWS = 8

export type RowWindow = ReturnType<typeof useRowWindow>

/** Which rows of a long list of equal ones lie in its scroll area. */
export function useRowWindow(
  area: Readonly<Ref<HTMLElement | null | undefined>>,
  count: Ref<number>,
  spareRows = SPARE_ROWS,
) {
  const first = ref(0)
  const last = ref(20)
  /** The first one that is seen whole, and the one behind the last of them. */
  const top = ref(0)
  const bottom = ref(20)
  /** As last measured. The browser itself scrolls a list that has got shorter than that. */
  let scrollTop = 0
  let height = 0

  function measure(): void {
    const view = area.value
    if (!view) return
    height = rowHeight()
    scrollTop = view.scrollTop
    top.value = Math.ceil(scrollTop / height)
    bottom.value = Math.floor((scrollTop + view.clientHeight) / height)
    first.value = Math.max(0, Math.floor(scrollTop / height) - spareRows)
    last.value = Math.ceil((scrollTop + view.clientHeight) / height) + spareRows
  }

  function scrollTo(index: number, where: 'center' | 'nearest'): void {
    const view = area.value
    if (!view) return
    const height = rowHeight()
    const top = index * height
    const room = view.clientHeight
    if (where === 'center') view.scrollTop = top - (room - height) / 2
    else if (top < view.scrollTop) view.scrollTop = top
    else if (top + height > view.scrollTop + room) view.scrollTop = top + height - room
    measure()
  }

  /**
   * The rows in sight stay in place when others come or go above them. The least move counts: a single row may have
   * gone elsewhere, to the top of the list for instance.
   */
  function keepInPlace(ids: () => readonly string[]): void {
    const follow = (now: readonly string[], before: readonly string[]) => {
      const view = area.value
      if (!view?.scrollTop || !scrollTop) return
      const inSight = before.slice(Math.floor(scrollTop / height), bottom.value).filter((id) => now.includes(id))
      const moves = inSight.map((id) => now.indexOf(id) - before.indexOf(id))
      const [move] = moves.sort((one, other) => Math.abs(one) - Math.abs(other))
      if (!move) return
      view.scrollTop = scrollTop + move * height
      measure()
    }
    watch(ids, follow, { flush: 'post' })
  }

  /** It follows the text size of the settings. */
  function rowHeight(): number {
    const box = area.value?.firstElementChild
    return (count.value && box && box.clientHeight / count.value) || 32
  }

  const observer = new ResizeObserver(measure)
  watch(
    area,
    (view) => {
      observer.disconnect()
      // the rows grow with the text size
      for (const box of [view, view?.firstElementChild]) if (box) observer.observe(box)
    },
    { flush: 'post' },
  )
  onUnmounted(() => observer.disconnect())
  return { first, last, top, bottom, measure, scrollTo, keepInPlace }
}
