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
}

/** A note whose editor does not come must not keep the keyboard. */
const LONGEST_WAIT_MS = 10_000

let current: FirstWords | undefined

export function keepFirstWords(): void {
  dropFirstWords()
  const field = document.createElement('textarea')
  const own: FirstWords = { field, noteId: '', isComposing: false }
  field.ariaLabel = '标题'
  Object.assign(field.style, {
    position: 'fixed',
    top: '160px',
    left: '50%',
    width: '1px',
    height: '1em',
    opacity: '0',
  })
  field.addEventListener('compositionstart', () => (own.isComposing = true))
  field.addEventListener('compositionend', () => (own.isComposing = false))
  // a menu that closes gives the keyboard back to its button
  field.addEventListener('blur', () =>
    setTimeout(() => document.activeElement?.matches('[aria-haspopup]') && field.focus({ preventScroll: true })),
  )
  document.body.append(field)
  field.focus({ preventScroll: true })
  current = own
  setTimeout(() => current === own && !own.isComposing && dropFirstWords(), LONGEST_WAIT_MS)
}

/** The note has been made. */
export function keepFirstWordsFor(noteId: string): void {
  if (current) current.noteId = noteId
}

export function dropFirstWords(): void {
  const own = current
  current = undefined
  own?.field.remove()
}

/** For the new note's page, when it can be written in. A word that is still being composed is waited for. */
export async function takeFirstWords(noteId: string): Promise<string> {
  const own = current
  if (!own || !isSameNoteIdentity(own.noteId, noteId)) return ''
  if (own.isComposing) await new Promise((done) => own.field.addEventListener('compositionend', done, { once: true }))
  if (own !== current || !isSameNoteIdentity(noteId, noteListState.noteId)) return ''
  dropFirstWords()
  return own.field.value
}
