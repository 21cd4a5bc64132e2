import { watch } from 'vue'
import { NOTE_TYPE } from '../../../base/constants.ts'
import { caretRangeAt } from '../../editor/behaviour/drop.ts'
import { insertTypedLines } from '../../editor/behaviour/patterns.ts'
import { TITLE_ID } from '../../editor/model/note_title.ts'
import type { NoteEditor } from '../../editor/types.ts'
import { TypeAhead } from '../../shared/type_ahead.ts'
import { noteListState } from '../state/list_values.ts'
import { findNote, isSameNoteIdentity } from '../state/note_ids.ts'
import { writeFromTitle } from './title_words.ts'

/** A note's place is there sooner than its text. Whoever clicks there can type at once. */
interface EarlyClick {
  readonly noteId: string
  readonly stopWatching: () => void
  readonly ahead: TypeAhead
  readonly x: number
  readonly y: number
  /** The words go to the text's own cursor, which was at that place. */
  readonly isAtCursor: boolean
}

/** By then the text has been scrolled to where it was left. */
const FIRST_KEY_MS = 50

const WRITABLE: readonly unknown[] = [NOTE_TYPE.RICH, NOTE_TYPE.MIXTURE]

let current: EarlyClick | undefined

/** For a click on the text's place before the text is there. */
export function keepEarlyClick(event: MouseEvent): void {
  const { noteId } = noteListState
  if (event.button !== 0 || !isWritable(noteId)) return
  event.preventDefault() // the page would take the keyboard
  if (current?.ahead.field.value && isSameNoteIdentity(current.noteId, noteId)) return current.ahead.field.focus()
  keepEarlyWords(event.clientX, event.clientY)
}

/** What is typed from now on is for the text that is about to come to this place in the window. */
export function keepEarlyWords(x: number, y: number, isAtCursor = false): void {
  dropEarlyClick()
  const { noteId } = noteListState
  const ahead = new TypeAhead('正文')
  ahead.field.classList.add('is-shown', 'is-early')
  Object.assign(ahead.field.style, { left: `${x}px`, top: `${y}px` })
  const isLeft = () => !isSameNoteIdentity(noteId, noteListState.noteId)
  const stopWatching = watch(isLeft, dropEarlyClick, { flush: 'sync' })
  current = { noteId, ahead, x, y, isAtCursor, stopWatching }
}

/** The open note's record may still be that of the note before it. */
function isWritable(noteId: string): boolean {
  const { activeNoteItem: shown, noteList, showLock } = noteListState
  if (isSameNoteIdentity(shown?.noteId, noteId)) return !showLock && WRITABLE.includes(shown?.type)
  const chosen = findNote(noteList, noteId)
  return chosen?.isEncrypt !== 1 && WRITABLE.includes(chosen?.type)
}

/** For a text that does not come. */
export function dropEarlyClick(): void {
  current?.stopWatching()
  current?.ahead.remove()
  current = undefined
}

/** The note's text has come: what was typed goes to the place of the click. False when nobody has clicked there. */
export function followEarlyClick(noteId: string, editor: NoteEditor | undefined): boolean {
  const own = current
  current = undefined
  if (!own) return false
  own.stopWatching()
  const isLeft = () => !isSameNoteIdentity(own.noteId, noteListState.noteId)
  if (isLeft() || !isSameNoteIdentity(own.noteId, noteId) || noteListState.showLock) {
    own.ahead.remove()
    return false
  }
  void own.ahead.nextGap(isLeft, FIRST_KEY_MS).then(() => {
    if (editor && !editor.removed && !editor.mode.isReadOnly() && !isLeft()) writeAt(editor, own)
    // only now: an input method loses a letter when its field vanishes
    setTimeout(() => own.ahead.remove())
  })
  return true
}

function writeAt(editor: NoteEditor, { ahead, x, y, isAtCursor }: EarlyClick): void {
  const { hasKeyboard, field } = ahead
  // the user writes elsewhere by now, and even a moment's focus here would take a letter from there
  const words = hasKeyboard ? field.value : field.value.replaceAll('\n', ' ')
  const doc = editor.getDoc()
  const { left = 0, top = 0 } = editor.iframeElement?.getBoundingClientRect() ?? {}
  const place = { clientX: x - left, clientY: y - top }
  const title = doc.elementFromPoint(place.clientX, place.clientY)?.closest<HTMLTextAreaElement>(`#${TITLE_ID}`)
  if (title) return writeFromTitle(editor, title, words, hasKeyboard)
  const range = isAtCursor ? editor.selection.getRng() : (caretRangeAt(editor, place) ?? endOf(editor))
  if (hasKeyboard) {
    editor.focus()
    editor.selection.setRng(range)
    insertTypedLines(editor, words)
  } else if (words) editor.undoManager.transact(() => range.insertNode(doc.createTextNode(words)))
}

function endOf(editor: NoteEditor): Range {
  const range = editor.dom.createRng()
  range.selectNodeContents(editor.getBody().lastElementChild ?? editor.getBody())
  range.collapse(false)
  return range
}
