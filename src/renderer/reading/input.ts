/** Keys, pointer and window, as far as they concern the book. */
import type { ChapterRenderer } from './chapter_renderer.ts'

export const RELAYED_EVENTS = [
  'paste',
  'click',
  'keydown',
  'keyup',
  'change',
  'input',
  'beforeinput',
  'focus',
  'focusin',
  'focusout',
  'blur',
  'mouseup',
] as const

/** A scroll that follows so closely is the reader's; others come from a new layout. */
const AFTER_INPUT_MS = 1000
const COPY_WIDTH_PX = 35
const COPY_GAP_PX = 5

let held: AbortController | undefined

/** There is one set of listeners for the page: a new renderer's takes the place of the last one's. */
export function holdInput(renderer: ChapterRenderer): () => void {
  held?.abort()
  const control = (held = new AbortController())
  const { signal } = control
  const { container, list, root, options, isScroll } = renderer
  const scroller = options.scroll_container ?? root

  if (!isScroll) document.addEventListener('keydown', (event) => turnByKey(renderer, event), { signal })
  // words can be marked beyond the text, but only from there on
  let isInText = false
  document.addEventListener(
    'mousedown',
    ({ target }) => (isInText = target === container || !!list?.contains(target as Node)),
    { signal },
  )
  document.addEventListener(
    'mouseup',
    (event) => {
      // a click takes the selection away only after this event
      setTimeout(() => {
        const text = getSelection()?.toString() ?? ''
        if (isInText || !text) offerCopy(renderer, event, text)
      })
    },
    { signal },
  )
  window.addEventListener('resize', (event) => renderer.emit('resize', event), { signal })
  container?.addEventListener('dragover', (event) => event.preventDefault(), { signal })
  container?.addEventListener('drop', (event) => event.preventDefault(), { signal })
  for (const name of RELAYED_EVENTS)
    container?.addEventListener(name, (event) => renderer.emit(name, event), { signal })

  let lastInput = -AFTER_INPUT_MS
  for (const name of ['wheel', 'keydown', 'pointerdown', 'touchmove'])
    scroller?.addEventListener(name, () => (lastInput = performance.now()), { signal, passive: true })
  scroller?.addEventListener(
    'scroll',
    (event) => {
      if (performance.now() - lastInput < AFTER_INPUT_MS) {
        renderer.hasMoved = true
        lastInput = performance.now()
      }
      renderer.emit('scroll', event)
    },
    { signal },
  )
  return () => control.abort()
}

function turnByKey(renderer: ChapterRenderer, { key, target }: KeyboardEvent): void {
  if (target instanceof Element && target.closest('select, input')) return
  if (key === 'ArrowLeft') void renderer.prev()
  if (key === 'ArrowRight') void renderer.next()
}

/** Another place or another layout is shown: what was selected is not where it was. */
export function endSelection(): void {
  for (const button of document.querySelectorAll('.g-copy')) button.remove()
  getSelection()?.removeAllRanges()
}

/** A small button below the pointer, while text of the book is selected. */
function offerCopy({ root, options }: ChapterRenderer, event: MouseEvent, text: string): void {
  if (event.target instanceof Element && event.target.closest('.g-copy')) return
  for (const old of document.querySelectorAll('.g-copy')) old.remove()
  if (!text || !root) return
  const { left, top, width } = (options.scroll_container ?? root).getBoundingClientRect()
  const button = document.createElement('div')
  button.className = 'g-copy'
  button.textContent = '复制'
  button.style.top = `${event.clientY - top + root.scrollTop + COPY_GAP_PX}px`
  button.style.left = `${Math.min(event.clientX - left, width - COPY_WIDTH_PX)}px`
  button.addEventListener('click', () => {
    navigator.clipboard.writeText(text).then(
      () => console.log('复制成功'),
      (error: unknown) => console.error('复制失败', error),
    )
    button.remove()
  })
  root.append(button)
}
