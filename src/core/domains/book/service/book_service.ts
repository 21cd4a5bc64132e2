import { existsSync } from 'node:fs'
import { mkdir, rm, stat } from 'node:fs/promises'
import { extname } from 'node:path'
import { v1 as timeUuid } from 'uuid'
import { tryEach } from '../../../../base/async.ts'
import { isOfficeFile } from '../../../../base/book_file_name.ts'
import config from '../../../../base/config.ts'
import { NOTE_ACTION_V2 } from '../../../../base/constants.ts'
import {
  BOOK_CLOUD_FIELDS,
  type BookReadInfo,
  type BookRecord,
  BookStatus,
  FileMode,
  FolderSourceFrom,
  FolderSourceFromUtils,
  knownFileTime,
} from '../../../../base/model/book_model.ts'
import { asTaken, changedHere } from '../../../platform/dao/own_changes.ts'
import { LOG_ERR, LOG_INF } from '../../../platform/logging/core_log.ts'
import { convertMobi2Epub } from '../../../platform/media/mobi_tool.ts'
import { BookChangeDao } from '../repo/book_change_dao.ts'
import { BookDao } from '../repo/book_dao.ts'
import { BookDirDao, TOP_FOLDER } from '../repo/book_dir_dao.ts'
import { bookFolder, isInBookFolder } from '../repo/book_paths.ts'

/** Fields as they come from a request: numbers may be texts. */
type BookChanges = { [K in keyof BookRecord]?: unknown }

const NUMBERS =
  'mode status createTime isLocalUpload fileSize localProgress transferStatus bookSource isEncryptedPdf lastModified progress syncTime fileLastModified sourceFrom isTop topTime localActionV2'.split(
    ' ',
  )

/** The books and office documents of the shelf. */
export class BookService {
  private static instance?: BookService

  static getInstance(): BookService {
    return (this.instance ??= new BookService())
  }

  private readonly bookDao: BookDao
  private readonly dirDao: BookDirDao
  private readonly convert: (path: string) => Promise<string>

  constructor(
    bookDao = BookDao.getInstance(),
    dirDao = BookDirDao.getInstance(),
    convert: (path: string) => Promise<string> = convertMobi2Epub,
  ) {
    this.bookDao = bookDao
    this.dirDao = dirDao
    this.convert = convert
  }

  getAll(localDirId?: string, orderBy?: string, order?: string, withRemoved = false): BookRecord[] {
    return this.bookDao.getAll(localDirId ? { localDirId } : undefined, orderBy, order, withRemoved)
  }

  getById = (localId: string): BookRecord | undefined => this.bookDao.getById(localId)
  getByCloudId = (cloudId: string): BookRecord | undefined => this.bookDao.getByCloudId(cloudId)

  /** `localIds` are joined by ",". The books' files go with them. */
  async remove(localIds: string): Promise<void> {
    LOG_INF('remove book:', localIds)
    const live = new Map(this.getAll().map((book) => [book.localId, book.cloudId]))
    for (const localId of localIds.split(',')) {
      await this.bookDao.remove(localId)
      await this.forgetFile(localId, live.get(localId))
    }
  }

  /** The cloud has told of the removal and need not hear of it. */
  async removeByRemote({ localId, cloudId }: BookRecord): Promise<void> {
    await this.bookDao.remove(localId, NOTE_ACTION_V2.DEFAULT)
    await this.forgetFile(localId, cloudId)
  }

  /** Puts a file that the user has chosen on the shelf and answers the book's local id. */
  async addBook(params: BookChanges): Promise<string> {
    const folder = this.dirDao.getByDirId(String(params.localDirId))
    const fields = this.pagesParam({ ...params }) as Partial<BookRecord>
    const localId = fields.localId || timeUuid()
    const now = Date.now()
    const book = {
      ...fields,
      localId,
      userId: this.bookDao.userId,
      sn: config.APP.APP_KEY,
      localActionV2: NOTE_ACTION_V2.CREATE,
      status: fields.status ?? 0,
      createTime: now,
      lastModified: now,
      bookId: '',
      cloudId: '',
      isEncryptedPdf: 0,
      parentFolderId: folder?.cloudId || TOP_FOLDER,
    } as BookRecord
    await mkdir(bookFolder(this.bookDao.booksPath, localId), { recursive: true })
    await this.bookDao.addBook(book)
    void this.makeEpub(book)
    return localId
  }

