import { stat } from 'node:fs/promises'
import { KeyedQueue, limitConcurrency } from '../../../base/async.ts'
import config from '../../../base/config.ts'
import { NOTE_ACTION_V2 } from '../../../base/constants.ts'
import { type BookRecord, BookStatus, BookType, FileMode } from '../../../base/model/book_model.ts'
import { type Result, ResultUtils } from '../../../base/result.ts'
import {
  asSent,
  isOutlived,
  onItsWay,
  underOwnChanges,
  withLostChanges,
  withoutOwnChanges,
} from '../../platform/dao/own_changes.ts'
import { flushStores, withLateWrites } from '../../platform/dao/stored_state.ts'
import type { CloudAnswer } from '../../platform/http/cloud_answer.ts'
import { webApi } from '../../platform/http/webapi.ts'
import { LOG_ERR } from '../../platform/logging/core_log.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'
import type { BookDirService } from '../book/service/book_dir_service.ts'
import { type BookService, readInfoOf } from '../book/service/book_service.ts'
import { bookAPI } from '../book/sync/book_api.ts'
import { isRemovedUnknowingly, isWaitingForFile, planBook, withNewestPlace } from '../book/sync/plan_book.ts'
import { type NoteTimes, syncBookHelper as helper } from '../book/sync/sync_book_helper.ts'
import { syncTimeService } from '../note/service/sync_time_service.ts'
import type { SyncDomainContext } from './sync_notes_domain.ts'

interface SyncBookContext extends SyncDomainContext {
  readonly bookService: BookService
  readonly bookDirService: BookDirService
  /** Tells the pages what to read again: "Book.All", "Book.Dir" or a book's local id. */
  readonly sendStorage: (what: string) => void
}

const AT_ONCE = 6
const FOLDERS_NOT_SENT = '同步异常，上传云书架文件夹信息出错'
const PARTLY_FAILED = '部分云书架获取超时，请重试'

/** Brings the shelf here and in the cloud into line. Files of books travel by themselves. */
export class SyncBookDomain {
  private readonly context: SyncBookContext
  /** One book is sent or taken in at a time, whoever asks for it. */
  private readonly queue = new KeyedQueue()

  constructor(context: SyncBookContext) {
    this.context = context
  }

  /** `announce`: the pages read the shelf again afterwards. */
  async run(_force = false, announce = false): Promise<Result> {
    try {
      const pushed = await helper.updateBookRemoteDirList()
      if (!ResultUtils.isSuccess(pushed)) this.fail(FOLDERS_NOT_SENT)
      const pulled = await withLateWrites(() => helper.updateBookLocalDirList())
      if (!ResultUtils.isSuccess(pushed)) return ResultUtils.error()
      // A refusal does not stop the books' sync; it is reported at the end.
      let refusal = pushed.data ? (pulled.data ? '' : PARTLY_FAILED) : FOLDERS_NOT_SENT
      const onRefused = () => (refusal ||= PARTLY_FAILED)
      if (!(await withLateWrites(() => this.syncBooks(onRefused)))) return this.fail(PARTLY_FAILED)
      if (!refusal) this.context.sendSyncDone({ msg: '同步完成', event: 'book' })
      if (announce) this.context.sendStorage('Book.All')
      return refusal ? this.fail(refusal) : ResultUtils.success()
    } catch (error) {
      LOG_ERR('同步云书架失败', error)
      if (announce) this.context.sendStorage('Book.All')
      return this.fail(PARTLY_FAILED)
    }
  }

  /** The cloud's answer, or a result when the record was not sent. Fails when the cloud is out of reach. */
  async pushOne(book: BookRecord): Promise<Result | CloudAnswer> {
    const { localId } = book
    if (!book.localActionV2) return ResultUtils.success()
    if (!ResultUtils.isSuccess(await helper.updateBookRemoteDirList())) {
      LOG_ERR('同步异常，同步单个文件夹错误', localId)
      return ResultUtils.error()
    }
    const current = this.context.bookService.getById(localId) ?? book
    if (hasFileToSend(current)) {
      const upload = await this.uploadFile(current)
      if (!ResultUtils.isSuccess(upload)) {
        this.context.sendStorage(localId)
        return upload
      }
    }
    // A cloud book whose file has not been fetched is still without it.
    const sent = current.mode === FileMode.Upload ? { transferStatus: BookStatus.Success } : {}
    const answer = await this.save(localId, sent)
    this.context.sendStorage(localId)
    return answer ?? ResultUtils.success()
  }

