import { nextTick, onUnmounted, type Ref, ref } from 'vue'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { fetchPreviews } from './preview_html.ts'

/** What previews may take of a frame; the rest of it belongs to the scrolling. */
const SHARE_MS = 6
/** Cards that fly past need no preview. */
const SETTLE_FRAMES = 3

/** In the order in which they came, with the frame of their coming. */
const waiting = new Map<Ref<boolean>, { readonly since: number; readonly note: () => StoredNote }>()
let frames = 0
let request = 0

/** Turns true when a card may draw its preview: so many a frame that new lines of cards do not hold up scrolling. */
export function usePreviewTurn(note: () => StoredNote): Readonly<Ref<boolean>> {
  const isDue = ref(false)
  waiting.set(isDue, { since: frames, note })
  request ||= requestAnimationFrame(next)
  onUnmounted(() => waiting.delete(isDue))
  return isDue
}

const next = (): void => void draw()

async function draw(): Promise<void> {
  frames += 1
  const settled = [...waiting].filter(([, { since }]) => frames - since >= SETTLE_FRAMES)
  await fetchPreviews(settled.map(([, { note }]) => note()))
  const end = performance.now() + SHARE_MS
  for (const [isDue] of settled) {
    if (performance.now() > end) break
    if (!waiting.delete(isDue)) continue // it has gone meanwhile
    isDue.value = true
    await nextTick()
  }
  request = waiting.size ? requestAnimationFrame(next) : 0
}
