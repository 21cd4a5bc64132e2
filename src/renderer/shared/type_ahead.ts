import { isCollecting } from './focus_after_word.ts'
import { keepForgottenWords } from './forgotten_words.ts'
import { PAUSE_MS, TypingGap } from './typing_gap.ts'
import './type_ahead.css'

/** The event before a closing menu returns the focus to its button. */
const MENU_CLOSED = 'focus-trap.focus-after-released'

/** Takes what is typed until the place that it is for accepts input. Otherwise it would be lost, or go elsewhere. */
export class TypeAhead {
  /** Has the focus meanwhile. It is a real text field, so that input methods work. */
  readonly field = document.createElement('textarea')
  readonly gap = new TypingGap()
  /** Tab would take the keyboard away before the place is there. */
  isTabKept = true
  private readonly listening = new AbortController()

  /** Begins with the `words` that were typed before. */
  constructor(label: string, words = '') {
    const { field, gap } = this
    const { signal } = this.listening
    field.className = 'type-ahead'
    field.ariaLabel = label
    field.value = words
    for (const type of ['keydown', 'keyup', 'compositionstart', 'compositionend'])
      field.addEventListener(type, (event) => gap.follow(event))
    field.addEventListener('keydown', (event) => {
      // a shortcut is for the place itself, which must have the focus before its second key
      if (/^(?:Control|Meta|Arrow\w+)$/.test(event.key)) gap.end()
      if (event.key !== 'Tab' || !this.isTabKept) return
      event.preventDefault()
      if (!field.value || event.isComposing) return
      // a map's next words are for a child
      field.setRangeText('\t', field.selectionStart, field.selectionEnd, 'end')
      field.dispatchEvent(new InputEvent('input'))
    })
    keepForgottenWords(field)
    document.addEventListener(MENU_CLOSED, (event) => event.preventDefault(), { capture: true, signal })
    // no further keys are waited for; in a window of another size the field would stand beside its place
    for (const type of ['pointerdown', 'resize'])
      window.addEventListener(type, () => gap.end(), { capture: true, signal })
    document.body.append(field)
    // a menu that is still open takes the focus back from whatever it goes to
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
    field.focus({ preventScroll: true })
  }

  get hasKeyboard(): boolean {
    return document.activeElement === this.field
  }

  /** Completes a word that is being composed, and waits for no further one. The keyboard stays. */
  endWord(): void {
    const { field, gap, hasKeyboard } = this
    field.blur()
    if (hasKeyboard) field.focus({ preventScroll: true })
    gap.end()
  }

  /** Lies over `place`, which stands in a frame at `left` and `top`, and looks like it. */
  showOver(place: HTMLElement, left = 0, top = 0): void {
    const { field } = this
    const { x, y, width } = place.getBoundingClientRect()
    const { font, color, caretColor, letterSpacing, padding } = getComputedStyle(place)
    Object.assign(field.style, {
      font,
      color,
      caretColor,
      letterSpacing,
      padding,
      left: `${left + x}px`,
      top: `${top + y}px`,
      width: `${place.offsetWidth}px`,
      minHeight: `${place.offsetHeight}px`,
      transform: `scale(${width / place.offsetWidth})`, // pages are drawn smaller
    })
    field.classList.add('is-shown')
  }

  /**
   * Waits for a moment when the focus can move, or is in no danger any more. Without a first key that is after
   * `firstKeyMs`; later it is the end of a word, or with `isPause` only a pause, which is safer.
   */
  nextGap(isOver: () => boolean, firstKeyMs: number, isPause = false): Promise<void> {
    const { field, gap } = this
    const { promise, resolve } = Promise.withResolvers<void>()
    const pauseMs = () => (field.value ? PAUSE_MS : firstKeyMs)
    const hasPaused = () => gap.hasPaused(pauseMs())
    const check = () => {
      // what is typed in it now is for the next one already
      if (isCollecting(field)) return
      const isOpen = isPause ? !gap.isComposing && hasPaused() : gap.isOpen(pauseMs())
      const isGap = isOpen || (!gap.isComposing && !this.hasKeyboard)
      if (!isGap && !isOver()) return
      clearInterval(timer)
      resolve()
    }
    for (const type of ['input', 'compositionend', 'blur']) field.addEventListener(type, check)
    field.addEventListener('keydown', () => hasPaused() && check())
    // never at once: key events may be queued from the time when the page was busy
    const timer = setInterval(() => (hasPaused() || isOver()) && check(), PAUSE_MS / 10)
    return promise
  }

  remove(): void {
    this.listening.abort()
    this.field.remove()
  }
}