  /** Sends the file of an imported book; without it other devices would get a book that they cannot open. */
  async uploadFile(book: BookRecord): Promise<Result<true | undefined>> {
    const { localId, fileLocalPath = '', fileUrl: objectName, fileSize } = book
    const setStatus = (transferStatus: BookStatus) => this.context.bookService.updateById(localId, { transferStatus })
    const file = fileLocalPath ? await stat(fileLocalPath).catch(() => undefined) : undefined
    if (!file || !objectName) {
      await setStatus(BookStatus.Fail)
      return ResultUtils.error()
    }
    await setStatus(BookStatus.Ongoing)
    try {
      const object = { userId: this.userId, dir: 'attachment', objectName, size: fileSize || file.size }
      const { data: answer } = await webApi.getUploadUrl(object)
      const url = answer.code === 200 ? answer.data?.url : undefined
      if (!url) throw new Error('获取书籍上传地址失败')
      if ((await webApi.uploadFile({ file: fileLocalPath, url })).code !== 0) throw new Error('上传书籍文件失败')
      await setStatus(BookStatus.Success)
      return ResultUtils.success(true as const)
    } catch (error) {
      LOG_ERR('单个云书架文件上传失败', localId, error)
      await setStatus(BookStatus.Fail)
      return ResultUtils.error()
    }
  }

  async pushDir(): Promise<Result> {
    const result = await helper.updateBookRemoteDirList()
    if (!ResultUtils.isSuccess(result)) LOG_ERR(FOLDERS_NOT_SENT)
    this.context.sendStorage('Book.Dir')
    return result
  }

  async pushNote(bookCloudId?: string): Promise<void> {
    await helper.pushBookNote(bookCloudId)
  }

  syncNote = (bookCloudId: string, localId: string): Promise<boolean> => helper.syncBookNote(bookCloudId, localId)
  downloadNote = (localId: string): Promise<void> => helper.doDownload(localId)

  private get userId(): string {
    return UserContext.getInstance().userId
  }

  /** False when the reading notes of some book could not be had; any other failure is thrown. */
  private async syncBooks(onRefused: () => void): Promise<boolean> {
    const { bookService: books } = this.context
    const { data: answer } = await bookAPI.getBookList(this.userId, syncTimeService.getBookSyncTime())
    if (answer.code !== 200 || !Array.isArray(answer.data)) throw new Error('获取云端云书架列表错误')
    const { data: changed, sysTime = 0 } = answer
    await this.markLost(changed)
    for (const book of books.getAll(undefined, undefined, undefined, true).filter(isToSend)) {
      const saved = await this.save(book.localId)
      if (saved && saved.code !== 200) throw new Error('更新云端云书架列表失败')
    }
    if (!(await helper.pushBookNote(undefined, onRefused))) throw new Error('更新读书笔记失败')
    let isComplete = true
    const reached: NoteTimes = new Map()
    await limitConcurrency(changed, AT_ONCE, async (book) => {
      const localId = await this.queue.run(`cloud ${book.cloudId}`, () => this.takeIn(book))
      if (localId && !(await helper.pullBookNotes(book.cloudId, localId, reached))) isComplete = false
    }).finally(() => helper.storeNoteTimes(reached))
    if (!isComplete) return false
    const outlived = books.getAll(undefined, undefined, undefined, true).filter((book) => isOutlived(book, sysTime))
    if (outlived.length)
      await books.updateQuietly(new Map(outlived.map((one) => [one.localId, { replaced: undefined }])))
    if (sysTime) await syncTimeService.setBookSyncTime(sysTime)
    helper.downloadCovers().catch((error: unknown) => LOG_ERR('书籍封面下载报错', error))
    return true
  }

