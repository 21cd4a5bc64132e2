import { delay } from '../../../base/async.ts'
import { isForText } from '../../editor/model/note_title.ts'
import { noteListState } from '../state/list_values.ts'
import { isSameNoteIdentity } from '../state/note_ids.ts'
import './first_words.css'

/**
 * What is typed between the wish for a new note and the moment when its editor can take it, up to half a second later.
 * Those letters would be lost, or land in the note that is still open.
 */
interface FirstWords {
  /** Has the keyboard meanwhile. A field of the page, so that input methods work in it too. */
  readonly field: HTMLTextAreaElement
  noteId: string
  isComposing: boolean
  /** When the last key was pressed, not when the page heard of it; before, since when somebody could have typed. */
  lastKeyTime: number
  /** It looks like the field that it stands for. */
  isShown: boolean
  /** For so long it waits for the first key. */
  firstKeyMs: number
  /** A picture, or more than fits into a title. */
  pasted?: DataTransfer
}

interface TakenWords {
  readonly words: string
  /** What the note's own field is to get as if it were pasted there. */
  readonly paste?: ClipboardEvent
}

/** A note whose editor does not come must not keep the keyboard. */
const LONGEST_WAIT_MS = 10_000
/** Whoever has pressed no key for so long has paused. */
const PAUSE_MS = 300
/** Whoever has typed nothing for so long is not about to. */
const FIRST_KEY_MS = 2_000
/** A map misses nothing while it waits: it gets the clicks and its own keys. */
const FIRST_MAP_KEY_MS = 60_000
/** A key that is heard of later than this has perhaps been followed by another. */
const PROMPT_MS = 30

/** An empty field has no use for them; a map's node has. */
const NODE_KEY = /^(?: |Tab|Enter|Insert|Delete|Backspace|Arrow\w+|F2)$/

/** Menus are about to give the keyboard back to their button then. */
const MENU_CLOSED = 'focus-trap.focus-after-released'

let current: FirstWords | undefined

export function keepFirstWords(): void {
  if (current && !current.noteId) return // the click began, and now the note is made
  dropFirstWords()
  const field = document.createElement('textarea')
  const own: FirstWords = {
    field,
    noteId: '',
    isComposing: false,
    lastKeyTime: performance.now(),
    isShown: false,
    firstKeyMs: PAUSE_MS,
  }
  field.className = 'first-words'
  field.ariaLabel = '标题'
  field.addEventListener('keydown', (event) => {
    // a shortcut is meant for the note, so the keyboard moves before its second key
    own.lastKeyTime = /^(?:Control|Meta)$/.test(event.key) ? -Infinity : event.timeStamp
    if (event.key === 'Tab') event.preventDefault() // it would take the keyboard away
  })
  field.addEventListener('paste', (event) => {
    if (!isForText(event.clipboardData)) return
    event.preventDefault()
    own.pasted = copyOf(event.clipboardData)
    endWait()
  })
  field.addEventListener('compositionstart', () => (own.isComposing = true))
  field.addEventListener('compositionend', () => (own.isComposing = false))
  document.addEventListener(MENU_CLOSED, keepKeyboard, true)
  document.addEventListener('pointerdown', endWait, true)
  document.body.append(field)
  field.focus({ preventScroll: true })
  current = own
  setTimeout(() => current === own && !own.isShown && !own.isComposing && dropFirstWords(), LONGEST_WAIT_MS)
}

/** The browser empties its own after the event. */
function copyOf(clipboard: DataTransfer): DataTransfer {
  const copy = new DataTransfer()
  for (const type of clipboard.types)
    if (type === 'Files') for (const file of clipboard.files) copy.items.add(file)
    else copy.setData(type, clipboard.getData(type))
  return copy
}

const keepKeyboard = (event: Event): void => event.preventDefault()

/** Whoever clicks has not begun to type. */
function endWait(): void {
  if (current) current.lastKeyTime = -Infinity
}

