import { existsSync } from 'node:fs'
import { mkdir } from 'node:fs/promises'
import { basename, dirname, extname, join } from 'node:path'
import { limitConcurrency } from '../../../../base/async.ts'
import config from '../../../../base/config.ts'
import { BOOK_NOTE_ACTION } from '../../../../base/constants.ts'
import type { BookNoteRecord, BookRecord } from '../../../../base/model/book_model.ts'
import { isBareName } from '../../../../base/outside_names.ts'
import { type Result, ResultUtils } from '../../../../base/result.ts'
import { flushStores } from '../../../platform/dao/stored_state.ts'
import type { CloudAnswer } from '../../../platform/http/cloud_answer.ts'
import { downloadFile } from '../../../platform/http/file_transfer.ts'
import { webApi } from '../../../platform/http/webapi.ts'
import { LOG_ERR, LOG_INF } from '../../../platform/logging/core_log.ts'
import { shouldSkipBookCoverDownload, shouldSkipResourceDownload } from '../../../platform/runtime/runtime.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { withoutImgs } from '../repo/book_note_dao.ts'
import { bookFolder } from '../repo/book_paths.ts'
import { BookNoteService } from '../service/book_note_service.ts'
import { BookService } from '../service/book_service.ts'
import { bookAPI } from './book_api.ts'
import { downloadMark, isdownloadMarked, removedownloadMarked } from './book_download_mark.ts'
import { BookFolderSync } from './book_folder_sync.ts'

/** How far the reading notes of books have come, by local id. */
export type NoteTimes = Map<string, { syncNoteTime: number }>

/** Books are large and may come slowly; a connection that is silent for so long is dead. */
const IDLE_TIMEOUT_MS = 180_000
const COVERS_AT_ONCE = 4

/** What belongs to a book beside its record: folders, covers, reading notes and their pictures. */
export class SyncBookHelper {
  private readonly books = BookService.getInstance()
  private readonly notes = BookNoteService.getInstance()
  private readonly folders = new BookFolderSync()
  private readonly triedCovers = new Set<string>()

  updateBookRemoteDirList = (): Promise<Result<boolean>> => this.folders.updateBookRemoteDirList()
  updateBookLocalDirList = (): Promise<Result<boolean>> => this.folders.updateBookLocalDirList()

  async createByRemote(cloud: BookRecord): Promise<Result<string>> {
    return ResultUtils.success(await this.books.createByRemote(cloud))
  }

  /** Fetches the covers that are not here, each once in the life of the core. */
  async downloadCovers(): Promise<void> {
    const missing = this.books
      .getAll()
      .filter(({ localId, thumb, thumbPath }) => thumb && !thumbPath && !this.triedCovers.has(localId))
    if (!missing.length) return
    if (shouldSkipBookCoverDownload()) {
      LOG_INF('[CLI 同步] 已跳过书籍封面下载', missing.length)
      return
    }
    for (const { localId } of missing) this.triedCovers.add(localId)
    await limitConcurrency(missing, COVERS_AT_ONCE, async (book) => {
      try {
        await this.downloadCover(book)
      } catch (error) {
        LOG_ERR('书籍封面下载报错', book.cloudId, error)
      }
    })
  }

  /** False when the cloud refuses or the book is missing; fails when the cloud is out of reach. */
  async syncBookNote(bookCloudId: string, localId: string): Promise<boolean> {
    const reached: NoteTimes = new Map()
    const isPulled = await this.pullBookNotes(bookCloudId, localId, reached)
    await this.storeNoteTimes(reached)
    return isPulled
  }

  /** Notes and books are two files: a book says how far its notes have come only when those are on disk. */
  async storeNoteTimes(reached: NoteTimes): Promise<void> {
    if (!reached.size) return
    await flushStores()
    await this.books.updateQuietly(reached)
  }

  /** As `syncBookNote`, for one of many books: the time is only entered in `reached`. */
  async pullBookNotes(bookCloudId: string, localId: string, reached: NoteTimes): Promise<boolean> {
    const book = this.books.getByCloudId(bookCloudId) && this.books.getById(localId)
    if (!book) return false
    const since = book.syncNoteTime ?? 0
    const { data: count } = await bookAPI.getBookNoteCount(this.userId, bookCloudId, since)
    if (count.code !== 200) return false
    const pages = Number(count.data?.pages)
    const notes: BookNoteRecord[] = []
    for (let page = 1; page <= pages; page++) {
      const { data: answer } = await bookAPI.getBookNoteList(this.userId, bookCloudId, since, page)
      const { list = [] } = answer.data ?? {}
      const isMissing = !list.length && !answer.hasGaps
      if (answer.code !== 200 || isMissing) {
        LOG_ERR('获取云端列表错误', page, since, answer.code)
        return false
      }
      notes.push(...list)
    }
    if (!pages) return true
    const latest = notes.reduce((time, note) => Math.max(time, Number(note.syncTime ?? 0)), since)
    await this.notes.storeCloud(notes)
    await removedownloadMarked(localId)
    reached.set(localId, { syncNoteTime: latest })
    return true
  }

