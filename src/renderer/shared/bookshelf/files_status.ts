import { computed, ref, shallowReactive } from 'vue'
import { DOWNLOAD_MARK } from '../../../base/constants.ts'
import { ipcClient } from '../../../base/ipc/ipc_client.ts'
import {
  type BookRecord,
  BookStatus,
  FileMode,
  FolderSourceFrom,
  FolderSourceFromUtils,
  type ListedBookFolder,
} from '../../../base/model/book_model.ts'
import { bareName } from '../../../base/outside_names.ts'
import { coreApi } from '../clients/core_api.ts'
import { decodeName } from '../../../base/note_name.ts'
import { pushOneBookAction, pushOneBookDirAction } from '../sync/push_one.ts'
import { userBookFolder } from './book_files.ts'
import { unchooseHidden } from '../unchoose_hidden.ts'
import { buildFolderTree } from './book_folders.ts'

type ShelfKind = typeof FolderSourceFrom.Book | typeof FolderSourceFrom.Office
type BookSortKey = 'lastModified' | 'createTime' | 'fileSize'

/** Local ids of the entries that every shelf has: all books, all documents, and what is flagged. */
const ROOT_IDS = ['0', '1', '99']
export const FLAG_ENTRY_ID = '99'

/** The shelf as the core keeps it and as the window shows it. Whoever changes a list replaces it. */
export const filesStatus = shallowReactive({
  bookList: [] as readonly BookRecord[],
  bookDirList: [] as readonly ListedBookFolder[],
  bookSort: { order: 'lastModified' as BookSortKey, orderBy: 'desc' as 'desc' | 'asc' },
  kind: FolderSourceFrom.Office as ShelfKind,
  /** The entry or folder that each side showed last, by its local id. */
  kindFolders: { 0: '0', 1: '1' } as Readonly<Record<ShelfKind, string>>,
  expandedFolderIds: [] as readonly string[],
  checkedBookIds: [] as readonly string[],
  batchMode: false,
  /** A value of the table of file types. */
  bookTypeFilter: 'all',
  shelfLoaded: false,
})

/** How far the running transfers are, in percent. */
export const transferProgress = shallowReactive(new Map<string, number>())

export const currentFolderId = computed(() => filesStatus.kindFolders[filesStatus.kind])
export const currentFolder = computed(() =>
  filesStatus.bookDirList.find(({ localId }) => localId === currentFolderId.value),
)
export const currentFolderTitle = computed(() => {
  if (currentFolderId.value === FLAG_ENTRY_ID) return '旗标'
  return currentFolder.value ? decodeName(currentFolder.value.name) : '全部'
})
/** Where new books go: the current folder, or the top of the current side. */
export const targetDirId = computed(() => currentFolder.value?.localId ?? String(filesStatus.kind))
export const folderTree = computed(() => buildFolderTree(filesStatus.bookDirList, filesStatus.kind))

/** How many books the entries above the folders hold. */
export const rootCounts = computed(() => {
  const counts: Record<string, number> = { '0': 0, '1': 0, [FLAG_ENTRY_ID]: 0 }
  for (const { sourceFrom, isTop } of filesStatus.bookList) {
    counts[sourceFrom] = (counts[sourceFrom] ?? 0) + 1
    if (isTop === 1 && sourceFrom === filesStatus.kind) counts[FLAG_ENTRY_ID] = (counts[FLAG_ENTRY_ID] ?? 0) + 1
  }
  return counts
})

/** How many books each folder holds itself. */
export const folderCounts = computed(() => {
  const counts = new Map<string, number>()
  for (const { localDirId } of filesStatus.bookList) counts.set(localDirId, (counts.get(localDirId) ?? 0) + 1)
  return counts
})

export function isInCurrentView(book: BookRecord): boolean {
  if (book.sourceFrom !== filesStatus.kind) return false
  const id = currentFolderId.value
  if (id === FLAG_ENTRY_ID) return book.isTop === 1
  return ROOT_IDS.includes(id) || book.localDirId === id
}

