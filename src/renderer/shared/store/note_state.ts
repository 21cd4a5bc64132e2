import { reactive } from 'vue'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { pageStorage } from '../../../base/page_storage.ts'

export const noteState = reactive({
  lastNoteItem: (pageStorage.getJson('lastNoteItem') ?? {}) as Partial<StoredNote>,
  checkedDir: undefined as unknown,
})

export const noteActions = {
  setLastNoteItem(item: Partial<StoredNote>): void {
    noteState.lastNoteItem = item
    pageStorage.setJson('lastNoteItem', item)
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
