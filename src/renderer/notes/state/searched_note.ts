import { shallowRef, watch } from 'vue'
import { noteListState } from './list_values.ts'
import { isSameNoteIdentity } from './note_ids.ts'

/** The word is marked in the note that was opened from the search, until somebody writes in it or opens another one. */
const searched = shallowRef({ noteId: '', word: '' })

export function markSearchedWord(noteId: string, word: string): void {
  searched.value = { noteId, word }
}

export function forgetSearchedWord(): void {
  markSearchedWord('', '')
}

/** "" for every other note. */
export function searchedWordIn(noteId: string): string {
  return isSameNoteIdentity(noteId, searched.value.noteId) ? searched.value.word : ''
}

watch(
  () => noteListState.noteId,
  (noteId) => noteId && !searchedWordIn(noteId) && forgetSearchedWord(),
)
