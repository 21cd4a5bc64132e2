import { reactive, shallowReactive, shallowRef, watch } from 'vue'
import type { NoteType } from '../../../base/constants.ts'
import type { ListedFolder, NoteFolder } from '../../../base/model/folder_model.ts'
import type { NoteJson, StoredNote } from '../../../base/model/note_model.ts'
import { SIDEBAR_ALL } from '../../shared/main_config/main.config.ts'
import { type FolderNode, noteFolders } from '../../shared/note_folders.ts'
import { changeListFilter, listFilter, type NoteListFilter } from '../../shared/store/list_filter.ts'
import { appStore } from '../../shared/store/app_store.ts'
import { noteActions, noteState } from '../../shared/store/note_state.ts'
import { followNoteList, openNoteValue } from '../open/open_note_value.ts'
import type { Section } from './sections.ts'

/** Least width of the main sidebar. */
export const defaultWidth = 220

/** Versions of a note are kept. */
export const isNoteHistoryEnabled = true

const noteList = shallowRef<readonly StoredNote[]>([])

/**
 * What the main window knows of its notes; every view of them reads and writes this one record. Only its members are
 * watched: a record or a list in it is replaced, never changed in place.
 */
export const noteListState = shallowReactive({
  // the open note, which `updateOpenNote` changes
  get noteId(): string {
    return openNoteValue.id
  },
  get activeNoteItem(): StoredNote | undefined {
    return openNoteValue.record
  },
  get currentNoteDetail(): NoteJson | undefined {
    return openNoteValue.detail
  },
  get noteType(): NoteType | undefined {
    return openNoteValue.record?.type as NoteType | undefined
  },
  get showLock(): boolean {
    return openNoteValue.isLocked
  },
  aiGeneratingNoteId: '',

  /** Every live note, in no order that a view may rely on: see `filteredNoteList`. */
  get noteList(): readonly StoredNote[] {
    return noteList.value
  },
  set noteList(notes) {
    noteList.value = notes
    followNoteList(notes)
  },
  noteListLoading: false,
  /** Only the first notes are there, so that the list can be used; the others are on their way. */
  isNoteListCut: false,
  /** The list could not be read; what is shown may be old, or nothing. */
  noteListFailed: false,

  pageModel: {} as Partial<Section>,
  currentFolder: undefined as ListedFolder | undefined,
  get folderList(): ListedFolder[] {
    return noteFolders.folderList
  },
  set folderList(folders) {
    noteFolders.folderList = folders
  },
  allFolderList: [] as readonly NoteFolder[],
  /** The folder that is being made or renamed in the tree; lists are not reloaded meanwhile. */
  editTree: undefined as FolderNode | undefined,
  get newAddId(): string {
    return noteFolders.newAddId
  },
  set newAddId(tempId) {
    noteFolders.newAddId = tempId
  },
  /** A new value draws the folder tree afresh. */
  folderKey: 0,

  get noteListFilter(): NoteListFilter {
    return listFilter.value
  },

  checkedNoteIds: [] as readonly string[],
  /** The note that a list opened last. */
  selectedNoteId: '',
  ctrlSelecting: false,
  shiftSelecting: false,
  /** Ends of a range, as places in `filteredNoteList`; -1 for none. */
  rangeAnchorIndex: -1,
  rangeEndIndex: -1,

  noteListWidth: 280,
  widthData: defaultWidth,
  /** The list's header moves the window. */
  headerDragRegion: true,
  searchVisible: false,
  /** True while a link, a search or the chat opens a note, so that the list does not open another one. */
  openingNoteFromExternalEntry: false,
  dragItem: {} as { disabledOrder?: boolean; isDir?: boolean; [more: string]: unknown },
  sidebar: reactive(SIDEBAR_ALL.map((entry) => ({ ...entry, checked: false }))),
  /** Mixture notes are offered only if one of the user's devices can show them. */
  supportMixNote: false,

  /** The note opened last, also before the last start; empty when it was closed. */
  get lastNoteItem(): Partial<StoredNote> {
    return noteState.lastNoteItem
  },
})

export const setLastNoteItem = (item: Partial<StoredNote>): void => noteActions.setLastNoteItem(item)

// a note that gets its cloud id while it is open is found again at the next start
watch(
  () => noteListState.noteId,
  (noteId) => {
    if (noteId) setLastNoteItem({ ...noteListState.lastNoteItem, noteId })
  },
  { flush: 'sync' },
)

export const updateListSortType = (type: number): void => changeListFilter({ type })
export const updateListSortOrder = (order: number): void => changeListFilter({ order })
export const updateListShow = (show: number): void => changeListFilter({ show })
export const updateListNoteType = (noteType: number): void => changeListFilter({ noteType })

export function setDrag(): void {
  noteListState.headerDragRegion = true
}

export function setNoDrag(): void {
  noteListState.headerDragRegion = false
}

/** The text note is shown without what was written over it. */
export const showNoteListView = (): void => appStore.updateViewShow(0)

/** No key is held any more; what is checked stays checked. */
export function resetCheckedArr(): void {
  Object.assign(noteListState, {
    ctrlSelecting: false,
    shiftSelecting: false,
    rangeAnchorIndex: -1,
    rangeEndIndex: -1,
  })
}
