/*
 * Lays a veil with a draggable frame and two buttons over a picture, and resolves a promise with
 * the chosen area in percent of that picture. The handles rewrite one shared set of edges, from
 * which the frame is redrawn and the result is read at the end. Buttons, keys, scrolling, a press
 * in the text and new content all finish through the same function, which takes the veil away and
 * settles the promise.
 */
import type { ImageCrop } from '../../../base/core_routes.ts'
import type { NoteEditor } from '../types.ts'
import { onPage } from './places.ts'

/**
 * Smallest width and height of the frame, in percent of the picture, so opposite edges can't meet
 * or cross.
 */
const LEAST = 5

/** Lets the user draw the part of a picture that stays; nothing when the picture stays whole. */
export function cropOverlay(editor: NoteEditor, image: HTMLImageElement): Promise<ImageCrop | undefined> {
  // Scrolling has to come before measuring: the veil is placed once and doesn't follow the
  // picture.
  image.scrollIntoView({ block: 'nearest' })
  const place = image.getBoundingClientRect()
  const box = onPage(editor, place)
  const veil = document.createElement('div')
  veil.className = 'note-crop'
  const style = { left: `${box.x}px`, top: `${box.y}px`, width: `${box.width}px`, height: `${box.height}px` }
  Object.assign(veil.style, style)
  const frame = document.createElement('div')
  frame.className = 'note-crop__frame'
  veil.append(frame)
  const bar = document.createElement('div')
  bar.className = 'note-crop__bar'
  // A tall picture reaches below the window, its buttons must not.
  bar.style.top = `${Math.min(box.height + 12, window.innerHeight - box.y - 56)}px`
  veil.append(bar)

  /** Percent of the picture: left, top, right, bottom. */
  let edges = [0, 0, 100, 100] as [number, number, number, number]
  const draw = () => {
    const [left, top, right, bottom] = edges
    // Inset counts inward from each side, so right and bottom are turned round: edges 10, 20, 70,
    // 90 give 20% 30% 10% 10%.
    frame.style.inset = `${top}% ${100 - right}% ${100 - bottom}% ${left}%`
  }
  for (const corner of ['nw', 'ne', 'sw', 'se']) {
    const handle = document.createElement('i')
    handle.className = `is-${corner}`
    handle.addEventListener('pointerdown', (event) => {
      event.preventDefault()
      // Moves keep reaching the handle when the pointer runs ahead of it or leaves the picture.
      handle.setPointerCapture(event.pointerId)
    })
    handle.addEventListener('pointermove', ({ clientX, clientY, buttons }) => {
      if (!buttons) return
      const x = Math.min(100, Math.max(0, ((clientX - box.x) / box.width) * 100))
      const y = Math.min(100, Math.max(0, ((clientY - box.y) / box.height) * 100))
      // With right at 40, a west handle dragged to 50 stops at 35.
      const [left, top, right, bottom] = edges
      edges = [
        corner.endsWith('w') ? Math.min(x, right - LEAST) : left,
        corner.startsWith('n') ? Math.min(y, bottom - LEAST) : top,
        corner.endsWith('e') ? Math.max(x, left + LEAST) : right,
        corner.startsWith('s') ? Math.max(y, top + LEAST) : bottom,
      ]
      draw()
    })
    frame.append(handle)
  }
  draw()
  document.body.append(veil)

  return new Promise((done) => {
    const stop = new AbortController()
    const end = (isDone: boolean) => {
      // The signal doubles as the mark of being finished. The SetContent handler isn't bound to it
      // and may still call in later.
      if (stop.signal.aborted) return
      stop.abort()
      veil.remove()
      if (!editor.removed) editor.focus()
      const [left, top, right, bottom] = edges
      // A frame within half a percent of full size counts as no crop, so Ok then gives undefined
      // like Cancel.
      const isWhole = right - left > 99.5 && bottom - top > 99.5
      const area = { translateX: left, translateY: top, widthPercent: right - left, heightPercent: bottom - top }
      done(isDone && !isWhole ? area : undefined)
    }
    for (const [text, value] of [
      ['Cancel', false],
      ['Ok', true],
    ] as const) {
      const button = document.createElement('button')
      button.type = 'button'
      button.textContent = editor.translate(text)
      button.addEventListener('click', () => end(value))
      bar.append(button)
      // the picture is still selected in the text, where whatever is typed would replace it
      button.focus({ preventScroll: true })
    }
    const { signal } = stop
    // the scrolling that brought the picture into view is reported only now
    const hasMoved = () => Math.abs(image.getBoundingClientRect().top - place.top) > 1
    const onKey = (event: KeyboardEvent) => {
      const isOnButton = bar.contains(event.target as Node)
      // Tab may move between the buttons, and a focused button handles its own keys except Escape.
      // Other keys are stopped in the capture phase, before they reach the text.
      if (event.key === 'Tab' || (isOnButton && event.key !== 'Escape')) return
      event.preventDefault()
      event.stopImmediatePropagation()
      if (event.key === 'Enter' || event.key === 'Escape') end(event.key === 'Enter')
    }
    // Key and scroll events inside the editor's frame don't reach the outer document, so both are
    // listened to.
    for (const target of [document, editor.getDoc()]) {
      target.addEventListener('keydown', onKey, { signal, capture: true })
      target.addEventListener('scroll', () => hasMoved() && end(false), { signal, capture: true })
    }
    editor.getDoc().addEventListener('mousedown', () => end(false), { signal, capture: true })
    editor.once('SetContent', () => end(false))
  })
}
