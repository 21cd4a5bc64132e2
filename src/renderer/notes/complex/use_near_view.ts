import { onScopeDispose, shallowReactive, type Directive, type ShallowRef } from 'vue'

/**
 * Which items of a scrolled list are in view or within `margin` of it. Each takes `v-near="index"`. `onLeave` gets an
 * item's size while it still has its content.
 */
export function useNearView(
  list: Readonly<ShallowRef<HTMLElement | null>>,
  margin: string,
  onLeave: (index: number, size: DOMRectReadOnly) => void,
) {
  const near = shallowReactive(new Set<number>())
  const indexes = new WeakMap<Element, number>()
  let observer: IntersectionObserver | undefined

  function update(entries: IntersectionObserverEntry[]): void {
    for (const { target, isIntersecting, boundingClientRect } of entries) {
      const index = indexes.get(target) ?? 0
      if (isIntersecting && target.isConnected) near.add(index)
      else if (near.delete(index)) onLeave(index, boundingClientRect)
    }
  }

  const vNear: Directive<HTMLElement, number> = {
    mounted(item, { value }) {
      indexes.set(item, value)
      observer ??= new IntersectionObserver(update, { root: list.value, rootMargin: margin })
      observer.observe(item)
    },
    unmounted(item, { value }) {
      observer?.unobserve(item)
      near.delete(value)
    },
  }
  onScopeDispose(() => observer?.disconnect())
  return { near, vNear }
}
