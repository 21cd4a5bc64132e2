import { nextTick } from 'vue'
import type { MenuItem } from '../../../../base/bridge_types.ts'
import { LIST_TYPE } from '../../../../base/constants.ts'
import { isPdfExportOff } from '../../../../base/env.ts'
import type { ListedFolder } from '../../../../base/model/folder_model.ts'
import { changePageModel, noteListState, setLastNoteItem } from '../../../notes/state/note_list_state.ts'
import { mainRouter } from '../../../shared/main_router.ts'

export type FolderExportType = 'pdf' | 'word' | 'mp3' | 'opus'

interface FolderMenuActions {
  readonly addFolder: () => unknown
  readonly rename: () => unknown
  readonly remove: () => unknown
  readonly exportFolder: (type: FolderExportType) => unknown
}

const SEPARATOR: MenuItem = { type: 'separator' }

/** What a right-click on a folder offers. The default folder can neither be renamed nor deleted. */
export function folderMenu(
  folder: ListedFolder,
  { addFolder, rename, remove, exportFolder }: FolderMenuActions,
): MenuItem[] {
  const newNote: MenuItem = { label: ' 新建笔记 ', submenu: newNoteItems(folder) }
  const exports: MenuItem = { label: ' 批量导出 ', submenu: exportItems(exportFolder) }
  if (folder.dirId === '0') return [newNote, exports]
  return [
    { label: ' 新建子文件夹 ', click: addFolder },
    newNote,
    { label: ' 重命名 ', click: rename },
    SEPARATOR,
    exports,
    SEPARATOR,
    { label: ' 删除 ', click: remove },
  ]
}

type CreateEvent = 'CREATE_NOTE' | 'CREATE_MIND' | 'CREATE_MIXTURE'

function newNoteItems(folder: ListedFolder): MenuItem[] {
  const create = (event: CreateEvent) => () => void createIn(folder, event)
  return [
    { label: ' 文字笔记 ', click: create('CREATE_NOTE') },
    { label: ' 思维导图 ', click: create('CREATE_MIND') },
    ...(noteListState.supportMixNote ? [{ label: ' 笔记 ', click: create('CREATE_MIXTURE') }] : []),
  ]
}

/** Notes are made by the list, so it takes the place of whichever view is shown. */
async function createIn(folder: ListedFolder, event: CreateEvent): Promise<void> {
  globalThis.VexoCollector?.onEvent('note_context_new_notes')
  if (!mainRouter.currentRoute.value.path.startsWith('/layout/list')) {
    setLastNoteItem({})
    changePageModel(LIST_TYPE.FOLDER, folder)
    await mainRouter.push('/layout/list/home')
    await nextTick()
  }
  main.emitEvent(event, JSON.stringify(folder))
}

function exportItems(start: (type: FolderExportType) => unknown): MenuItem[] {
  const item = (label: string, type: FolderExportType): MenuItem => ({ label, click: () => start(type) })
  const audio = [item(' MP3 ', 'mp3'), item(' OPUS ', 'opus')]
  return [
    ...(isPdfExportOff ? [] : [item(' PDF ', 'pdf')]),
    item(' Word ', 'word'),
    { label: ' 音频 ', submenu: audio },
  ]
}
