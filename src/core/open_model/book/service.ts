import { mkdir, stat } from 'node:fs/promises'
import { extname, isAbsolute, join } from 'node:path'
import { unescape } from 'node:querystring'
import { v1 as timeUuid } from 'uuid'
import { Constants } from '../../../base/constants.ts'
import { type BookRecord, BookStatus, BookType, FileMode, FolderSourceFrom } from '../../../base/model/book_model.ts'
import { OPEN_MODEL_BOOK_ROUTES, OPEN_MODEL_SYNC_PATH, type OpenModelHealth } from '../../../base/open_model_routes.ts'
import { bareName } from '../../../base/outside_names.ts'
import { removeLeftover } from '../../../base/node/whole_file.ts'
import { bookFolder } from '../../domains/book/repo/book_paths.ts'
import { BookService } from '../../domains/book/service/book_service.ts'
import { copyWhole, md5OfFile } from '../../domains/note/shared/image_files.ts'
import { SyncManager } from '../../domains/sync/sync_manager.ts'
import { downloadFile } from '../../platform/http/file_transfer.ts'
import { LOG_ERR } from '../../platform/logging/core_log.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'
import { SYNC_CAPABILITY, capabilitiesOf, featureHealth } from '../health.ts'

const DOWNLOAD_IDLE_TIMEOUT_MS = 120_000
const WEB_ADDRESS = /^https?:\/\//i

/** Puts a file of this computer, or one from the web, on the bookshelf. */
export class OpenModelBookService {
  private static instance?: OpenModelBookService

  static getInstance(): OpenModelBookService {
    return (this.instance ??= new OpenModelBookService())
  }

  private readonly books = BookService.getInstance()

  getHealth(): OpenModelHealth {
    const own = capabilitiesOf(OPEN_MODEL_BOOK_ROUTES)
    const sync = { path: OPEN_MODEL_SYNC_PATH, description: '触发已启用模块的全量同步（当前 book 未启用）' }
    return featureHealth('book', [SYNC_CAPABILITY, ...own], [...own.slice(0, 1), sync])
  }

  /** A book that the cloud does not take stays on the shelf with its file: `uploaded` is false then. */
  async uploadFile(given: string, givenName = '', localDirId = '') {
    const source = given.trim()
    if (!source) throw new Error('source 不能为空')
    if (!WEB_ADDRESS.test(source)) await checkLocalFile(source)
    const name = givenName.trim() || nameOf(source)
    const extension = extname(lastSegment(name)).slice(1).toLowerCase()
    if (!extension) throw new Error('无法识别文件扩展名，请通过 name 显式传入文件名')

    const localId = await this.shelve(source, { name, extension, localDirId: localDirId || '0' })
    const isAccepted = await push(this.storedBook(localId))
    // The shelf offers to try again.
    if (!this.storedBook(localId).cloudId) await this.books.updateById(localId, { transferStatus: BookStatus.Fail })
    const book = this.storedBook(localId)
    return {
      localId,
      name: book.name || name,
      localPath: book.fileLocalPath,
      cloudId: book.cloudId || undefined,
      fileUrl: book.fileUrl,
      uploaded: isAccepted && !!book.cloudId,
    }
  }

  /** The record comes last, so that no entry is ever without its file. */
  private async shelve(source: string, book: Pick<BookRecord, 'name' | 'extension' | 'localDirId'>): Promise<string> {
    const [localId, startedAt] = [timeUuid(), Date.now()]
    const folder = bookFolder(UserContext.getInstance().booksPath, localId)
    try {
      const path = join(folder, bareName(`${startedAt}_${lastSegment(book.name)}`))
      await mkdir(folder, { recursive: true })
      await (WEB_ADDRESS.test(source) ? downloadFile(source, path, DOWNLOAD_IDLE_TIMEOUT_MS) : copyWhole(source, path))
      const [{ size, mtimeMs }, fileMd5] = await Promise.all([stat(path), md5OfFile(path)])
      const objectName = `${fileMd5}_${Date.now()}`
      return await this.books.addBook({
        ...NEW_BOOK,
        ...book,
        localId,
        bookSource: Constants.officeReg.some((one) => one === book.extension) ? BookType.Office : BookType.Local,
        fileLocalPath: path,
        fileSize: size,
        fileLastModified: Math.floor(mtimeMs),
        fileMd5,
        objectName,
        fileUrl: `${objectName}.${book.extension}`,
        bookReadInfo: unreadInfo(book, size, startedAt),
      })
    } catch (error) {
      LOG_ERR('open-model 上传书籍失败', localId, error)
      await removeLeftover(folder)
      throw error
    }
  }

  private storedBook(localId: string): BookRecord {
    const book = this.books.getById(localId)
    if (!book) throw new Error('创建本地书籍记录失败')
    return book
  }
}

/** Office files too go to the books' side of the shelf. */
const NEW_BOOK: Partial<BookRecord> = {
  mode: FileMode.Upload,
  status: 0,
  transferStatus: BookStatus.Start,
  sourceFrom: FolderSourceFrom.Book,
  progress: 0,
  syncTime: 0,
  isSave: '1',
  filePath: Constants.APP_KEY,
  isLocalUpload: 1,
  isTop: 0,
  topTime: 0,
  downloadUrl: '',
  thumb: '',
}

function unreadInfo({ name, extension }: Pick<BookRecord, 'name' | 'extension'>, fileSize: number, time: number) {
  const isPdf = extension === 'pdf'
  return JSON.stringify({
    engine: isPdf ? 1 : 2,
    bookName: name,
    bookSource: 0,
    createTime: time,
    lastModified: time,
    extension,
    fileSize,
    readProgress: 0,
    userId: UserContext.getInstance().userId,
    sn: Constants.APP_KEY,
    curPage: 0,
    ...(isPdf
      ? { pdfBookJson: JSON.stringify({ curPage: 0, totalPage: 0 }) }
      : { vexoBookJson: JSON.stringify({ chapterIndex: 0, chapterOffset: 0, chapterPercent: 0 }) }),
  })
}

async function push(book: BookRecord): Promise<boolean> {
  try {
    return (await SyncManager.getInstance().pushOneBook(book)).code === 200
  } catch (error) {
    LOG_ERR('[open-model-book] push broken off', book.localId, error)
    return false
  }
}

async function checkLocalFile(path: string): Promise<void> {
  if (!isAbsolute(path)) throw new Error('本地文件必须传绝对路径')
  if (!(await stat(path).catch(() => undefined))?.isFile()) throw new Error('本地文件不存在')
}

/** An address spells a Chinese title in escapes, nine bytes for each character: unreadable, and too long for a file. */
function nameOf(source: string): string {
  const name = lastSegment(source.split('?')[0] ?? '')
  return WEB_ADDRESS.test(source) ? lastSegment(unescape(name)) : name
}

const lastSegment = (path: string): string => path.split(/[\\/]/).at(-1) ?? ''