/** A click may be followed by a second one, which is meant for the same book. */
const CLICKING_MS = 1000
const isClicking = ref(false)
let clicking = 0

/** For a moment no book moves. */
export function keepPlaces(): void {
  isClicking.value = true
  clearTimeout(clicking)
  clicking = window.setTimeout(() => (isClicking.value = false), CLICKING_MS)
}

/** The books of the current entry that pass the filter, in the chosen order; those without the field come last. */
export const folderBookList = computed<readonly BookRecord[]>((before = []) => {
  const { bookList, bookTypeFilter, bookSort } = filesStatus
  const shown = bookList.filter(
    (book) =>
      isInCurrentView(book) && (bookTypeFilter === 'all' || book.extension.toLowerCase().includes(bookTypeFilter)),
  )
  const sign = bookSort.orderBy === 'asc' ? 1 : -1
  const valueOf = (book: BookRecord) => Number(book[bookSort.order] ?? Number.NaN)
  const sorted = shown.toSorted((a, b) => {
    const [left, right] = [valueOf(a), valueOf(b)]
    if (Number.isNaN(left) || Number.isNaN(right)) return Number(Number.isNaN(left)) - Number(Number.isNaN(right))
    return sign * (left - right)
  })
  if (!isClicking.value) return sorted
  const places = new Map(before.map(({ localId }, place) => [localId, place]))
  const placeOf = ({ localId }: BookRecord) => places.get(localId) ?? places.size
  return sorted.toSorted((a, b) => placeOf(a) - placeOf(b))
})

unchooseHidden({
  chosen: () => filesStatus.checkedBookIds,
  shown: () => folderBookList.value.map(({ localId }) => localId),
  choose: (localIds) => (filesStatus.checkedBookIds = localIds),
})

export const bookById = (localId: string): BookRecord | undefined =>
  filesStatus.bookList.find((book) => book.localId === localId)

/** Whether the folder, or the top of a side, already holds a book of this name. */
export function isNameTaken(name: string, localDirId: string, exceptId = ''): boolean {
  const isTop = FolderSourceFromUtils.isRootId(localDirId)
  const isThere = (book: BookRecord) =>
    isTop
      ? FolderSourceFromUtils.isRootId(book.localDirId) && String(book.sourceFrom) === localDirId
      : book.localDirId === localDirId
  return filesStatus.bookList.some((book) => book.name === name && book.localId !== exceptId && isThere(book))
}

/** In this window only; whoever makes the change tells the core first, so that no later answer takes it back. */
export function changeBook(localId: string, fields: Partial<BookRecord>): void {
  filesStatus.bookList = filesStatus.bookList.map((book) => (book.localId === localId ? { ...book, ...fields } : book))
}

let latestReload: Promise<void> | undefined

/** The list stays when the call fails. Of several at once the latest counts, and the others end with it. */
export function reloadBookList(): Promise<void> {
  const before = filesStatus.bookList
  const reload: Promise<void> = coreApi.getBooks({}).then((answer) => {
    if (reload !== latestReload) return latestReload
    // the answer may be older than what has changed here meanwhile
    if (filesStatus.bookList !== before) return reloadBookList()
    if (answer.code === 200 && answer.data) filesStatus.bookList = answer.data
    return undefined
  })
  latestReload = reload
  return reload
}

/** Reads one book again, which is much less than the whole list. */
export async function reloadBook(localId: string): Promise<BookRecord | undefined> {
  const answer = await coreApi.getBook(localId)
  if (answer.code !== 200) return bookById(localId)
  const book = answer.data
  const isLive = book && !book.status
  if (!isLive) filesStatus.bookList = filesStatus.bookList.filter((one) => one.localId !== localId)
  else if (bookById(localId)) changeBook(localId, book)
  else filesStatus.bookList = [book, ...filesStatus.bookList]
  return isLive ? book : undefined
}

