import { LIST_TYPE } from '../../../base/constants.ts'
import { isMac } from '../../../base/env.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { unchooseHidden } from '../../shared/unchoose_hidden.ts'
import { filteredNoteList } from './list_order.ts'
import { noteListState } from './list_values.ts'
import { findNote, resolveNoteIdAlias } from './note_ids.ts'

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
  // on a Mac, Ctrl and a click are the right click
  noteListState.ctrlSelecting = metaKey || (ctrlKey && !isMac)
}

/** A note that has just got its cloud id is listed under the old one for a moment; it is chosen by the new one. */
const idOf = ({ noteId }: StoredNote): string => resolveNoteIdAlias(noteId)

export const isNoteChecked = (note: StoredNote): boolean => noteListState.checkedNoteIds.includes(idOf(note))

unchooseHidden({
  chosen: () => noteListState.checkedNoteIds,
  // the recycle bin marks its own notes
  shown: () => (noteListState.pageModel.model === LIST_TYPE.RECYCLE ? undefined : filteredNoteList.value.map(idOf)),
  choose: (noteIds) => (noteListState.checkedNoteIds = noteIds),
})

/** What a command for this note is for: all checked notes when it is one of several, else the note alone. */
export function notesOfCommand(note: StoredNote): readonly StoredNote[] {
  const checked = checkedNotes()
  return checked.length > 1 && isNoteChecked(note) ? checked : [note]
}

/** In the order of the list, each under the id by which the core knows it now. */
export function checkedNotes(): StoredNote[] {
  const ids = new Set(noteListState.checkedNoteIds)
  return filteredNoteList.value.flatMap((note) => (ids.has(idOf(note)) ? [{ ...note, noteId: idOf(note) }] : []))
}

/** Checks notes as file managers do: one, one more or one less, or a range. */
export function selectNote(note: StoredNote, click?: Modifiers): void {
  const state = noteListState
  const noteId = idOf(note)
  if (click) takeModifiers(click)
  const { shiftSelecting, ctrlSelecting } = state
  const marked = markedNote()
  state.selectedNoteId = ''
  if (!shiftSelecting && !ctrlSelecting) {
    state.checkedNoteIds = [noteId]
    return
  }
  if (!state.checkedNoteIds.length && marked) state.checkedNoteIds = [idOf(marked)]
  if (ctrlSelecting) {
    const { checkedNoteIds } = state
    state.checkedNoteIds = checkedNoteIds.includes(noteId)
      ? checkedNoteIds.filter((id) => id !== noteId)
      : [...checkedNoteIds, noteId]
  } else selectRange(noteId)
}

/** The note that looks chosen while none is checked: the open one, or the card that was opened last. */
function markedNote(): StoredNote | undefined {
  const { noteId, noteListFilter, selectedNoteId } = noteListState
  return findNote(filteredNoteList.value, noteListFilter.show === 1 ? noteId : selectedNoteId)
}

function selectRange(noteId: string): void {
  const state = noteListState
  const placeOf = (id: string | undefined) => filteredNoteList.value.findIndex((note) => idOf(note) === id)
  if (state.checkedNoteIds.length) state.rangeAnchorIndex = placeOf(state.checkedNoteIds.at(-1))
  state.rangeEndIndex = placeOf(noteId)
  if (state.rangeAnchorIndex < 0) state.rangeAnchorIndex = state.rangeEndIndex
  const [first, last] = [state.rangeAnchorIndex, state.rangeEndIndex].toSorted((a, b) => a - b)
  state.checkedNoteIds =
    first === last
      ? [...new Set([...state.checkedNoteIds, noteId])]
      : filteredNoteList.value.slice(first, (last ?? 0) + 1).map(idOf)
}