  private async markLost(changed: readonly BookRecord[]): Promise<void> {
    const { bookService: books } = this.context
    const inCloud = new Map(changed.map((book) => [book.cloudId, book]))
    const lost = books.getAll(undefined, undefined, undefined, true).flatMap((book) => {
      const cloud = book.replaced && inCloud.get(book.cloudId)
      const next = cloud ? withLostChanges(book, cloud, Number(cloud.syncTime ?? 0), NOTE_ACTION_V2.UPDATE) : book
      return next === book ? [] : [[book.localId, next] as const]
    })
    if (lost.length) await books.updateQuietly(new Map(lost))
  }

  /** Undefined when there is nothing to send, or the user has to choose between two files first. */
  private save(localId: string, fields: Partial<BookRecord> = {}): Promise<CloudAnswer | undefined> {
    const { bookService: books, bookDirService: folders } = this.context
    return this.queue.run(localId, async () => {
      // Others may have changed it meanwhile, also while the books before it went up.
      const { data: changed } = await bookAPI.getBookList(this.userId, syncTimeService.getBookSyncTime())
      if (changed.code !== 200) return changed
      const waiting = books.getById(localId)
      if (waiting?.localActionV2) {
        await books.updateQuietly(new Map([[localId, onItsWay(waiting)]]))
        await flushStores()
      }
      const book = books.getById(localId)
      if (!book?.localActionV2) return undefined
      // One whose first answer was lost has no cloud id yet, and is known by its file.
      const isSame = ({ cloudId, fileUrl }: BookRecord) =>
        book.cloudId ? cloudId === book.cloudId : !!fileUrl && fileUrl === book.fileUrl
      const cloud = changed.data?.find(isSame)
      if (cloud && isRemovedUnknowingly(book, cloud, folders.getDirList())) {
        await books.updateQuietly(new Map([[localId, { localActionV2: NOTE_ACTION_V2.DEFAULT }]]))
        await this.takeIn(cloud)
        return undefined
      }
      const step = cloud && !book.status ? planBook(book, cloud) : 'wait'
      if ((book.remoteEdit === '1' && !book.status) || step === 'clash' || step === 'remove') {
        if (cloud) await this.takeIn(cloud)
        return undefined
      }
      const { ownChanges } = book
      // Only what was changed here goes over what others have made of it. A removal that `wait` has passed over is undone.
      const news = step === 'wait' && cloud && !book.status && ownChanges ? { ...cloud, status: 0 } : undefined
      const isMovedThere = news && !ownChanges?.includes('parentFolderId')
      const folder = isMovedThere
        ? folders.getDirList().find((one) => one.cloudId && one.cloudId === news.parentFolderId)
        : folders.getDirById(book.localDirId)
      const parentFolderId = isMovedThere ? news.parentFolderId : folder?.cloudId || book.parentFolderId || '0'
      const place = { parentFolderId, ...(isMovedThere && { localDirId: folder?.localId ?? '0' }) }
      const merged = news && {
        ...underOwnChanges(book, news, Number(news.syncTime ?? 0)),
        ...latestUse(book, news),
        ...place,
        ...markOnceKnown(book, true),
      }
      // Stored first: what is changed while it goes up must not take back what others have changed.
      const written = merged && books.updateQuietly(new Map([[localId, merged]]))
      const stored = books.getById(localId) ?? book
      await written
      const current = withNewestPlace(stored, cloud)
      const sent = { ...withoutOwnChanges(current), userId: this.userId, sn: config.APP.APP_KEY, parentFolderId }
      const { data: answer } = await bookAPI.saveBook(sent)
      if (answer.code !== 200) return answer
      // What was changed while the answer came still has to go.
      const now = books.getById(localId)
      const { cloudId = book.cloudId, syncTime = book.syncTime ?? 0 } = answer.data ?? {}
      const settled = { ...asSent(current, Number(syncTime)), localActionV2: NOTE_ACTION_V2.DEFAULT }
      const taken =
        now === stored ? { ...answer.data, ...place, ...settled } : { cloudId, syncTime, ...markOnceKnown(now, true) }
      await books.updateQuietly(new Map([[localId, { ...taken, ...fields }]]))
      // Flushed at once, also in a bulk run: after a crash it would be uploaded again, over other devices' later edits.
      await flushStores()
      return answer
    })
  }

