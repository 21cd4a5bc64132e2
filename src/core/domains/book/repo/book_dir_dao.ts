import { DIR_ACTION } from '../../../../base/constants.ts'
import { type BookFolderRecord, BookType, FolderSourceFrom } from '../../../../base/model/book_model.ts'
import { EncryptedRecordDao } from '../../../platform/dao/encrypted_record_dao.ts'
import { LOG_ERR, LOG_INF } from '../../../platform/logging/core_log.ts'

export const TOP_FOLDER = '0'
const VERSION = 2

/** The folders of the shelf, `book_dir_db.json`. */
export class BookDirDao extends EncryptedRecordDao<BookFolderRecord> {
  private static instance?: BookDirDao

  static getInstance(): BookDirDao {
    return (this.instance ??= new BookDirDao())
  }

  protected override readonly kind = { idOf: (folder: BookFolderRecord) => folder.localId }
  override dbName = 'book_dir_db.json'

  override async open(): Promise<boolean> {
    const isHere = await super.open()
    if (this.records.head['version'] !== 1) return isHere
    await this.records.mergeAll(
      (folder) => folder.status === 0 && typeof folder.sourceFrom !== 'number',
      ({ localId }) => {
        LOG_INF('update book dir db', localId)
        return { sourceFrom: FolderSourceFrom.Book }
      },
    )
    await this.records.setHead({ version: VERSION })
    return isHere
  }

  async createDir(folder: BookFolderRecord): Promise<BookFolderRecord> {
    await this.records.append(folder)
    return folder
  }

  /** A live folder of that side of the shelf. */
  getByDirName(name: string, sourceFrom: number): BookFolderRecord | undefined {
    return this.records.list.find(
      (folder) => folder.status === 0 && folder.name === name && folder.sourceFrom === sourceFrom,
    )
  }

  getByDirId(localId: string): BookFolderRecord | undefined {
    return this.records.list.find((folder) => folder.localId === localId)
  }

  /** Those of any status as stored; or the live ones in the user's order, the newest first where there is none. */
  getDirList(sorted = false, parentId = ''): BookFolderRecord[] {
    const folders = this.records.list.filter((folder) => !parentId || folder.parentFolderId === parentId)
    if (!sorted) return folders
    return folders
      .filter((folder) => Number(folder.status) === 0)
      .toSorted((a, b) => b.createTime - a.createTime)
      .toSorted((a, b) => (typeof a.seq === 'number' && typeof b.seq === 'number' ? a.seq - b.seq : 0))
      .map((folder, place) => (typeof folder.seq === 'number' ? folder : { ...folder, seq: place }))
  }

  async updateById(localId: string, changes: Partial<BookFolderRecord>, touch = true): Promise<void> {
    const fields = touch ? { ...changes, updateTime: Date.now() } : changes
    await (this.records.mergeFirst((folder) => folder.localId === localId, fields) ??
      LOG_ERR('updateById book dir fail', localId))
  }

  /** Other fields for many folders, in one write. */
  updateAll(changes: ReadonlyMap<string, Partial<BookFolderRecord>>): Promise<void> {
    return this.records.mergeAll(
      ({ localId }) => changes.has(localId),
      ({ localId }) => changes.get(localId) ?? {},
    )
  }

  deleteDir(localId: string): Promise<void> {
    return this.records.remove((folder) => folder.localId === localId)
  }

  protected override defaults(): { list: BookFolderRecord[]; version: number } {
    const now = Date.now()
    const all: BookFolderRecord = {
      localId: TOP_FOLDER,
      cloudId: '',
      name: '全部',
      userId: this.userId,
      bookSource: BookType.Local,
      parentFolderId: TOP_FOLDER,
      status: 0,
      localActionV2: DIR_ACTION.DEFAULT,
      createTime: now,
      syncTime: now,
      lastModified: now,
    }
    return { list: [all], version: 1 }
  }
}
