import { v1 as timeUuid } from 'uuid'
import config from '../../../../base/config.ts'
import { DIR_ACTION } from '../../../../base/constants.ts'
import {
  type BookFolderRecord,
  BookType,
  FolderSourceFrom,
  FolderSourceFromUtils,
  type ListedBookFolder,
} from '../../../../base/model/book_model.ts'
import { changedHere } from '../../../platform/dao/own_changes.ts'
import { LOG_INF } from '../../../platform/logging/core_log.ts'
import type { DirResult } from '../../note/service/dir_service.ts'
import { escapeName } from '../../note/service/note_list_service.ts'
import { BookDao } from '../repo/book_dao.ts'
import { BookDirDao, TOP_FOLDER } from '../repo/book_dir_dao.ts'
import { BookService } from './book_service.ts'

const SAME_NAME = '同名文件夹已存在'

/** The folders of the shelf. */
export class BookDirService {
  private static instance?: BookDirService

  static getInstance(): BookDirService {
    return (this.instance ??= new BookDirService())
  }

  private readonly dirDao: BookDirDao
  private readonly bookDao: BookDao

  constructor(dirDao = BookDirDao.getInstance(), bookDao = BookDao.getInstance()) {
    this.dirDao = dirDao
    this.bookDao = bookDao
  }

  async createLocalDir(name: string, sourceFrom: number, parentLocalId: string): Promise<DirResult<BookFolderRecord>> {
    if (this.dirDao.getByDirName(escapeName(name), sourceFrom)) return { refused: SAME_NAME }
    const parent = this.dirDao.getByDirId(parentLocalId)
    const now = Date.now()
    const isWaitingForParent = parent && parent.localId !== TOP_FOLDER && !parent.cloudId
    const folder: BookFolderRecord = {
      localId: timeUuid(),
      userId: this.dirDao.userId,
      name: escapeName(name),
      createTime: now,
      updateTime: now,
      lastModified: now,
      status: 0,
      localActionV2: DIR_ACTION.CREATE,
      cloudId: '',
      bookSource: BookType.Local,
      parentFolderId: parent?.cloudId || TOP_FOLDER,
      sn: config.APP.APP_KEY,
      sourceFrom,
      seq: 0,
      ...(isWaitingForParent ? { parentLocalId } : {}),
    }
    return { data: await this.dirDao.createDir(folder) }
  }

  async renameByDirId(localId: string, newName: string): Promise<DirResult<true>> {
    const sourceFrom = this.dirDao.getByDirId(localId)?.sourceFrom ?? FolderSourceFrom.Book
    const namesake = this.dirDao.getByDirName(escapeName(newName), sourceFrom)
    // a page that got no answer asks again
    if (namesake && namesake.localId !== localId) return { refused: SAME_NAME }
    const changes = { name: escapeName(newName), lastModified: Date.now() }
    await this.change(localId, { ...changes, localActionV2: DIR_ACTION.UPDATE })
    return { data: true }
  }

  /** Moves a folder below another one, to a place among those that are there. */
  async updatePid(localId: string, parentFolderId: string, seq = 0): Promise<DirResult<BookFolderRecord[]>> {
    await this.change(localId, {
      parentFolderId,
      parentLocalId: undefined,
      seq,
      localActionV2: DIR_ACTION.UPDATE,
    } as Partial<BookFolderRecord>)
    const moved = this.dirDao.getByDirId(localId)
    const siblings = this.dirDao.getDirList(true, parentFolderId)
    if (moved && siblings.some((folder) => folder.localId === localId)) {
      const isOfSide = ({ sourceFrom }: BookFolderRecord) =>
        parentFolderId !== TOP_FOLDER || sourceFrom === moved.sourceFrom
      const order = siblings.filter((folder) => folder.localId !== localId && isOfSide(folder))
      order.splice(seq, 0, moved)
      LOG_INF(
        'updatePid',
        order.map((folder) => folder.localId),
      )
      await this.dirDao.updateAll(new Map(order.map((folder, place) => [folder.localId, { seq: place }])))
    }
    return { data: this.dirDao.getDirList(true) }
  }