  /** The local id of the book, when it is on the shelf. */
  private async takeIn(listed: BookRecord): Promise<string | undefined> {
    const { bookService: books, bookDirService: folders } = this.context
    const cloud = completed(listed)
    const local = await this.findLocal(cloud)
    const step = planBook(local, cloud)
    if (step === 'create') return (await helper.createByRemote(cloud)).data
    if (!local || (local.status && step === 'skip')) return undefined
    const { localId } = local
    if (step === 'remove' && !(await books.isEditedHere(local))) {
      await books.removeByRemote(local)
      return undefined
    }
    if (step === 'clash')
      await books.updateQuietly(new Map([[localId, { remoteEdit: '1', remoteClashData: JSON.stringify(cloud) }]]))
    if (step === 'update') {
      const folder = folders.getDirList().find((one) => one.cloudId && one.cloudId === cloud.parentFolderId)
      const localDirId = folder?.localId ?? '0'
      await books.updateByRomoteLocalId(localId, { ...cloud, ...latestUse(local, cloud), localDirId })
    }
    return localId
  }

  /** By cloud id; a book whose first answer was lost has none yet and is known by its file. */
  private async findLocal({
    cloudId,
    fileUrl,
    syncTime = 0,
    lastModified,
  }: BookRecord): Promise<BookRecord | undefined> {
    const { bookService: books } = this.context
    const all = books.getAll(undefined, undefined, undefined, true)
    const own = all.filter((book) => book.cloudId === cloudId)
    const known = own.find((book) => !book.status) ?? own[0]
    if (known) return known
    const lost = fileUrl ? all.find((book) => !book.cloudId && book.fileUrl === fileUrl) : undefined
    if (!lost) return undefined
    // The cloud's version wins, unless the book has been changed here since.
    const isChanged = Number(lost.lastModified) > Number(lastModified)
    const ids = { cloudId, syncTime: syncTime - 1, ...markOnceKnown(lost, isChanged) }
    await books.updateQuietly(new Map([[lost.localId, ids]]))
    return books.getById(lost.localId)
  }

  private fail(msg: string): Result {
    this.context.sendSyncError({ msg, event: 'book' })
    return ResultUtils.error()
  }
}

/** Removals always go; a book whose file waits or has failed goes by itself. */
function isToSend(book: BookRecord): boolean {
  if (book.localActionV2 === NOTE_ACTION_V2.DELETE) return true
  return (
    book.localActionV2 === NOTE_ACTION_V2.UPDATE &&
    book.transferStatus !== BookStatus.Fail &&
    book.localEdit !== '1' &&
    !isWaitingForFile(book)
  )
}

/** A book that has got its cloud id is no longer new; runs leave new ones out. */
const markOnceKnown = (book: BookRecord | undefined, isChanged: boolean): Partial<BookRecord> =>
  book?.localActionV2 === NOTE_ACTION_V2.CREATE
    ? { localActionV2: isChanged ? NOTE_ACTION_V2.UPDATE : NOTE_ACTION_V2.DEFAULT }
    : {}

/** The book that was opened last comes first, on whichever computer that was. */
const latestUse = (local: BookRecord, cloud: BookRecord): Partial<BookRecord> =>
  Number(local.lastModified) > Number(cloud.lastModified ?? 0) ? { lastModified: local.lastModified } : {}

const hasFileToSend = ({ localActionV2, mode, transferStatus, fileLocalPath, fileUrl }: BookRecord): boolean =>
  localActionV2 !== NOTE_ACTION_V2.DELETE &&
  mode === FileMode.Upload &&
  transferStatus !== BookStatus.Success &&
  !!fileLocalPath &&
  !!fileUrl

/** A bought book has no file of its own in the cloud: the shelf's transfers name it so. */
function completed(cloud: BookRecord): BookRecord {
  const extension = cloud.extension || String(readInfoOf(cloud.bookReadInfo)?.extension ?? '')
  const isBought = !cloud.fileUrl && cloud.bookSource === BookType.Zevavuz
  return { ...cloud, extension, ...(isBought ? { objectName: `${cloud.bookId}_${Date.now()}.${extension}` } : {}) }
}