/** False when the core did not answer; the list then stays as it was. */
export async function reloadBookDirList(): Promise<boolean> {
  const answer = await coreApi.getBookDirList()
  if (answer.code !== 200 || !answer.data) return false
  filesStatus.bookDirList = answer.data.filter(({ localId }) => !ROOT_IDS.includes(localId))
  const { kindFolders, kind } = filesStatus
  const isValid = (side: ShelfKind) =>
    ROOT_IDS.includes(kindFolders[side]) ||
    filesStatus.bookDirList.some((one) => one.localId === kindFolders[side] && (one.sourceFrom ?? 0) === side)
  const other = kind === FolderSourceFrom.Book ? FolderSourceFrom.Office : FolderSourceFrom.Book
  if (!isValid(other)) filesStatus.kindFolders = { ...kindFolders, [other]: String(other) }
  if (!isValid(kind)) selectFolder(String(kind))
  return true
}

export async function refreshBookshelf(): Promise<void> {
  await Promise.all([reloadBookDirList(), reloadBookList()])
  filesStatus.shelfLoaded = true
}

export function selectFolder(localId: string): void {
  filesStatus.kindFolders = { ...filesStatus.kindFolders, [filesStatus.kind]: localId }
  filesStatus.checkedBookIds = []
  filesStatus.bookTypeFilter = 'all'
}

/** Turns to the other side, and there to `folderId` or to what it showed last. */
export function switchKind(kind: ShelfKind, folderId = filesStatus.kindFolders[kind]): void {
  filesStatus.kind = kind
  selectFolder(folderId)
}

/** The side that a tab of the page shows. */
export function kindOfMenu(event: string): ShelfKind | undefined {
  if (event === 'book_bookshelf') return FolderSourceFrom.Book
  return event === 'book_offcie' ? FolderSourceFrom.Office : undefined
}

export function toggleSort(order: BookSortKey): void {
  const { bookSort } = filesStatus
  const turned = bookSort.orderBy === 'asc' ? 'desc' : 'asc'
  isClicking.value = false
  filesStatus.bookSort = { order, orderBy: bookSort.order === order ? turned : bookSort.orderBy }
}

/** `localId` joins several with ",", as in the two calls below. */
export async function moveBooks(localId: string, localDirId: string) {
  const answer = await coreApi.moveBookFolder({ localId, localDirId })
  if (answer.code === 200) {
    pushBooks(localId)
    await refreshBookshelf()
  }
  return answer
}

export async function deleteBooks(localIds: string) {
  const answer = await coreApi.deleteBook(localIds)
  if (answer.code === 200) {
    void pushOneBookAction(localIds)
    await refreshBookshelf()
  }
  return answer
}

/**
 * Sends changed records to the cloud. One whose file is still on its way is left out: the core would send that file a
 * second time, and the record goes up after the file anyway.
 */
export function pushBooks(localIds: string): void {
  const ready = localIds.split(',').filter((localId) => {
    const book = bookById(localId)
    return !book || !isFileUnsent(book)
  })
  if (ready.length) void pushOneBookAction(ready.join(','))
}

const isFileUnsent = ({ mode, transferStatus }: BookRecord): boolean =>
  mode === FileMode.Upload && transferStatus !== BookStatus.Success

export async function createBookFolder(name: string, sourceFrom: number, parentLocalId: string) {
  const answer = await coreApi.addBookDirList(name, sourceFrom, parentLocalId)
  if (answer.code === 200) {
    await reloadBookDirList()
    void pushOneBookDirAction(answer.data?.localId ?? '').then(reloadBookDirList)
  }
  return answer
}

/** Has the core fetch the pictures of the book's reading notes, unless they are here. */
export function ensureBookNotes(localId: string): void {
  if (shell.existsSync(shell.cacheJoin([userBookFolder(), bareName(localId), DOWNLOAD_MARK]))) return
  ipcClient.send('download_booknote', { localId })
}
