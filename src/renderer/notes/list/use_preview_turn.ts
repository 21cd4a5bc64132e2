import { nextTick, onUnmounted, type Ref, ref } from 'vue'

/** What previews may take of a frame; the rest of it belongs to the scrolling. */
const SHARE_MS = 6
/** Cards that fly past need no preview. */
const SETTLE_FRAMES = 3

/** In the order in which they came, with the frame of their coming. */
const waiting = new Map<Ref<boolean>, { readonly since: number; isReady: boolean }>()
let frames = 0
let request = 0

/**
 * Turns true when a card may draw its preview, which has `come` by then: so many a frame that new lines of cards do not
 * hold up scrolling.
 */
export function usePreviewTurn(come: Promise<void>): Readonly<Ref<boolean>> {
  const isDue = ref(false)
  const turn = { since: frames, isReady: false }
  waiting.set(isDue, turn)
  void come.then(() => (turn.isReady = true))
  request ||= requestAnimationFrame(next)
  onUnmounted(() => waiting.delete(isDue))
  return isDue
}

const next = (): void => void draw()

async function draw(): Promise<void> {
  frames += 1
  const end = performance.now() + SHARE_MS
  for (const [isDue, { since, isReady }] of waiting) {
    if (frames - since < SETTLE_FRAMES || performance.now() > end) break
    if (!isReady) continue
    waiting.delete(isDue)
    isDue.value = true
    await nextTick()
  }
  request = waiting.size ? requestAnimationFrame(next) : 0
}
