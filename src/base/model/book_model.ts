import type { OwnChanges } from './own_changes.ts'

/** Bookshelf or office documents; `Start` is the pseudo-folder of pinned books. */
export const FolderSourceFrom = { Book: 0, Office: 1, Start: 99 } as const
export type FolderSourceFrom = (typeof FolderSourceFrom)[keyof typeof FolderSourceFrom]

export const FolderSourceFromUtils = {
  isBookOrOffice: (value: unknown): boolean => value === FolderSourceFrom.Book || value === FolderSourceFrom.Office,
  isRootId: (id: unknown): boolean => id === '0' || id === '1',
}

/** How far a book's transfer is. */
export const BookStatus = { Wait: 0, Start: 1, Ongoing: 2, Success: 3, Fail: 4 } as const
export type BookStatus = (typeof BookStatus)[keyof typeof BookStatus]

/** The filter of the bookshelf. */
export const ClassifyType = { All: 'all', Book: 'book', Document: 'document', Start: 'start' } as const
export type ClassifyType = (typeof ClassifyType)[keyof typeof ClassifyType]

/** Where a book comes from: a file of the user, one of three stores, or an office document. */
export const BookType = { Local: 1, Zevavuz: 2, Dangdang: 3, Office: 4, Dj: 5 } as const
export type BookType = (typeof BookType)[keyof typeof BookType]

export const BookTypeUtils = {
  isStore: (value: unknown): boolean =>
    value === BookType.Zevavuz || value === BookType.Dangdang || value === BookType.Dj,
}

export const FileMode = { Upload: 0, Download: 1 } as const
export type FileMode = (typeof FileMode)[keyof typeof FileMode]

/** A book or an office document on the shelf. Members that only a page or the cloud knows stay in the record. */
export interface BookRecord extends OwnChanges {
  localId: string
  /** Empty for a book that only this computer has. */
  cloudId: string
  /** A bought book's id in its store. */
  bookId: string
  /** JSON text of a `BookReadInfo`; the cloud may send the object itself. */
  bookReadInfo?: string | BookReadInfo
  bookSource: BookType
  createTime: number
  /** Without the dot, in the source's case. */
  extension: string
  fileMd5?: string
  fileSize?: number
  /** The file's object name in the cloud. */
  fileUrl: string
  isEncryptedPdf?: number
  lastModified: number
  name: string
  /** The folder's cloud id; "0" at the top. */
  parentFolderId: string
  progress?: number
  /** 1 once it is removed. */
  status: number
  syncTime?: number
  /** The cover: an object name in the public picture store, or an address. */
  thumb?: string
  userId: string
  filePath?: string
  fileLastModified?: number
  isTop: number
  topTime: number
  sourceFrom: number
  sn?: string

  /** The folder's local id; "0" at the top of either side. */
  localDirId: string
  /** Waiting changes, `NOTE_ACTION_V2`. */
  localActionV2: number
  mode?: FileMode
  transferStatus?: BookStatus
  fileLocalPath?: string
  thumbPath?: string
  downloadUrl?: string
  localProgress?: number
  objectName?: string
  isLocalUpload?: number
  isSave?: string
  /** When the local file was last changed, as far as the record knows. Other devices write `fileLastModified` too. */
  localFileTime?: number
  isCloudUpload?: number
  /** JSON text of the notebook's bookmarks, or "null". */
  bookMark?: string
  /** The newest reading note pulled so far. */
  syncNoteTime?: number
  /** "1" while an edited file waits for its upload. */
  localEdit?: string
  /** "1": the file in the cloud is not this one. */
  remoteEdit?: string
  /** The cloud's record as JSON text, for the user to choose from. */
  remoteClashData?: string
}

/** A document whose file is newer was saved by another program since. */
export const knownFileTime = (times: Pick<BookRecord, 'localFileTime' | 'fileLastModified'>): number =>
  Number(times.localFileTime ?? times.fileLastModified ?? 0)

/** How far the user has read. Each kind of reader adds members of its own. */
export interface BookReadInfo {
  bookName?: string
  extension?: string
  lastModified?: number | string
  [field: string]: unknown
}

export interface ReadingPlace {
  /** An e-book's chapter from 0, a PDF's page from 1. */
  readonly index: number
  /** Percent within the chapter. */
  readonly readProgress?: number
  /** The exact place, in a chapter that no entry of the catalogue names. */
  readonly unlisted?: { readonly index: number; readonly percent: number } | undefined
}

/** A folder of the shelf. */
export interface BookFolderRecord extends OwnChanges {
  /** "0" for the default folder. */
  localId: string
  /** Given with the first push, and empty until then. */
  cloudId: string
  /** With every "<" as "&lt;". */
  name: string
  userId: string
  bookSource: number
  /** The parent's cloud id; "0" at the top. */
  parentFolderId: string
  /** The parent's local id, until that has a cloud id. */
  parentLocalId?: string
  /** How the cloud may have it already: the answer to its first push has not come. */
  sentAs?: { name: string; parentFolderId: string }
  sourceFrom?: number
  /** The place among the siblings, from 0. */
  seq?: number
  status: number
  /** The change that waits for its push, `DIR_ACTION`. */
  localActionV2: number
  createTime: number
  updateTime?: number
  lastModified?: number
  syncTime?: number
  sn?: string
}

/** A folder as the shelf lists it. */
export interface ListedBookFolder extends BookFolderRecord {
  /** How many live books it holds itself. */
  length: number
}

/** What the notebook wrote in a book: a highlight, an extract, a page note. */
export interface BookNoteRecord {
  noteCloudId: string
  bookCloudId: string
  noteType?: number
  /** JSON text whose `readNoteInfo` is JSON text of the time and the note's own data. */
  content?: string
  /** Object names of the pictures. */
  cloudFileUrls?: string[]
  /** Those that were taken out here, until the cloud knows. */
  removedImgs?: string[] | undefined
  status: number
  /** The change that waits for its push, `BOOK_NOTE_ACTION`. */
  localAction: number
  modifyTime?: number
  sn?: string
  syncTime?: number
}

/** What the cloud keeps of a book; a change of one of these has to go there. */
export const BOOK_CLOUD_FIELDS =
  'bookId bookReadInfo bookSource cloudId createTime extension fileMd5 fileSize fileUrl isEncryptedPdf lastModified name parentFolderId progress status syncTime thumb userId filePath fileLastModified isTop topTime sourceFrom sn'.split(
    ' ',
  ) as (keyof BookRecord)[]