  /** Books and folders below it stay as they are. */
  async deleteById(localId: string): Promise<BookFolderRecord | undefined> {
    if (!this.dirDao.getByDirId(localId)) return undefined
    await this.change(localId, { status: 1, localActionV2: DIR_ACTION.DELETE })
    return this.dirDao.getByDirId(localId)
  }

  /** With its books, and with the folders below it and theirs. */
  async deleteWithContent(localId: string): Promise<DirResult<BookFolderRecord>> {
    if (FolderSourceFromUtils.isRootId(localId)) return { refused: '不能删除默认文件夹' }
    const deleted = await this.deleteById(localId)
    if (!deleted) return { refused: '删除失败' }
    if (deleted.cloudId) await this.deleteParent(deleted.cloudId)
    else {
      // Nobody would find them in a folder that is gone.
      const books = this.bookDao.getAll({ localDirId: localId })
      await this.bookDao.updateAll(new Map(books.map((book) => [book.localId, { localDirId: TOP_FOLDER }])))
    }
    return { data: deleted }
  }

  createDirByRemote(cloud: Partial<BookFolderRecord>): Promise<BookFolderRecord> {
    const folder = { ...cloud, localId: timeUuid(), localActionV2: DIR_ACTION.DEFAULT }
    return this.dirDao.createDir(folder as BookFolderRecord)
  }

  getDirList = (sorted = false, parentId?: string): BookFolderRecord[] => this.dirDao.getDirList(sorted, parentId)

  getPendingFolders = (): BookFolderRecord[] =>
    this.getDirList().filter(
      ({ localId, localActionV2 }) => localId !== TOP_FOLDER && localActionV2 !== DIR_ACTION.DEFAULT,
    )

  /** The live folders, each with the number of its books. */
  getCountedList(parentId?: string): ListedBookFolder[] {
    const books = Map.groupBy(this.bookDao.getAll(), (book) => book.localDirId)
    const updateTime = Date.now()
    return this.dirDao
      .getDirList(true, parentId)
      .map((folder) => ({ updateTime, ...folder, length: books.get(folder.localId)?.length ?? 0 }))
  }

  updatelocalAction = (localId: string): Promise<void> =>
    this.dirDao.updateById(localId, { localActionV2: DIR_ACTION.DEFAULT })
  getDirById = (localId: string): BookFolderRecord | undefined => this.dirDao.getByDirId(localId)
  updateByRomoteId = (localId: string, cloud: Partial<BookFolderRecord>): Promise<void> =>
    this.dirDao.updateById(localId, { ...cloud, localActionV2: DIR_ACTION.DEFAULT }, false)
  updateByRomoteLocalId = (localId: string, cloud: Partial<BookFolderRecord>): Promise<void> =>
    this.updateByRomoteId(localId, cloud)
  /** What does not come from the user. */
  updateQuietly = (changes: ReadonlyMap<string, Partial<BookFolderRecord>>): Promise<void> =>
    this.dirDao.updateAll(changes)
  deleteDir = (localId: string): Promise<void> => this.dirDao.deleteDir(localId)

  private async change(localId: string, fields: Partial<BookFolderRecord>): Promise<void> {
    const stored = this.dirDao.getByDirId(localId)
    await this.dirDao.updateById(localId, stored ? changedHere(stored, fields) : fields)
  }

  private async deleteParent(cloudId: string, seen = new Set<string>()): Promise<void> {
    if (seen.has(cloudId)) return
    seen.add(cloudId)
    const books = this.bookDao.getAll({ parentFolderId: cloudId })
    for (const { localId } of books) LOG_INF('删除书籍:', localId)
    if (books.length) await BookService.getInstance().remove(books.map((book) => book.localId).join(','))
    for (const folder of this.dirDao.getDirList(false, cloudId)) {
      if (!folder.cloudId) continue
      LOG_INF('删除文件夹:', folder.localId)
      await this.deleteById(folder.localId)
      await this.deleteParent(folder.cloudId, seen)
    }
  }
}
