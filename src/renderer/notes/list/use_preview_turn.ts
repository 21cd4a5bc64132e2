import { nextTick, onUnmounted, type Ref, ref } from 'vue'

/** What previews may take of a frame; the rest of it belongs to the scrolling. */
const SHARE_MS = 6

const waiting = new Set<Ref<boolean>>()
let frame = 0

/** Turns true when a card may draw its preview: so many a frame that new lines of cards do not hold up scrolling. */
export function usePreviewTurn(): Readonly<Ref<boolean>> {
  const isDue = ref(false)
  waiting.add(isDue)
  frame ||= requestAnimationFrame(next)
  onUnmounted(() => waiting.delete(isDue))
  return isDue
}

async function draw(): Promise<void> {
  const end = performance.now() + SHARE_MS
  for (const isDue of waiting) {
    waiting.delete(isDue)
    isDue.value = true
    // oxlint-disable-next-line no-await-in-loop -- drawn at once, still in this frame
    await nextTick()
    if (performance.now() > end) break
  }
  frame = waiting.size ? requestAnimationFrame(next) : 0
}

const next = (): void => void draw()
