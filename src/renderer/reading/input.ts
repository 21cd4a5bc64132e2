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
  const { container, root, options, isScroll } = renderer
  const scroller = options.scroll_container ?? root

  if (!isScroll) document.addEventListener('keydown', (event) => turnByKey(renderer, event), { signal })
  document.addEventListener(
    'mouseup',
    (event) => {
      const trees = event.composedPath().filter((node) => node instanceof ShadowRoot)
      // a click takes the selection away only after this event
      setTimeout(() => offerCopy(renderer, event, selectedText(trees)))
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

/** The page's own selection does not show what lies in a chapter's tree. */
function selectedText(trees: readonly SelectableTree[]): string {
  const selections = [getSelection(), ...trees.map((tree) => tree.getSelection?.())]
  return selections.map((one) => one?.toString() ?? '').find(Boolean) ?? ''
}

type SelectableTree = ShadowRoot & { getSelection?: () => Selection | null }
