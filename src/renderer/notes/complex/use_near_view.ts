import { onScopeDispose, shallowReactive, type Directive, type ShallowRef } from 'vue'

/**
 * Which items of a scrolled list are in view or within `margin` of it. Each takes `v-near="index"`. `onLeave` gets an
 * item's size while it still has its content.
 */
export function useNearView(
  list: Readonly<ShallowRef<HTMLElement | null>>,
  margin: string,
  onLeave?: (index: number, size: DOMRectReadOnly) => void,
) {
  const near = shallowReactive(new Set<number>())
  const indexes = new WeakMap<Element, number>()
  /** An index may stand twice in the list. */
  const nearItems = new Set<Element>()
  let observer: IntersectionObserver | undefined

  function update(entries: IntersectionObserverEntry[]): void {
    for (const { target, isIntersecting, boundingClientRect } of entries) {
      if (isIntersecting && target.isConnected) nearItems.add(target)
      else if (nearItems.delete(target)) onLeave?.(indexes.get(target) ?? 0, boundingClientRect)
    }
    const wanted = new Set([...nearItems].map((item) => indexes.get(item) ?? 0))
    for (const index of near) if (!wanted.has(index)) near.delete(index)
    for (const index of wanted) near.add(index)
  }

  const vNear: Directive<HTMLElement, number> = {
    mounted(item, { value }) {
      indexes.set(item, value)
      observer ??= new IntersectionObserver(update, { root: list.value, rootMargin: margin })
      observer.observe(item)
    },
    unmounted(item) {
      observer?.unobserve(item)
      nearItems.delete(item)
    },
  }
  onScopeDispose(() => observer?.disconnect())
  return { near, vNear }
}
