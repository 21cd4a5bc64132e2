import { rm } from 'node:fs/promises'
import { whileBusy } from '../../../../base/node/whole_file.ts'
import { NOTE_ACTION_V2 } from '../../../../base/constants.ts'
import { type BookRecord, FolderSourceFrom } from '../../../../base/model/book_model.ts'
import { byNumber } from '../../../platform/dao/by_number.ts'
import { EncryptedRecordDao } from '../../../platform/dao/encrypted_record_dao.ts'
import { LOG_ERR, LOG_INF } from '../../../platform/logging/core_log.ts'
import { isInBookFolder } from './book_paths.ts'

const VERSION = 2

/** The books and office documents of the shelf, `book_db.json`. Removed ones stay, marked, for the sync to tell. */
export class BookDao extends EncryptedRecordDao<BookRecord> {
  private static instance?: BookDao

  static getInstance(): BookDao {
    return (this.instance ??= new BookDao())
  }

  protected override readonly kind = { idOf: (book: BookRecord) => book.localId }
  override dbName = 'book_db.json'

  override async open(): Promise<boolean> {
    const isHere = await super.open()
    if (this.records.head['version'] !== 1) return isHere
    // Books of the first version know neither the two sides of the shelf nor pins.
    await this.records.mergeAll(
      (book) => book.status === 0 && (typeof book.sourceFrom !== 'number' || typeof book.isTop !== 'number'),
      (book) => {
        LOG_INF('update book db', book.localId)
        return {
          ...(typeof book.sourceFrom === 'number' ? {} : { sourceFrom: FolderSourceFrom.Book }),
          ...(typeof book.isTop === 'number' ? {} : { isTop: 0, topTime: 0 }),
        }
      },
    )
    await this.records.setHead({ version: VERSION })
    return isHere
  }

  /** Live books; a filter keeps those of which any of its fields is equal. */
  getAll(filter?: Partial<BookRecord>, orderBy = 'lastModified', order = 'desc', withRemoved = false): BookRecord[] {
    const wanted = filter && Object.entries(filter)
    return this.records.list
      .filter((book) => withRemoved || book.status === 0)
      .filter((book) => !wanted || wanted.some(([name, value]) => book[name as keyof BookRecord] === value))
      .toSorted(byNumber(orderBy, order))
  }

  /** Of any status, as in the next one. */
  getById(localId: string): BookRecord | undefined {
    return this.records.list.find((book) => book.localId === localId)
  }

  getByCloudId(cloudId: string): BookRecord | undefined {
    return this.records.list.find((book) => book.cloudId === cloudId)
  }

  async addBook(book: BookRecord): Promise<string> {
    await this.records.append(book)
    return book.localId
  }

  async updateById(localId: string, changes: Partial<BookRecord>): Promise<void> {
    await (this.records.mergeFirst((book) => book.localId === localId, changes) ??
      LOG_ERR('update book fail', localId, Object.keys(changes)))
  }

  /** Other fields for many books, in one write. */
  updateAll(changes: ReadonlyMap<string, Partial<BookRecord>>): Promise<void> {
    return this.records.mergeAll(
      ({ localId }) => changes.has(localId),
      ({ localId }) => changes.get(localId) ?? {},
    )
  }

  /** The cloud knows of a removal that it has told itself. */
  remove(localId: string, localActionV2: number = NOTE_ACTION_V2.DELETE): Promise<void> {
    return this.records.mergeAll(
      (book) => book.localId === localId,
      () => ({ status: 1, localActionV2 }),
    )
  }

  /** Deletes the book's file, unless it lies elsewhere than in the book's own folder. */
  async removeBookFile(localId: string): Promise<boolean> {
    const path = this.getById(localId)?.fileLocalPath
    if (!path || !isInBookFolder(this.booksPath, localId, path)) return true
    try {
      LOG_INF('删除书籍物理文件', localId, path)
      await whileBusy(() => rm(path, { force: true }))
      return true
    } catch (error) {
      LOG_ERR('删除云书架书籍物理文件出错', error)
      return false
    }
  }

  protected override defaults(): { list: BookRecord[]; version: number } {
    return { list: [], version: VERSION }
  }
}
