import { appEvent } from '../../../base/event/app_event.ts'
import { type BookRecord, BookStatus, FileMode } from '../../../base/model/book_model.ts'
import { bookLocalFileName, isOfficeFile } from '../../../base/book_file_name.ts'
import { bookFilePath, localFileOf } from '../../shared/bookshelf/book_files.ts'
import { reuploadEditedBook, startBookDownload } from '../../shared/bookshelf/book_transfers.ts'
import { bookById, changeBook, ensureBookNotes } from '../../shared/bookshelf/files_status.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { parsed, readingPlace } from '../reading_place.ts'
import { isOwnFile } from './book_state.ts'

export async function downloadBook(book: BookRecord): Promise<void> {
  if (isOwnFile(book)) await startBookDownload(book)
  else DoneMessage.info('暂不支持，请至墨屏本端阅读')
}

/** Tries the transfer that has failed again. */
export function retryTransfer(book: BookRecord): Promise<void> {
  DoneMessage.close() // it may tell of the failure
  return book.mode === FileMode.Download ? downloadBook(book) : reuploadEditedBook(book)
}

/** The book that the user has opened last, while its file is still on its way. */
let awaitedId = ''

appEvent.on('book-arrived', (localId) => {
  if (localId !== awaitedId) return
  awaitedId = ''
  const book = bookById(localId)
  const file = book && localFileOf(book)
  if (!file) return
  openBook(book, file).catch((error: unknown) => shell.logger.error('[bookshelf] not opened', localId, error))
})

/** Opens the book, once its file is here. */
export async function useBook(book: BookRecord): Promise<void> {
  awaitedId = book.localId
  ensureBookNotes(book.localId)
  const { mode, transferStatus } = book
  const isRunning = transferStatus === BookStatus.Start || transferStatus === BookStatus.Ongoing
  if (mode === FileMode.Download && isRunning) return DoneMessage.info('正在下载书籍，请稍候...')
  if (transferStatus === BookStatus.Wait || transferStatus === BookStatus.Fail) return retryTransfer(book)
  const file = localFileOf(book)
  if (!file) return downloadBook(book)
  awaitedId = ''
  await openBook(book, file)
}

export async function openBook(book: BookRecord, file: string): Promise<void> {
  const { localId, extension } = book
  const lastModified = Date.now()
  if (isOfficeFile(extension)) await openInSystem(await underOwnName(book, file))
  else shell.send('new_window', { name: 'reader', ...readerRequest(book, file) } as never)
  await coreApi.updateBook(localId, { lastModified })
  changeBook(localId, { lastModified })
}

async function openInSystem(path: string): Promise<void> {
  const failure = await shell.openPath(path)
  if (failure) DoneMessage.error(failure)
}

/** A renamed document's file takes the new name, unless a program has it open: that one would save under the old. */
async function underOwnName(book: BookRecord, file: string): Promise<string> {
  const { localId, name, fileUrl, extension } = book
  const target = bookFilePath(localId, bookLocalFileName(name, fileUrl, extension))
  if (target === file) return file
  const [folder, old] = [shell.dirname(file), shell.basename(file)]
  const locks = [`.~lock.${old}#`, `~$${old}`, `~$${old.slice(2)}`]
  if (locks.some((lock) => shell.existsSync(shell.cacheJoin([folder, lock])))) return file
  if (!shell.existsSync(target)) shell.renameSync(file, target)
  if (!shell.existsSync(target)) {
    shell.logger.error('Office 文档缓存名迁移失败，继续沿用旧路径', localId)
    return file
  }
  await coreApi.updateBook(localId, { fileLocalPath: target })
  changeBook(localId, { fileLocalPath: target })
  return target
}

/** What the reader's window gets: the file, and the place where the user stopped. */
export function readerRequest(book: BookRecord, file: string) {
  const { localId, cloudId, name: fileName, extension: type } = book
  const { bookSource, bookId } = parsed(book.bookReadInfo) ?? {}
  const start = { file, type, fileName, localId, cloudId, ...readingPlace(book) }
  if (type.toLowerCase() !== 'pdf') return { ...start, bookSource, bookId }
  const { bookMarkInfo } = parsed(book.bookMark) ?? {}
  return { ...start, ...(bookMarkInfo !== undefined && { bookMarkInfo }) }
}
