import { isMac } from '../../../base/env.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { filteredNoteList } from './list_order.ts'
import { noteListState } from './list_values.ts'

type Modifiers = Pick<MouseEvent, 'shiftKey' | 'ctrlKey' | 'metaKey'>

export const hasModifier = ({ shiftKey, ctrlKey, metaKey }: Modifiers): boolean => shiftKey || ctrlKey || metaKey

/** Which keys are held; the next click on a note adds to the selection. */
export function followModifierKeys({ key }: KeyboardEvent): void {
  if (key === 'Shift') noteListState.shiftSelecting = true
  if (key === (isMac ? 'Meta' : 'Control')) noteListState.ctrlSelecting = true
}

/** A key may have been let go in another window or in the editor's frame; a click knows which are held now. */
export function takeModifiers({ shiftKey, ctrlKey, metaKey }: Modifiers): void {
  noteListState.shiftSelecting = shiftKey
  noteListState.ctrlSelecting = ctrlKey || metaKey
}

/** Checks notes as file managers do: one, one more or one less, or a range. */
export function selectNote({ noteId }: StoredNote, click?: Modifiers): void {
  const state = noteListState
  if (click) takeModifiers(click)
  const { shiftSelecting, ctrlSelecting } = state
  if (!shiftSelecting && !ctrlSelecting) {
    state.checkedNoteIds = [noteId]
    state.selectedNoteId = ''
    return
  }
  if (!state.checkedNoteIds.length && state.noteId) state.checkedNoteIds = [state.noteId]
  if (ctrlSelecting) {
    const { checkedNoteIds } = state
    state.checkedNoteIds = checkedNoteIds.includes(noteId)
      ? checkedNoteIds.filter((id) => id !== noteId)
      : [...checkedNoteIds, noteId]
  } else selectRange(noteId)
}

function selectRange(noteId: string): void {
  const state = noteListState
  const placeOf = (id: string | undefined) => filteredNoteList.value.findIndex((note) => note.noteId === id)
  if (state.checkedNoteIds.length) state.rangeAnchorIndex = placeOf(state.checkedNoteIds.at(-1))
  state.rangeEndIndex = placeOf(noteId)
  if (state.rangeAnchorIndex < 0) state.rangeAnchorIndex = state.rangeEndIndex
  const [first, last] = [state.rangeAnchorIndex, state.rangeEndIndex].toSorted((a, b) => a - b)
  state.checkedNoteIds =
    first === last
      ? [...new Set([...state.checkedNoteIds, noteId])]
      : filteredNoteList.value.slice(first, (last ?? 0) + 1).map((note) => note.noteId)
}
