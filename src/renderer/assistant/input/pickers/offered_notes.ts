import { computed } from 'vue'
import { noteListState } from '../../../notes/state/list_values.ts'
import { readNoteLibrary } from './note_rows.ts'
import { createNoteSelectionModel } from './note_selection.ts'

/** Read anew only when notes or folders have changed, not each time the picker opens. */
export const noteLibrary = computed(() => readNoteLibrary(noteListState.noteList, noteListState.allFolderList))
export const noteSelectionModel = computed(() => createNoteSelectionModel(noteLibrary.value))
