import { noteListState } from '../state/list_values.ts'
import { isSameNoteIdentity } from '../state/note_ids.ts'

/**
 * What is typed between the wish for a new note and the moment when its editor can take it, up to half a second later.
 * Those letters would be lost, or land in the note that is still open.
 */
interface FirstWords {
  /** Has the keyboard meanwhile. A field of the page, so that input methods work in it too. */
  readonly field: HTMLTextAreaElement
  noteId: string
  isComposing: boolean
  lastKeyTime: number
}

/** A note whose editor does not come must not keep the keyboard. */
const LONGEST_WAIT_MS = 10_000
/** Whoever has pressed no key for so long has paused. */
const PAUSE_MS = 300

/** Menus are about to give the keyboard back to their button then. */
const MENU_CLOSED = 'focus-trap.focus-after-released'

let current: FirstWords | undefined

export function keepFirstWords(): void {
  if (current && !current.noteId) return // the click began, and now the note is made
  dropFirstWords()
  const field = document.createElement('textarea')
  const own: FirstWords = { field, noteId: '', isComposing: false, lastKeyTime: 0 }
  field.ariaLabel = '标题'
  Object.assign(field.style, {
    position: 'fixed',
    top: '160px',
    left: '50%',
    width: '1px',
    height: '1em',
    opacity: '0',
  })
  field.addEventListener('keydown', () => (own.lastKeyTime = Date.now()))
  field.addEventListener('compositionstart', () => (own.isComposing = true))
  field.addEventListener('compositionend', () => (own.isComposing = false))
  document.addEventListener(MENU_CLOSED, keepKeyboard, true)
  document.body.append(field)
  field.focus({ preventScroll: true })
  current = own
  setTimeout(() => current === own && !own.isComposing && dropFirstWords(), LONGEST_WAIT_MS)
}

const keepKeyboard = (event: Event): void => event.preventDefault()

/** The note has been made. */
export function keepFirstWordsFor(noteId: string): void {
  if (current) current.noteId = noteId
}

export function dropFirstWords(): void {
  const own = current
  current = undefined
  document.removeEventListener(MENU_CLOSED, keepKeyboard, true)
  own?.field.remove()
}

/** For the new note's page, when it can be written in. */
export async function takeFirstWords(noteId: string): Promise<string> {
  const own = current
  if (!own || !isSameNoteIdentity(own.noteId, noteId)) return ''
  await nextGap(own)
  if (own !== current || !isSameNoteIdentity(noteId, noteListState.noteId)) return ''
  const words = own.field.value
  if (!words) dropFirstWords()
  // the keyboard has gone on to the note by then; without a field between, an input method would drop a letter
  else setTimeout(() => own === current && dropFirstWords())
  return words
}

/** A key that is on its way when the keyboard moves on is lost. The next one is furthest off right after a letter or word. */
async function nextGap(own: FirstWords): Promise<void> {
  if (!own.isComposing && Date.now() - own.lastKeyTime > PAUSE_MS) return
  await new Promise<void>((done) => {
    own.field.addEventListener('compositionend', () => done())
    own.field.addEventListener('input', () => own.isComposing || done())
    setTimeout(() => own.isComposing || done(), PAUSE_MS)
  })
}