  /** For a book from the cloud. Its file comes when somebody wants it. */
  async createByRemote(cloud: Partial<BookRecord>): Promise<string> {
    const folder = this.folderByCloudId(cloud.parentFolderId)
    const localId = timeUuid()
    await mkdir(bookFolder(this.bookDao.booksPath, localId), { recursive: true })
    LOG_INF('创建远程书架', cloud.cloudId)
    return this.bookDao.addBook({
      ...cloud,
      localId,
      mode: FileMode.Download,
      transferStatus: BookStatus.Wait,
      localDirId: folder?.localId ?? TOP_FOLDER,
      fileLocalPath: '',
      thumbPath: '',
      downloadUrl: '',
      objectName: '',
      localProgress: 0,
      localActionV2: NOTE_ACTION_V2.DEFAULT,
    } as BookRecord)
  }

  getBookListInDir(localDirId: string, orderBy = 'createTime', order = 'desc'): BookRecord[] {
    return this.bookDao.getAll({ localDirId }, orderBy, order)
  }

  getBookListInParentFolderId(parentFolderId: string): BookRecord[] {
    return this.bookDao.getAll({ parentFolderId })
  }

  /** A change made here. Values are compared as they come: "1" differs from 1. */
  async updateById(localId: string, params: BookChanges): Promise<void> {
    const stored = this.getById(localId)
    const changes: BookChanges = { ...params }
    delete changes.localActionV2
    delete changes.ownChanges
    delete changes.replaced
    const isForCloud = !!stored && BOOK_CLOUD_FIELDS.some((name) => name in changes && changes[name] !== stored[name])
    const mark = isForCloud && !this.isCreate(localId) ? { localActionV2: NOTE_ACTION_V2.UPDATE } : {}
    const name = typeof changes.name === 'string' ? changes.name : ''
    const readInfo = stored && name && name !== stored.name ? renamedReadInfo(stored.bookReadInfo, name) : {}
    const fields = this.pagesParam({ ...changes, ...readInfo })
    // Pages send whole records, some from before the cloud's last answer.
    if (!fields.cloudId) delete fields.cloudId
    if (Number(fields.syncTime) < Number(stored?.syncTime)) delete fields.syncTime
    const change = { ...fields, ...mark } as Partial<BookRecord>
    await this.bookDao.updateById(localId, stored && isForCloud ? changedHere(stored, change) : change)
  }

  /** Changes `params` themselves: texts become numbers, and a new name or pin is a change that the user sees. */
  pagesParam<T extends BookChanges>(params: T): T {
    const fields: Record<string, unknown> = params
    if (fields['isTop'] ?? fields['topTime'] ?? fields['name']) fields['lastModified'] = Date.now()
    for (const name of NUMBERS) if (typeof fields[name] === 'string') fields[name] = Number(fields[name])
    return params
  }

  isCreate(localId: string): boolean {
    return this.getById(localId)?.localActionV2 === NOTE_ACTION_V2.CREATE
  }

  /** Files the books, whose ids are joined by ",", in a folder, or with "0" or "1" at the top of a side. */
  async updateDirId(localIds: string, target: string): Promise<void> {
    const folder = FolderSourceFromUtils.isRootId(target) ? undefined : this.dirDao.getByDirId(target)
    const sourceFrom = folder ? (folder.sourceFrom ?? FolderSourceFrom.Book) : target === '1' ? 1 : 0
    const changes: Partial<BookRecord> = {
      localDirId: folder ? target : TOP_FOLDER,
      parentFolderId: folder?.cloudId || TOP_FOLDER,
      sourceFrom,
      localActionV2: NOTE_ACTION_V2.UPDATE,
    }
    const books = localIds.split(',').flatMap((localId) => this.getById(localId) ?? [])
    const moved = books.map((book) => {
      // One that is not at the top may have been put there on another computer.
      const place = book.isTop && sourceFrom === FolderSourceFrom.Book ? { isTop: 0, topTime: 0 } : {}
      return [book.localId, changedHere(book, { ...changes, ...place })] as const
    })
    await this.bookDao.updateAll(new Map(moved))
  }

  updateByRomoteLocalId(localId: string, cloud: Partial<BookRecord>): Promise<void> {
    return this.bookDao.updateById(localId, {
      ...cloud,
      ...asTaken(this.getById(localId) ?? {}, Number(cloud.syncTime ?? 0)),
      localActionV2: NOTE_ACTION_V2.DEFAULT,
    })
  }

  /** What does not come from the user: no mark, no new time. */
  updateQuietly = (changes: ReadonlyMap<string, Partial<BookRecord>>): Promise<void> => this.bookDao.updateAll(changes)

