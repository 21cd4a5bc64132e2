import { watch } from 'vue'
import { NOTE_TYPE } from '../../../base/constants.ts'
import { TypeAhead } from '../../shared/type_ahead.ts'
import { handOver, backUpEarlyWords, saveLeftWords } from '../open/left_words.ts'
import { noteListState } from '../state/list_values.ts'
import { findNote, isSameNoteIdentity } from '../state/note_ids.ts'

/** A note's place is there sooner than its text. Whoever clicks there can type at once. */
export interface EarlyClick {
  readonly noteId: string
  readonly stopWatching: () => void
  readonly ahead: TypeAhead
  readonly x: number
  readonly y: number
  /** The words go to the text's own cursor, which was at that place. */
  readonly isAtCursor: boolean
}

const WRITABLE: readonly unknown[] = [NOTE_TYPE.RICH, NOTE_TYPE.MIXTURE]

let current: EarlyClick | undefined

/** `write` is there while words wait for a pause, to go into their text, which has come. */
export const waitingWords: { write?: () => void } = {}

/** The note is about to be left: its text gets the words now. */
export const finishEarlyWords = (): void => waitingWords.write?.()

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
  ahead.field.addEventListener('input', () => backUpEarlyWords(noteId, ahead.field.value))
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

/** For a text that does not come, or not in time. */
export function dropEarlyClick(): void {
  const taken = takeEarlyClick()
  if (taken) endEarlyWords(taken, false)
}

/** The field goes. Words that were not written into their text follow it. */
export function endEarlyWords({ noteId, ahead }: EarlyClick, isWritten: boolean): void {
  const words = ahead.field.value.trim()
  ahead.remove()
  if (!words) return
  if (!isWritten) saveLeftWords(noteId, words.split('\n'))
  handOver(() => backUpEarlyWords('', ''))
}

/** From now on the click is the caller's. */
export function takeEarlyClick(): EarlyClick | undefined {
  const taken = current
  current = undefined
  taken?.stopWatching()
  return taken
}