/** The note has been made. */
export function keepFirstWordsFor(noteId: string): void {
  if (current) current.noteId = noteId
}

/** Lets the words appear where they will stand, in an element of the new note's frame, so that the move can wait for them. */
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
 * The same for the text of a map's node: `draw` lets the node show the words and gives the box in which they stand. The
 * field lies over it with nothing but a caret, and leaves clicks and the node's own keys to the map.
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
  // a note may be opened twice, and then the second map counts
  field.oninput = update
  field.onkeydown = (event) => {
    if (field.value || !NODE_KEY.test(event.key)) return
    event.preventDefault()
    endWait()
    // the keyboard has moved on by then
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
  if (!own.field.value && !own.pasted) own.lastKeyTime = performance.now()
  Object.assign(own, { isShown: true, firstKeyMs })
}

/** The window ends: the note takes what has been typed, an unfinished word too. */
export async function endFirstWords(): Promise<void> {
  if (!current) return
  current.field.blur()
  await delay(0)
}

export function dropFirstWords(): void {
  const own = current
  current = undefined
  document.removeEventListener(MENU_CLOSED, keepKeyboard, true)
  document.removeEventListener('pointerdown', endWait, true)
  own?.field.remove()
}

/**
 * For the new note's page, when it can be written in, if that is still so after the word that is being typed. Nothing at
 * all when the user has gone elsewhere meanwhile.
 */
export async function takeFirstWords(noteId: string, isWritable = () => true): Promise<TakenWords | undefined> {
  const own = current
  if (!own || !isSameNoteIdentity(own.noteId, noteId)) return { words: '' }
  await nextGap(own)
  if (own !== current || !isWritable()) return undefined
  const words = own.field.value
  const { pasted: clipboardData } = own
  const isLeft = hasLeft(own)
  if (!words || isLeft) dropFirstWords()
  // the keyboard has gone on to the note by then; without a field between, an input method would drop a letter
  else setTimeout(() => own === current && dropFirstWords())
  if (isLeft) return undefined
  return {
    words,
    ...(clipboardData && { paste: new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }) }),
  }
}

const hasKeyboard = ({ field }: FirstWords): boolean => document.activeElement === field

/** A click elsewhere has ended the word; the keyboard is to stay there. */
export const isFirstWordLeft = (): boolean => !!current && !hasKeyboard(current)

/** The user has opened another note, or gone elsewhere: to write or, once the field is seen, to open a menu. */
function hasLeft(own: FirstWords): boolean {
  if (!isSameNoteIdentity(own.noteId, noteListState.noteId)) return true
  if (own.field.value || hasKeyboard(own)) return false
  return own.isShown || !!document.activeElement?.matches('input, textarea, iframe')
}

/**
 * A key that is on its way when the keyboard moves on is lost. The next one is furthest off right after a letter or a
 * word, unless the page is so busy that it hears of them late; then it waits for the next, or for a pause.
 */
function nextGap(own: FirstWords): Promise<void> {
  const { promise, resolve } = Promise.withResolvers<void>()
  const sinceKey = () => performance.now() - own.lastKeyTime
  const hasPaused = () => sinceKey() > (own.field.value ? PAUSE_MS : own.firstKeyMs)
  const isOver = () => own !== current || hasLeft(own)
  const check = () => {
    const isGap = !own.isComposing && (sinceKey() < PROMPT_MS || hasPaused() || !hasKeyboard(own))
    if (!isGap && !isOver()) return
    clearInterval(timer)
    resolve()
  }
  for (const type of ['input', 'compositionend', 'blur']) own.field.addEventListener(type, check)
  own.field.addEventListener('keydown', () => hasPaused() && check())
  // never at once: the page was busy with the new note, and keys may be waiting
  const timer = setInterval(() => (hasPaused() || isOver()) && check(), PAUSE_MS / 10)
  return promise
}
