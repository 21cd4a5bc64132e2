import { onMounted, onScopeDispose, ref, type ShallowRef } from 'vue'

/**
 * The current page of a list whose only child holds the pages. Pages get their real height only when they are near;
 * what the reader looks at keeps its place meanwhile.
 */
export function usePagePosition(list: Readonly<ShallowRef<HTMLElement | null>>, first: number) {
  const pageIndex = ref(first)
  /** `offset`: how far the list's top edge lies below the element's, as a share of the page width. */
  let anchor: { element: Element; offset: number } | undefined
  /** Where this module has put the list; a scroll event with another place is the reader's. */
  let ownTop = 0

  const pages = () => [...(list.value?.firstElementChild?.children ?? [])]
  const pageWidth = () => list.value?.firstElementChild?.clientWidth || 1
  const topOf = (element: Element) =>
    element.getBoundingClientRect().top - (list.value?.getBoundingClientRect().top ?? 0)

  function holdAnchor(): void {
    if (!list.value || !anchor?.element.isConnected) return
    const shift = topOf(anchor.element) + anchor.offset * pageWidth()
    if (Math.abs(shift) >= 1) list.value.scrollTop += shift
    ownTop = list.value.scrollTop
  }

  /** `index` is clamped. */
  function goToPage(index: number): void {
    const all = pages()
    pageIndex.value = Math.max(0, Math.min(index, all.length - 1))
    const element = all[pageIndex.value]
    anchor = element && { element, offset: 0 }
    holdAnchor()
  }

  /** Brings a part of the current page to the upper third, or to `top` in the window. */
  function reveal(element: Element, top?: number): void {
    const { y = 0, height = 0 } = list.value?.getBoundingClientRect() ?? {}
    anchor = { element, offset: -(top === undefined ? height / 3 : top - y) / pageWidth() }
    holdAnchor()
  }

  function onScroll(): void {
    if (!list.value || list.value.scrollTop === ownTop) return
    const { scrollTop, scrollHeight, clientHeight } = list.value
    ownTop = scrollTop
    const all = pages()
    const index = lastIndexWhere(all, (page) => topOf(page) <= 1)
    const element = all[index]
    anchor = element && { element, offset: -topOf(element) / pageWidth() }
    pageIndex.value = scrollTop > 0 && scrollHeight - clientHeight - scrollTop <= 2 ? all.length - 1 : index
  }

  const sizes = new ResizeObserver(holdAnchor)
  onMounted(() => {
    if (list.value?.firstElementChild) sizes.observe(list.value.firstElementChild)
    if (first) goToPage(first)
  })
  onScopeDispose(() => sizes.disconnect())
  return { pageIndex, goToPage, reveal, onScroll }
}

/** Binary search: `holds` is true up to some item and false after it. 0 when it holds for none. */
function lastIndexWhere<T>(items: readonly T[], holds: (item: T) => boolean): number {
  let [low, high] = [0, items.length - 1]
  while (low < high) {
    const middle = Math.ceil((low + high) / 2)
    if (holds(items[middle] as T)) low = middle
    else high = middle - 1
  }
  return low
}
