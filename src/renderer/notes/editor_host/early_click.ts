import { NOTE_TYPE } from '../../../base/constants.ts'
import { caretRangeAt } from '../../editor/behaviour/drop.ts'
import { insertTypedLines } from '../../editor/behaviour/patterns.ts'
import { TITLE_ID } from '../../editor/model/note_title.ts'
import type { NoteEditor } from '../../editor/types.ts'
import { TypeAhead } from '../../shared/type_ahead.ts'
import { noteListState } from '../state/list_values.ts'
import { isSameNoteIdentity } from '../state/note_ids.ts'
import { theEditor } from './editor_instance.ts'

/** A starting window shows its note's place sooner than the text. Whoever clicks there can type at once. */
interface EarlyClick {
  readonly noteId: string
  readonly ahead: TypeAhead
  readonly x: number
  readonly y: number
}

/** By then the text has been scrolled to where it was left. */
const FIRST_KEY_MS = 50

let current: EarlyClick | undefined

/** For a click on the editor's place before the editor has started. */
export function keepEarlyClick(event: MouseEvent): void {
  const { noteId, noteType, showLock } = noteListState
  if (event.button !== 0 || noteType !== NOTE_TYPE.RICH || showLock) return
  event.preventDefault() // the page would take the keyboard
  if (current?.ahead.field.value && isSameNoteIdentity(current.noteId, noteId)) return current.ahead.field.focus()
  current?.ahead.remove()
  const { clientX: x, clientY: y } = event
  const ahead = new TypeAhead('正文')
  ahead.field.classList.add('is-shown', 'is-early')
  Object.assign(ahead.field.style, { left: `${x}px`, top: `${y}px` })
  current = { noteId, ahead, x, y }
}

/** The note's text has come: what was typed goes to the place of the click. False when nobody has clicked there. */
export function followEarlyClick(noteId: string): boolean {
  const own = current
  current = undefined
  if (!own) return false
  const isLeft = () => !isSameNoteIdentity(own.noteId, noteListState.noteId)
  if (isLeft() || !isSameNoteIdentity(own.noteId, noteId) || noteListState.showLock) {
    own.ahead.remove()
    return false
  }
  void own.ahead
    .nextGap(isLeft, () => FIRST_KEY_MS)
    .then(() => {
      const editor = theEditor()
      if (editor && !editor.mode.isReadOnly() && !isLeft()) writeAt(editor, own)
      // only now: an input method loses a letter when its field vanishes
      setTimeout(() => own.ahead.remove())
    })
  return true
}

function writeAt(editor: NoteEditor, { ahead, x, y }: EarlyClick): void {
  const words = ahead.field.value
  const doc = editor.getDoc()
  const { left = 0, top = 0 } = editor.iframeElement?.getBoundingClientRect() ?? {}
  const place = { clientX: x - left, clientY: y - top }
  const title = doc.elementFromPoint(place.clientX, place.clientY)?.closest<HTMLTextAreaElement>(`#${TITLE_ID}`)
  const range = caretRangeAt(editor, place) ?? endOf(editor)
  if (!ahead.hasKeyboard) {
    // the user writes elsewhere by now, and even a moment's focus here would take a letter from there
    const line = words.replaceAll('\n', ' ')
    if (!line) return
    if (title) {
      title.value += line
      title.dispatchEvent(new InputEvent('input'))
    } else editor.undoManager.transact(() => range.insertNode(doc.createTextNode(line)))
    return
  }
  if (!title) {
    editor.focus()
    editor.selection.setRng(range)
    return insertTypedLines(editor, words)
  }
  const [first = '', ...text] = words.split('\n')
  editor.getWin().focus()
  title.focus()
  if (first) doc.execCommand('insertText', false, first)
  if (!text.length) return
  editor.focus()
  insertTypedLines(editor, text.join('\n'))
}

function endOf(editor: NoteEditor): Range {
  const range = editor.dom.createRng()
  range.selectNodeContents(editor.getBody().lastElementChild ?? editor.getBody())
  range.collapse(false)
  return range
}
