import { LIST_TYPE, type ListType } from '../../../base/constants.ts'
import { folderId, type ListedFolder } from '../../../base/model/folder_model.ts'
import { pageStorage } from '../../../base/page_storage.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { noteListState } from './list_values.ts'

/** A part of the notes that the list can show. */
export interface Section {
  readonly name: string
  readonly model: ListType
  readonly showSort: boolean
  readonly showLayout: boolean
  readonly showSearch: boolean
  readonly showAdd: boolean
}

type NoteSection = Exclude<ListType, 'recycle'>

const TOOLS = { showSort: true, showLayout: true, showSearch: false, showAdd: true } as const

const SECTIONS: Readonly<Record<NoteSection, Section>> = {
  notes: { name: '全部', model: LIST_TYPE.NOTES, ...TOOLS },
  star: { name: '旗标笔记', model: LIST_TYPE.STAR, ...TOOLS },
  encrypt: { name: '加密笔记', model: LIST_TYPE.ENCRYPT, ...TOOLS },
  folder: { name: '文件夹', model: LIST_TYPE.FOLDER, ...TOOLS },
}

/** Shows a section of the list; the next start of the window opens the same folder. */
export function changePageModel(model: NoteSection, folder?: ListedFolder): void {
  const shown = model === LIST_TYPE.FOLDER ? folder : undefined
  noteListState.pageModel = { ...SECTIONS[model], ...(shown && { name: shown.dirName }) }
  noteListState.currentFolder = shown
  pageStorage.setText('lastCurrentFolderId', shown ? folderId(shown) : '')
  pageStorage.setText('lastCurrentFolderUser', storag.getUserId())
}

/** The folder that was open when the window closed; another account's does not count. */
export function lastFolderId(): string {
  const isOwn = pageStorage.getText('lastCurrentFolderUser') === storag.getUserId()
  return (isOwn && pageStorage.getText('lastCurrentFolderId')) || ''
}

/** Leaves the sections, for the recycle bin for instance. */
export function clearPageModel(model?: ListType): void {
  noteListState.pageModel = model ? { model } : {}
  noteListState.currentFolder = undefined
}
