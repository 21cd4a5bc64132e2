import { onUnmounted, type Ref, ref } from 'vue'

const waiting = new Set<Ref<boolean>>()
let frame = 0

/** Turns true when a card may draw its preview: one a frame, so that a new line of cards does not hold up scrolling. */
export function usePreviewTurn(): Readonly<Ref<boolean>> {
  const isDue = ref(false)
  waiting.add(isDue)
  frame ||= requestAnimationFrame(next)
  onUnmounted(() => waiting.delete(isDue))
  return isDue
}

function next(): void {
  const [first] = waiting
  if (first) {
    waiting.delete(first)
    first.value = true
  }
  frame = waiting.size ? requestAnimationFrame(next) : 0
}
