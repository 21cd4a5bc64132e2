import { watch } from 'vue'
import { noteListState } from '../../../notes/state/note_list_state.ts'
import { noteFolders } from '../../../shared/note_folders.ts'

/** A first sync takes minutes, and its folders come before its notes: the first note of a new folder shows them all. */
export function useNewFolders(reload: () => void): void {
  const asked = new Set<string>()
  watch(
    () => noteListState.noteList,
    (notes) => {
      const { folderList } = noteFolders
      if (!folderList.length || noteListState.editTree) return
      const known = new Set(folderList.flatMap(({ dirId, tempId }) => [dirId, tempId]))
      const before = asked.size
      // a folder that stays unknown is asked for once
      for (const { dir } of notes) if (dir && !known.has(dir)) asked.add(dir)
      if (asked.size > before) reload()
    },
  )
}
