import { computed, nextTick } from 'vue'
import { LIST_TYPE } from '../../../base/constants.ts'
import type { NoteSyncResult } from '../../../base/core_events.ts'
import type { CoreAnswer } from '../../../base/core_routes.ts'
import { appEvent } from '../../../base/event/app_event.ts'
import { folderId, type ListedFolder } from '../../../base/model/folder_model.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { mainRouter } from '../../shared/main_router.ts'
import { buildFolderTree, type FolderNode } from '../../shared/note_folders.ts'
import { encodelg } from '../../shared/utils/common.ts'
import { clearNoteId, closeNoteAndGoHome } from '../open/open_note.ts'
import { isInFolder } from './list_order.ts'
import { noteListState } from './list_values.ts'
import {
  announceNote,
  beginList,
  flushNoteChanges,
  followNoteChanges,
  isEqual,
  patchNote,
  takeList,
} from './note_changes.ts'
import { findNote } from './note_ids.ts'

/** The folders as a tree. */
export const dataTree = computed<FolderNode[]>(() => buildFolderTree(noteListState.folderList, noteListState.newAddId))

const FIRST_NOTES = 60

let loading: Promise<void> | undefined
/** The page has the whole list and hears of each change. */
let isFollowed = false
/** Requests for the folders by their number: an answer may arrive after that of a later one. */
const folderLoads = { asked: 0, shown: 0 }
/** Not sent yet: whoever asks in the same moment shares it. */
let nextFolderLoad: Promise<void> | undefined
/** Folders in which a sync has put new notes. */
const filledFolders = new Set<string>()

/**
 * Brings the list up to date. The whole of it crosses to the page only once for each start of the core; a failure
 * leaves it as it was.
 */
export async function getRecentList(): Promise<void> {
  if (noteListState.editTree) return
  if (isFollowed) flushNoteChanges()
  else await (loading ??= loadList().finally(() => (loading = undefined)))
}

/** The core has started anew: it may have changed notes while nobody here could hear it. */
export function reloadAfterRestart(): void {
  isFollowed = false
  // an answer of the core before this one may be on its way, and says nothing of later changes
  if (loading) void loading.then(reloadAfterRestart)
  else void getRecentList()
  void getFolderList()
}

/** Takes over how the core has a note now, for changes that it does not report by itself. */
export async function updateNoteInfo(noteId: string): Promise<void> {
  const { code, data: record } = await coreApi.getNoteById(noteId)
  if (code !== 200 || !record) return
  const { noteName = '', summary = '', updateTime, thumbInfo } = record
  patchNote(noteId, () => ({
    noteName: encodelg(noteName),
    summary: encodelg(summary),
    ...(updateTime !== undefined && { updateTime }),
    ...(thumbInfo && { thumbInfo }),
  }))
}

/** Reloads the folders and keeps the open one in step: it may have got its cloud id, a new name, or be gone. */
export function getFolderList(): Promise<void> {
  nextFolderLoad ??= Promise.resolve().then(() => {
    nextFolderLoad = undefined
    return loadFolders()
  })
  return nextFolderLoad
}

async function loadFolders(): Promise<void> {
  if (noteListState.editTree) return
  const own = (folderLoads.asked += 1)
  const answer = await coreApi.getDirList()
  if (noteListState.editTree || own < folderLoads.shown) return
  if (answer.code === 200 && answer.data) {
    folderLoads.shown = own
    // a new list has the tree sorted, counted and drawn anew
    if (!isEqual(answer.data, noteListState.folderList)) noteListState.folderList = answer.data
    followCurrentFolder()
  }
  void loadAllFolders()
}

interface RefreshOptions {
  /** Leaves the open note alone, also one that the list has lost. */
  readonly preserveCurrentNote?: boolean
  readonly force?: boolean
}

/** Refreshes list, folders and the sidebar's counts, and closes the open note when it is gone. */
export async function submit({ preserveCurrentNote }: RefreshOptions = {}): Promise<void> {
  main.emitEvent('REFRESH_BAR')
  await Promise.all([getRecentList(), getFolderList()])
  await nextTick()
  const { noteId, noteList } = noteListState
  const isGone = isFollowed && noteId.trim() && !findNote(noteList, noteId)
  if (!isGone || preserveCurrentNote) return
  // its page would stay behind, empty
  await (mainRouter.currentRoute.value.meta['noteReader'] ? closeNoteAndGoHome() : clearNoteId())
}

/** Lists a note that a sync has brought. */
export function appendNote({ data }: Pick<NoteSyncResult, 'noteId' | 'data'>): void {
  const { code, data: record } = JSON.parse(data) as { code?: unknown; data?: StoredNote }
  if (code !== 0 || !record || record.isDel !== 0 || record.appDel !== 0) return
  announceNote(record)
  showFolderOf(record)
}

/** The core has fetched the folders before their notes. Until the page knows them, all notes seem to lie in the default one. */
function showFolderOf({ dir }: StoredNote): void {
  if (!dir || filledFolders.has(dir)) return
  filledFolders.add(dir)
  if (!noteListState.folderList.some((folder) => isInFolder(dir, folder))) void getFolderList()
}

/** The notes of one folder, newest first. */
export function getNoteList(folder: ListedFolder): StoredNote[] {
  return noteListState.noteList
    .filter((note) => note.dirName === folder.dirName || isInFolder(note.dir, folder))
    .toSorted((a, b) => Number(b.createTime ?? 0) - Number(a.createTime ?? 0))
}

async function loadList(): Promise<void> {
  noteListState.noteListLoading = true
  followNoteChanges()
  beginList()
  const { type, order } = noteListState.noteListFilter
  try {
    const first = noteListState.noteList.length ? undefined : await showFirstNotes(type, order)
    const { code, msg, data } = first ?? (await coreApi.getListWithoutPreviews(type, order))
    if (code !== 200 || !data) throw new Error(msg)
    takeList(data)
    isFollowed = true
  } catch (error) {
    shell.logger.error('[note_list] the list could not be read', error)
  } finally {
    Object.assign(noteListState, { noteListLoading: false, isNoteListCut: false, noteListFailed: !isFollowed })
  }
}

/** Ten thousand notes are some 6 MB, which take longer than drawing the window. Gives the answer when it has all. */
async function showFirstNotes(type: number, order: number): Promise<CoreAnswer<StoredNote[]> | undefined> {
  const answer = await coreApi.getListWithoutPreviews(type, order, FIRST_NOTES)
  const { data: notes } = answer
  if (!notes) return undefined
  if (notes.length < FIRST_NOTES) return answer
  const { noteId } = noteListState.lastNoteItem
  // the list begins at the note that was open
  if (noteId && !findNote(notes, noteId)) return undefined
  noteListState.isNoteListCut = true
  takeList(notes)
  beginList()
  await nextTick()
  return undefined
}

function followCurrentFolder(): void {
  const { currentFolder, folderList, pageModel } = noteListState
  if (pageModel.model !== LIST_TYPE.FOLDER || !currentFolder) return
  const id = folderId(currentFolder)
  const folder = folderList.find((one) => one.dirId === id || one.tempId === id)
  if (folder) {
    noteListState.currentFolder = folder
    noteListState.pageModel = { ...pageModel, name: folder.dirName }
  } else if (id) appEvent.emit('clear-current-folder')
}

async function loadAllFolders(): Promise<void> {
  const answer = await coreApi.getDirAllList()
  if (answer.code === 200 && answer.data) noteListState.allFolderList = answer.data
}
