import { focusedElement } from './focus_after_word.ts'
import { TypeAhead } from './type_ahead.ts'
import { runAfterNextFrame } from './utils/time-utils.ts'

/** What the kit's dialogs tell themselves before they take the focus. */
const DIALOG_OPENED = 'focus-trap.focus-after-trapped'
const FIRST_FIELD = 'input[autofocus], [autofocus] input'
/** The class of a button that has the focus when its dialog opens. */
export const FIRST_BUTTON = 'has-first-focus'
/** When no field wants them within this time, the letters are dropped. */
const LONGEST_WAIT_MS = 10_000
/** When nothing is typed within this time, the field gets the focus. */
const FIRST_KEY_MS = 100

let ahead: TypeAhead | undefined
/** Gets the letters as soon as a pause allows it. */
let next: HTMLInputElement | undefined

/**
 * Opens something with a text field, which may take a busy page a while. What is typed meanwhile stands in the field
 * that `focusField` is called for, or that is the first one of a dialog.
 */
export function openForTyping(open: () => void): void {
  ahead?.remove()
  const own = (ahead = new TypeAhead(''))
  setTimeout(() => {
    if (ahead !== own) return
    ahead = undefined
    own.remove()
  }, LONGEST_WAIT_MS)
  // the input method hears of its new place with the next frame, and the work would delay that
  runAfterNextFrame(open)
}

/** Gives the field the focus, with what was typed for it already; that takes the place of what is marked in it. */
export async function focusField(field: HTMLInputElement): Promise<void> {
  const own = ahead
  if (next === field) return
  if (!own) return field.focus()
  ahead = undefined
  next = field
  const { value, selectionStart, selectionEnd } = field
  const [from, to] = [selectionStart ?? value.length, selectionEnd ?? value.length]
  const typed = () => own.field.value.replace(/[\n\t]/g, '')
  const show = () => (field.value = value.slice(0, from) + typed() + value.slice(to))
  own.field.addEventListener('input', show)
  /** Enter and Escape are for the field, after the words; Tab then leads on from it by itself. */
  let last: KeyboardEvent | undefined
  own.isTabKept = false
  own.field.addEventListener('keydown', (event) => {
    if (!/^(?:Enter|Escape|Tab)$/.test(event.key) || event.isComposing) return
    if (event.key !== 'Tab') last = event
    // the dialog would close before it has the words
    if (event.key === 'Escape') event.stopPropagation()
    own.gap.end()
  })
  own.showOver(field)
  own.field.style.opacity = '0'
  show()
  await own.nextGap(() => !field.isConnected, FIRST_KEY_MS, true)
  next = undefined
  field.value = value
  field.setSelectionRange(from, to)
  if (own.hasKeyboard) field.focus()
  writeIntoField(field, typed())
  if (last) field.dispatchEvent(new KeyboardEvent('keydown', last))
  // only now: an input method loses a letter when its place vanishes
  setTimeout(() => own.remove())
}

/** The user writes in a field of the page, which keeps the keyboard. */
export const isFieldInUse = (): boolean => !!document.activeElement?.matches('input, textarea, [contenteditable]')

/** In the place of what is marked in the field. Undo takes it back if the field has the focus. */
export function writeIntoField(field: HTMLInputElement | HTMLTextAreaElement, words: string): void {
  if (!words) return
  if (focusedElement() === field) return void field.ownerDocument.execCommand('insertText', false, words)
  field.setRangeText(words)
  field.dispatchEvent(new InputEvent('input', { bubbles: true }))
}

/**
 * A dialog gives the focus to what is marked with `autofocus` as soon as it is drawn, or to the first field in it. The kit
 * would take it for the dialog itself, and what is typed until the dialog has stopped moving would be lost.
 */
export function focusFieldsOfNewDialogs(): void {
  const focus = (event: Event) => {
    if (!(event.target instanceof Element)) return
    const field = event.target.querySelector<HTMLInputElement>(FIRST_FIELD)
    const button = event.target.querySelector<HTMLElement>(`.${FIRST_BUTTON}`)
    if (!field && !button) return
    event.preventDefault()
    if (field) void focusField(field)
    else button?.focus()
  }
  document.addEventListener(DIALOG_OPENED, focus, { capture: true })
}
