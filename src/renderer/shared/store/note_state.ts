import { reactive } from 'vue'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { pageStorage } from '../../../base/page_storage.ts'

const LAST_NOTE = 'lastNoteItem'

/** Page storage lies in clear, so it learns of the open note only which one it is; older entries hold its text. */
function keepLastNote({ noteId }: Partial<StoredNote>): void {
  pageStorage.setJson(LAST_NOTE, noteId ? { noteId } : {})
}

const lastNoteItem = (pageStorage.getJson(LAST_NOTE) ?? {}) as Partial<StoredNote>
if (Object.keys(lastNoteItem).length > 1) keepLastNote(lastNoteItem)

export const noteState = reactive({
  lastNoteItem,
  checkedDir: undefined as unknown,
})

export const noteActions = {
  setLastNoteItem(item: Partial<StoredNote>): void {
    noteState.lastNoteItem = item
    keepLastNote(item)
  },
  updateCheckedDir(dir: unknown): void {
    noteState.checkedDir = dir
  },
}

export const numbleState = reactive({ showAllStatus: {} as Record<string, unknown> })

export const numbleActions = {
  updateShowAllStatus(map: Record<string, unknown>): void {
    numbleState.showAllStatus = map
  },
}
