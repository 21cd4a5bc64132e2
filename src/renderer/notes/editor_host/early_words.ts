import { caretRangeAt } from '../../editor/behaviour/drop.ts'
import { insertTypedLines } from '../../editor/behaviour/patterns.ts'
import { TITLE_ID } from '../../editor/model/note_title.ts'
import type { NoteEditor } from '../../editor/types.ts'
import { noteListState } from '../state/list_values.ts'
import { isSameNoteIdentity } from '../state/note_ids.ts'
import { type EarlyClick, endEarlyWords, finishEarlyWords, takeEarlyClick, waitingWords } from './early_click.ts'
import { writeFromTitle } from './title_words.ts'

/** By then the text has been scrolled to where it was left. */
const FIRST_KEY_MS = 50

/** The note's text has come: what was typed goes to the place of the click. False when nobody has clicked there. */
export function followEarlyClick(noteId: string, editor: NoteEditor | undefined): boolean {
  const own = takeEarlyClick()
  if (!own) return false
  const isLeft = () => !isSameNoteIdentity(own.noteId, noteListState.noteId)
  if (isLeft() || !isSameNoteIdentity(own.noteId, noteId) || noteListState.showLock) {
    endEarlyWords(own, false)
    return false
  }
  const write = () => {
    if (waitingWords.write !== write) return
    delete waitingWords.write
    const isWritable = !!editor && !editor.removed && !editor.mode.isReadOnly() && !isLeft()
    if (isWritable) writeAt(editor, own)
    // only now: an input method loses a letter when its field vanishes
    setTimeout(() => endEarlyWords(own, isWritable))
  }
  finishEarlyWords()
  waitingWords.write = write
  void own.ahead.nextGap(isLeft, FIRST_KEY_MS).then(write)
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