  addBookMapping(cloudId: string, localId: string, fileUrl: string): Promise<void> {
    return BookChangeDao.getInstance().addBook(`${cloudId}=${localId}/${fileUrl}`)
  }

  deleteBookMapping(cloudId: string): Promise<void> {
    return BookChangeDao.getInstance().deleteBook(cloudId)
  }

  /** Deletes the files that the cloud can give again: of "Book", of "Office", or of both. False when some stay. */
  async cleanCache(type?: string): Promise<boolean> {
    const sides: Readonly<Record<string, number>> = { Book: FolderSourceFrom.Book, Office: FolderSourceFrom.Office }
    const side = type ? sides[type] : undefined
    const inCloud = this.getAll().filter(
      ({ sourceFrom, transferStatus, localEdit, cloudId }) =>
        (!type || sourceFrom === side) && transferStatus === BookStatus.Success && localEdit !== '1' && cloudId,
    )
    const files: string[] = []
    for (const { localId, fileLocalPath = '', extension = '', ...times } of inCloud) {
      if (await this.isEditedHere({ fileLocalPath, ...times })) continue
      const paths = [fileLocalPath, otherForm(fileLocalPath, extension)]
      files.push(...paths.filter((path) => path && isInBookFolder(this.bookDao.booksPath, localId, path)))
    }
    const remove = (path: string) => rm(path, { force: true })
    const kept = await tryEach(files, remove, (path, error) => LOG_ERR('[book] file not deleted', path, error))
    return !kept.length
  }

  /** Documents whose newest version is on this computer alone. */
  async getUnsentDocuments(): Promise<BookRecord[]> {
    const books = this.getAll()
    const areEdited = await Promise.all(books.map(async (book) => book.localEdit === '1' || this.isEditedHere(book)))
    return books.filter((_book, place) => areEdited[place])
  }

  /** Whether another program has saved the document since; the shelf marks that only when it is next shown. */
  async isEditedHere({
    fileLocalPath = '',
    ...times
  }: Pick<BookRecord, 'fileLocalPath' | 'localFileTime' | 'fileLastModified'>): Promise<boolean> {
    const file = isOfficeFile(extname(fileLocalPath).slice(1)) && (await stat(fileLocalPath).catch(() => undefined))
    return file ? Math.floor(file.mtimeMs) > knownFileTime(times) : false
  }

  private async forgetFile(localId: string, cloudId: string | undefined): Promise<void> {
    await this.bookDao.removeBookFile(localId)
    if (cloudId) await this.deleteBookMapping(cloudId)
  }

  private folderByCloudId(cloudId: string | undefined) {
    return cloudId ? this.dirDao.getDirList().find((folder) => folder.cloudId === cloudId) : undefined
  }

  /** The reader shows these kinds from an EPUB beside them. Without one the book is still on the shelf. */
  private async makeEpub({ localId, fileLocalPath = '', isLocalUpload }: BookRecord): Promise<void> {
    const epub = fileLocalPath.replace(KINDLE_ENDING, '.epub')
    if (isLocalUpload !== 1 || epub === fileLocalPath || existsSync(epub)) return
    try {
      const thumbPath = await this.convert(fileLocalPath)
      if (thumbPath) await this.updateById(localId, { thumbPath })
    } catch (error) {
      LOG_ERR('[book] no EPUB could be made', localId, error)
    }
  }
}

const KINDLE_ENDING = /\.(?:mobi|azw3)$/i

/** The EPUB that was made of a book, or the book that an EPUB was made of. */
function otherForm(path: string, extension: string): string {
  const ending = extension.toLowerCase()
  if (!path || !['mobi', 'azw3'].includes(ending)) return ''
  const epub = path.toLowerCase().endsWith(ending) ? `${path.slice(0, -ending.length)}epub` : ''
  return epub && existsSync(epub) ? epub : path.replace(/epub$/, extension)
}

export function readInfoOf(stored: string | BookReadInfo | undefined): BookReadInfo | undefined {
  try {
    const info: unknown = typeof stored === 'string' ? JSON.parse(stored) : stored
    return typeof info === 'object' && info !== null ? (info as BookReadInfo) : undefined
  } catch {
    return undefined
  }
}

function renamedReadInfo(stored: string | BookReadInfo | undefined, bookName: string): { bookReadInfo?: string } {
  const info = readInfoOf(stored)
  return info ? { bookReadInfo: JSON.stringify({ ...info, bookName }) } : {}
}
