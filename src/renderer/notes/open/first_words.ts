import { delay } from '../../../base/async.ts'
import { isForText } from '../../editor/model/note_title.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { copyClipboard } from '../../shared/copy_clipboard.ts'
import { isCollecting, ownValue } from '../../shared/focus_after_word.ts'
import { PAUSE_MS, TypingGap } from '../../shared/typing_gap.ts'
import { encodelg } from '../../shared/utils/common.ts'
import { noteListState } from '../state/list_values.ts'
import { isSameNoteIdentity, resolveNoteIdAlias } from '../state/note_ids.ts'
import { keepForgottenWords } from './forgotten_words.ts'
import './first_words.css'

/**
 * Buffers what the user types after Ctrl+N, until the new note's editor accepts input up to half a second later.
 * Without it these letters would be lost, or go into the note that is still open.
 */
interface FirstWords {
  /** Has the focus meanwhile. It is a real text field, so that input methods work. */
  readonly field: HTMLTextAreaElement
  noteId: string
  readonly gap: TypingGap
  /** It is visible, in the place and look of the title or node that the text is for. */
  isShown: boolean
  /** The note's own field has them. */
  isTaken: boolean
  /** How long to wait for a first key before the editor gets the focus. */
  firstKeyMs: number
  /** Pasted content that belongs into the text: a picture, or more than a title holds. */
  pasted?: DataTransfer
}

interface TakenWords {
  readonly words: string
  /** Pasted content, as the event to dispatch on the note's own field. */
  readonly paste?: ClipboardEvent
}

/** When the editor does not appear within this time, the buffer is dropped and the focus released. */
const LONGEST_WAIT_MS = 10_000
/** When nothing is typed within this time, the editor gets the focus. */
const FIRST_KEY_MS = 2_000
/** The same for a mind map. It can be long, because the map gets clicks and its own keys meanwhile. */
const FIRST_MAP_KEY_MS = 60_000

/** Keys that act on the map's node while the field is empty. */
const NODE_KEY = /^(?: |Tab|Enter|Insert|Delete|Backspace|Arrow\w+|F2)$/

/** The event before a closing menu returns the focus to its button. */
const MENU_CLOSED = 'focus-trap.focus-after-released'

let current: FirstWords | undefined

/** Begins with the `words` that were typed before. */
export function keepFirstWords(words = ''): void {
  if (current && !current.noteId) {
    current.field.value += words
    return // called at the click, and again when the note is made
  }
  dropFirstWords()
  const field = document.createElement('textarea')
  const own: FirstWords = {
    field,
    noteId: '',
    gap: new TypingGap(),
    isShown: false,
    isTaken: false,
    firstKeyMs: PAUSE_MS,
  }
  field.className = 'first-words'
  field.ariaLabel = '标题'
  field.value = words
  for (const type of ['keydown', 'keyup', 'compositionstart', 'compositionend'])
    field.addEventListener(type, (event) => own.gap.follow(event))
  field.addEventListener('keydown', (event) => {
    // a shortcut is for the editor, which must have the focus before its second key
    if (/^(?:Control|Meta)$/.test(event.key)) endWait()
    if (event.key === 'Tab') event.preventDefault() // it would take the keyboard away
  })
  field.addEventListener('paste', (event) => {
    if (!isForText(event.clipboardData)) return
    event.preventDefault()
    own.pasted = copyClipboard(event.clipboardData)
    endWait()
  })
  keepForgottenWords(field)
  document.addEventListener(MENU_CLOSED, keepKeyboard, true)
  document.addEventListener('pointerdown', endWait, true)
  document.body.append(field)
  field.focus({ preventScroll: true })
  current = own
  setTimeout(() => current === own && !own.isShown && !own.gap.isComposing && dropFirstWords(), LONGEST_WAIT_MS)
}

const keepKeyboard = (event: Event): void => event.preventDefault()

/** After a click or a paste no further keys are waited for. */
function endWait(): void {
  current?.gap.end()
}

/** The note has been made, under this id. */
export function keepFirstWordsFor(noteId: string): void {
  if (current) current.noteId = noteId
}

/** Shows the field over `place`, an element in the new note's frame; the user can type on in it until a pause. */
export function showFirstWords(noteId: string, place: HTMLElement): void {
  const frame = place.ownerDocument.defaultView?.frameElement
  if (!frame || !current || !isSameNoteIdentity(current.noteId, noteId)) return
  const { left, top } = frame.getBoundingClientRect()
  layOver(current.field, place, left, top)
  current.field.style.background = getComputedStyle(place.ownerDocument.documentElement).backgroundColor
  current.field.placeholder = place.getAttribute('placeholder') ?? ''
  waitForFirstKey(current, FIRST_KEY_MS)
}

/**
 * The same for the node of a mind map: `draw` writes the text into the node and gives the box of its text. The field
 * lies over that box and shows only its caret; clicks and the node's own keys go to the map.
 */
