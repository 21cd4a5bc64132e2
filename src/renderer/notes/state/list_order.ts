import { computed } from 'vue'
import { LIST_TYPE } from '../../../base/constants.ts'
import { type ListedFolder, folderId, shownFolderOf } from '../../../base/model/folder_model.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { noteListState } from './list_values.ts'
import { lastFolderId } from './sections.ts'

export interface NoteOrder {
  /** As in `NoteListFilter`. */
  readonly noteType: number
  readonly sortType: number
  readonly sortOrder: number
}

/** The notes of the shown section, as the list settings want them, for all its layouts. */
export const filteredNoteList = computed<readonly StoredNote[]>((shown) => {
  const notes = filterAndSortNotes(notesOfSection(noteListState.noteList))
  // views are drawn anew only when they show something else
  return shown?.length === notes.length && notes.every((note, place) => note === shown[place]) ? shown : notes
})

/** Changes when the user turns to other notes or another order, but not when a folder gets its cloud id. */
export const listViewKey = computed(() => {
  const { noteListFilter, pageModel, currentFolder } = noteListState
  const { type, order, noteType } = noteListFilter
  return (
    pageModel.model && [type, order, noteType, pageModel.model, currentFolder?.tempId || currentFolder?.dirId].join()
  )
})

/** Settings that are not given are those of the list. Notes that compare equal stay in their order. */
export function filterAndSortNotes(notes: readonly StoredNote[], order: Partial<NoteOrder> = {}): StoredNote[] {
  const { noteListFilter } = noteListState
  const { noteType = noteListFilter.noteType, sortType = noteListFilter.type } = order
  const { sortOrder = noteListFilter.order } = order
  const sorted = sortNotes(notes.filter(isOfType(noteType)), sortType, sortOrder === 1 ? -1 : 1)
  if (isAllNotes()) return sorted
  return [...sorted.filter(({ isTop }) => isTop), ...sorted.filter(({ isTop }) => !isTop)]
}

/** Where a starting window goes on; until the folders arrive, the id is all that is known. Empty for all notes. */
const startFolderId = (): string => (noteListState.pageModel.model === undefined ? lastFolderId() : '')

export const isFolderSection = (): boolean => noteListState.pageModel.model === LIST_TYPE.FOLDER || !!startFolderId()

export const isAllNotes = (): boolean =>
  !startFolderId() && (noteListState.pageModel.model ?? LIST_TYPE.NOTES) === LIST_TYPE.NOTES

/** Whether a note, or a record that names a folder in the same way, lies in the folder. */
export function isInFolder(dir: string | undefined, folder: Pick<ListedFolder, 'dirId' | 'tempId'>): boolean {
  return !!dir && (dir === folder.dirId || dir === folder.tempId)
}

function notesOfSection(notes: readonly StoredNote[]): readonly StoredNote[] {
  const { pageModel, currentFolder } = noteListState
  switch (pageModel.model) {
    case LIST_TYPE.STAR:
      return notes.filter(({ isTop }) => isTop)
    case LIST_TYPE.ENCRYPT:
      return notes.filter(({ isEncrypt }) => Number(isEncrypt) === 1)
    case LIST_TYPE.FOLDER:
      return currentFolder ? notesOfFolder(notes, currentFolder) : []
    default: {
      const id = startFolderId()
      return id ? notes.filter(({ dir }) => (dir || '0') === id) : notes
    }
  }
}

function notesOfFolder(notes: readonly StoredNote[], folder: ListedFolder): StoredNote[] {
  if (folderId(folder) !== '0') return notes.filter(({ dir }) => isInFolder(dir, folder))
  return notes.filter(({ dir }) => folderOf.value(dir) === '0')
}

const folderOf = computed(() => shownFolderOf(noteListState.folderList))

/** The folder that shows the note, by name: its record may still name one that is gone. Empty for the default folder. */
export function folderNameOf({ dir, dirName = '' }: StoredNote): string {
  return noteListState.folderList.length && folderOf.value(dir) === '0' ? '' : dirName
}

function isOfType(noteType: number): (note: StoredNote) => boolean {
  switch (noteType) {
    case 0:
      return () => true
    case -1:
      return ({ isTop }) => !!isTop
    case -2:
      return ({ isEncrypt }) => !!isEncrypt
    default:
      return ({ type }) => Number(type) === noteType
  }
}

function sortNotes(notes: StoredNote[], sortType: number, direction: 1 | -1): StoredNote[] {
  if (sortType === 1 || sortType === 2) {
    const key = sortType === 1 ? 'createTime' : 'updateTime'
    return notes.sort((a, b) => direction * (Number(a[key] ?? 0) - Number(b[key] ?? 0)))
  }
  return notes.sort((a, b) => direction * names.compare(a.noteName ?? '', b.noteName ?? ''))
}

const names = new Intl.Collator()
