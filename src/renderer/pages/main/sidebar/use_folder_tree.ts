import { computed, nextTick, reactive, type Ref, ref, watch } from 'vue'
import { folderId, type ListedFolder } from '../../../../base/model/folder_model.ts'
import { handleCollapse, isFolderShown, leaveRecord, noteListState } from '../../../notes/state/note_list_state.ts'
import { buildFolderTree, type FolderNode, noteFolders } from '../../../shared/note_folders.ts'
import { ancestorChain, findFolder, visibleRows } from './folder_rows.ts'
import { useFolderNaming } from './use_folder_naming.ts'

interface TreeOptions {
  readonly nameBox: Ref<HTMLInputElement | undefined>
  /** Scrolls to the row with this place in `rows`; into the middle, or just far enough to see it. */
  readonly scrollTo: (index: number, where: 'center' | 'nearest') => void
  readonly choose: (folder: ListedFolder) => void
  readonly refreshList: () => void
}

/** Which folders are open, which row is current, and what follows when the list of folders changes. */
export function useFolderTree({ nameBox, scrollTo, choose, refreshList }: TreeOptions) {
  const expandedIds = reactive(new Set<string>())
  const currentId = ref('')

  const naming = useFolderNaming({ nameBox, reveal, refreshList, expand: (id) => expandedIds.add(id) })
  const tree = computed(() => buildFolderTree(naming.folders.value, noteFolders.newAddId))
  const rows = computed(() => visibleRows(tree.value, expandedIds))

  watch(
    () => noteListState.currentFolder,
    (folder) => {
      currentId.value = folder ? folderId(folder) : ''
    },
    { immediate: true },
  )
  watch(
    () => noteListState.noteId,
    (noteId) => {
      const note = noteListState.noteList.find((one) => one.noteId === noteId)
      if (note?.dir) expandChain(note.dir)
    },
  )

  /** Folders are open from the moment they arrive, the first sync brings them one by one; but not those that the user has closed. */
  const arrived = new Set<string>()
  watch(
    () => noteFolders.folderList,
    (folders) => {
      for (const id of folders.map(folderId)) {
        if (!arrived.has(id) && isFolderShown(id) !== false) expandedIds.add(id)
        arrived.add(id)
      }
    },
    { immediate: true },
  )

  function expandChain(id: string): void {
    for (const one of ancestorChain(noteFolders.folderList, id)) expandedIds.add(one)
  }

  /** Only what has folders inside can be closed; what is put into another one later is seen at once. */
  function toggle({ id, children }: FolderNode, isOpen = !expandedIds.has(id)): void {
    if (!children.length) return
    if (isOpen) expandedIds.add(id)
    else expandedIds.delete(id)
    handleCollapse({ dirId: id, tempId: '' }, isOpen)
  }

  /** The current folder opens and closes; any other one becomes current. */
  async function clickRow(node: FolderNode): Promise<void> {
    if (!(await leaveRecord()) || noteListState.editTree || node.type !== 'Folder') return
    if (node.id === currentId.value) toggle(node)
    const folder = findFolder(noteFolders.folderList, node.id)
    if (folder) choose(folder)
  }

  function reveal(id: string, where: 'center' | 'nearest' = 'nearest'): void {
    void nextTick(() => {
      const index = rows.value.findIndex((row) => row.id === id)
      if (index >= 0) scrollTo(index, where)
    })
  }

  /** Shows the folder, or the folder of the note. */
  function revealFolder(id: string, noteId: string): void {
    const target = id || noteListState.noteList.find((note) => note.noteId === noteId)?.dir
    if (!target) return
    expandChain(target)
    const folder = findFolder(noteFolders.folderList, target)
    currentId.value = folder ? folderId(folder) : ''
    reveal(currentId.value, 'center')
  }

  /** A folder made here has its cloud id: it stays what it was, and keeps its notes and folders. */
  function takeCloudId({ tempId, dirId }: { tempId: string; dirId: string }): void {
    if (!tempId || !dirId) return
    if (expandedIds.has(tempId)) expandedIds.add(dirId)
    arrived.add(dirId)
    if (currentId.value === tempId) currentId.value = dirId
    const { currentFolder, editTree } = noteListState
    if (currentFolder?.tempId === tempId) noteListState.currentFolder = { ...currentFolder, dirId }
    if (editTree) {
      noteListState.editTree = {
        ...editTree,
        id: editTree.id === tempId ? dirId : editTree.id,
        pid: editTree.pid === tempId ? dirId : editTree.pid,
      }
    }
    noteFolders.folderList = noteFolders.folderList.map((folder) => {
      if (folder.tempId === tempId) return { ...folder, dirId }
      return folder.pid === tempId ? { ...folder, pid: dirId } : folder
    })
    if (noteListState.noteList.some(({ dir }) => dir === tempId)) {
      noteListState.noteList = noteListState.noteList.map((note) =>
        note.dir === tempId ? { ...note, dir: dirId } : note,
      )
    }
  }

  return {
    ...naming,
    expandedIds,
    currentId,
    rows,
    expandChain,
    toggle,
    clickRow,
    revealFolder,
    takeCloudId,
  }
}