export function drawFirstWords(noteId: string, draw: (words: string) => HTMLElement | undefined): void {
  const own = current
  if (!own || !isSameNoteIdentity(own.noteId, noteId)) return
  const { field } = own
  const update = () => {
    const box = draw(field.value)
    if (!box) return
    layOver(field, box)
    Object.assign(field.style, { color: 'transparent', opacity: field.value ? '1' : '0' })
  }
  Object.assign(field.style, { background: 'none', pointerEvents: 'none', whiteSpace: 'pre' })
  // the note may be opened twice; the latest map replaces the listeners
  field.oninput = update
  field.onkeydown = (event) => {
    if (field.value || !NODE_KEY.test(event.key)) return
    event.preventDefault()
    endWait()
    // sent again once the map has the focus
    setTimeout(() => document.activeElement?.dispatchEvent(new KeyboardEvent('keydown', event)))
  }
  update()
  waitForFirstKey(own, FIRST_MAP_KEY_MS)
}

function layOver(field: HTMLElement, place: HTMLElement, left = 0, top = 0): void {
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

function waitForFirstKey(own: FirstWords, firstKeyMs: number): void {
  if (!hasLeft(own)) own.field.focus({ preventScroll: true })
  if (!own.field.value && !own.pasted) own.gap.restart()
  Object.assign(own, { isShown: true, firstKeyMs })
}

/** Before the window closes: completes an unfinished word, so that the note gets all that was typed. */
export async function endFirstWords(): Promise<void> {
  if (!current) return
  current.field.blur()
  await delay(0)
}

/** Ends the wait. Words that the note has not taken become its title, also one that an input method still composes. */
export function dropFirstWords(): void {
  const own = current
  current = undefined
  document.removeEventListener(MENU_CLOSED, keepKeyboard, true)
  document.removeEventListener('pointerdown', endWait, true)
  if (!own) return
  const { field, noteId, isTaken } = own
  const title = ownValue(field).replace(/\s+/g, ' ').trim()
  field.remove()
  if (!title || !noteId || isTaken) return
  coreApi
    .renameNote(resolveNoteIdAlias(noteId), encodelg(title))
    .catch((error: unknown) => shell.logger.error('[first_words] a title was not stored', noteId, error))
}

/**
 * Gives the editor of the new note the buffered text, after the word that is being typed. Undefined when the user has
 * moved the focus elsewhere or makes the next note, or when the editor no longer accepts input by then.
 */
export async function takeFirstWords(noteId: string, isWritable = () => true): Promise<TakenWords | undefined> {
  const own = current
  if (!own) return { words: '' }
  // somebody types for a newer note already
  if (!isSameNoteIdentity(own.noteId, noteId)) return undefined
  await nextGap(own)
  if (own !== current || !isWritable()) return undefined
  const words = own.field.value
  const { pasted: clipboardData } = own
  const isLeft = hasLeft(own)
  own.isTaken = !isLeft
  if (!words || isLeft) dropFirstWords()
  // only after the note has taken the focus: an input method loses a letter when its field vanishes
  else setTimeout(() => own === current && dropFirstWords())
  if (isLeft) return undefined
  return {
    words,
    ...(clipboardData && { paste: new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }) }),
  }
}

const hasKeyboard = ({ field }: FirstWords): boolean => document.activeElement === field

/** The user has clicked elsewhere, and the focus must stay there. */
export const isFirstWordLeft = (): boolean => !!current && !hasKeyboard(current)

/** The user has opened another note or moved the focus; before the field is visible, only to another text field. */
function hasLeft(own: FirstWords): boolean {
  if (!isSameNoteIdentity(own.noteId, noteListState.noteId)) return true
  if (own.field.value || hasKeyboard(own)) return false
  return own.isShown || !!document.activeElement?.matches('input, textarea, iframe')
}

/** Waits for a moment when the focus can move, or is in no danger any more. */
function nextGap(own: FirstWords): Promise<void> {
  const { promise, resolve } = Promise.withResolvers<void>()
  const pauseMs = () => (own.field.value ? PAUSE_MS : own.firstKeyMs)
  const hasPaused = () => own.gap.hasPaused(pauseMs())
  const isOver = () => own !== current || hasLeft(own)
  const check = () => {
    // the next note's words are typed in it already
    if (isCollecting(own.field)) return
    const isGap = own.gap.isOpen(pauseMs()) || (!own.gap.isComposing && !hasKeyboard(own))
    if (!isGap && !isOver()) return
    clearInterval(timer)
    resolve()
  }
  for (const type of ['input', 'compositionend', 'blur']) own.field.addEventListener(type, check)
  own.field.addEventListener('keydown', () => hasPaused() && check())
  // never at once: key events may be queued from the time when the page was busy opening the note
  const timer = setInterval(() => (hasPaused() || isOver()) && check(), PAUSE_MS / 10)
  return promise
}