  /** Sends what was deleted here, of one book or of all. A refused note waits for the next time. */
  async pushBookNote(bookCloudId?: string, onRefused?: () => void): Promise<boolean> {
    try {
      const pending = this.notes.getAllList(bookCloudId).filter((note) => note.localAction !== BOOK_NOTE_ACTION.DEFAULT)
      for (const note of pending) {
        const answer = await this.sendBookNote(note)
        if (answer.code === 200) {
          await this.notes.markUploaded(note, answer.data ?? {})
          await flushStores()
        } else {
          LOG_ERR('更新读书笔记列表失败 bookCloudId:', note.bookCloudId, 'noteCloudId:', note.noteCloudId, answer.code)
          onRefused?.()
        }
      }
      return true
    } catch (error) {
      LOG_ERR('更新本地读书笔记失败', error)
      return false
    }
  }

  /** The notebook may have written on: only what was deleted here goes over the note as the cloud has it. */
  private async sendBookNote(note: BookNoteRecord): Promise<CloudAnswer<Partial<BookNoteRecord>>> {
    const { bookCloudId, noteCloudId, removedImgs, status, sn, modifyTime } = note
    const { data: newest } = await bookAPI.getBookNoteDetail(this.userId, bookCloudId, noteCloudId)
    if (newest.code !== 200 || !newest.data) return { msg: `getBookNoteDetail code=${newest.code}` }
    const changes = removedImgs ? withoutImgs(newest.data, removedImgs) : { status }
    const { data: answer } = await bookAPI.saveBookNote({ ...newest.data, ...changes, sn, modifyTime })
    return answer
  }

  async getBookNoteDetail(bookCloudId: string, noteCloudId: string): Promise<void> {
    const { data: answer } = await bookAPI.getBookNoteDetail(this.userId, bookCloudId, noteCloudId)
    if (answer.code === 200 && answer.data) await this.notes.updateByRomoteId(noteCloudId, answer.data)
  }

  /** Fetches the pictures of a book's reading notes, unless they are all here. */
  async doDownload(localId: string): Promise<void> {
    if (isdownloadMarked(localId)) return
    if (await this.downloadAttachments(localId)) await downloadMark(localId)
    else LOG_ERR('读书笔记附件下载没有完全下载完成：', localId)
  }

  /** True when all are here. */
  async downloadAttachments(localId: string): Promise<boolean> {
    const book = this.books.getById(localId)
    if (!book || book.status) return true
    let isComplete = true
    for (const name of this.notes.getAllList(book.cloudId).flatMap((note) => note.cloudFileUrls ?? [])) {
      const path = isBareName(name) ? join(this.folderOf(localId), name) : ''
      if (!(await this.downloadAttach('image', name, path))) isComplete = false
    }
    if (!isComplete) LOG_ERR('读书笔记资源未完全下载 书籍id:', book.cloudId)
    return isComplete
  }

  /** Never fails itself; a name that could lead elsewhere is not fetched. */
  async downloadAttach(directory: string, objectName: string, path: string): Promise<boolean> {
    if (shouldSkipResourceDownload(directory)) {
      LOG_INF('[CLI 同步] 已跳过读书笔记二进制资源下载', directory, objectName)
      return true
    }
    if (!isBareName(objectName) || !path) return false
    if (existsSync(path)) return true
    const { userId } = this
    try {
      const { data: answer } = await webApi.getDowloadUrl({ userId, dir: directory, objectName })
      const [url] = answer.data?.url ?? []
      if (answer.data?.code !== true || !url) {
        LOG_ERR('获取下载地址出错', userId, directory, objectName, answer.data?.code)
        return false
      }
      await this.downloadFile(url, path)
      return true
    } catch (error) {
      LOG_ERR('download book note File error', path, error)
      return false
    }
  }

  /** Fulfilled with the path when the whole file is there. */
  async downloadFile(url: string, path: string): Promise<string> {
    await mkdir(dirname(path), { recursive: true })
    try {
      await downloadFile(url, path, IDLE_TIMEOUT_MS)
    } catch (error) {
      LOG_ERR('书架资源下载失败', path, error)
      throw error
    }
    return path
  }

  private get userId(): string {
    return UserContext.getInstance().userId
  }

  private folderOf(localId: string): string {
    return bookFolder(UserContext.getInstance().booksPath, localId)
  }

  private async downloadCover({ localId, thumb = '', objectName, fileUrl, bookId }: BookRecord): Promise<void> {
    const [address = ''] = thumb.split('?')
    const own = objectName || fileUrl || `${bookId}_${Date.now()}`
    const name = basename(own, extname(own)) + extname(address)
    if (!isBareName(name)) throw new Error('the cover has no usable name')
    const url = /^https?:\/\//.test(thumb) ? thumb : `${config.URL_COMMON.public_image}${encodeURIComponent(thumb)}`
    // With the same ending, or none, the cover would have the name of the book's own file.
    const path = join(this.folderOf(localId), name === basename(own) ? `cover_${name}` : name)
    await this.downloadFile(url, path)
    await this.books.updateById(localId, { thumbPath: path })
  }
}

export const syncBookHelper = new SyncBookHelper()
