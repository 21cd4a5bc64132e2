/** What the windows of open books tell the shelf: how far the user has read, and which cover the book has. */
import type { ReadingPlace } from '../../base/model/book_model.ts'
import type { NotifyMainMessage } from '../../base/page_notices.ts'
import { noticeKind } from '../../base/page_notices.ts'
import { ipcClient } from '../../base/ipc/ipc_client.ts'
import { bookFilePath } from '../shared/bookshelf/book_files.ts'
import { uploadBookThumb } from '../shared/bookshelf/book_transfers.ts'
import { changeBook, filesStatus, pushBooks } from '../shared/bookshelf/files_status.ts'
import { coreApi } from '../shared/clients/core_api.ts'
import { isFileHere } from '../shared/local_files.ts'
import { comparePlaces, placeOf, readingPlace, type ReadingProgress } from './reading_place.ts'

interface ReadingReport extends ReadingProgress {
  readonly localId: string
  /** The user has gone to another place in the book since the last report. */
  readonly moved?: boolean
  /** Where the window was opened, or what it reported last. */
  readonly known: ReadingPlace
}

/** Answers the requests of reader windows and stores what they report. */
export async function hearReaders(notice: NotifyMainMessage): Promise<void> {
  const { data, params } = notice as { data?: unknown; params?: unknown }
  const sent = (data ?? params ?? notice) as Record<string, unknown>
  const text = (name: string) => (typeof sent[name] === 'string' ? sent[name] : '')
  const localId = text('localId')
  const answer = (event: 'res_getBookNoteList' | 'res_deleteBookNote' | 'res_deleteBookNoteImg', res: unknown) =>
    shell.send('notify_reader', { event, localId, res } as never)
  switch (noticeKind(notice)) {
    case 'update_reader_info':
      return storeNext(sent as unknown as ReadingReport)
    case 'get_book_cover':
      return keepCover(text('file'), text('coverPath'))
    case 'getBookNoteList':
      return answer('res_getBookNoteList', await coreApi.getBookNoteList(text('bookCloudId')))
    case 'deleteBookNote':
      answer('res_deleteBookNote', await coreApi.deleteBookNote(text('noteCloudId')))
      return ipcClient.send('push_booknote', { cloudId: text('bookCloudId') })
    case 'deleteBookNoteImg':
      answer('res_deleteBookNoteImg', await coreApi.deleteBookNoteImg(text('noteCloudId'), text('objectName')))
      return ipcClient.send('push_booknote', { cloudId: text('bookCloudId') })
    default:
  }
}

let storing: Promise<void> = Promise.resolve()

/** One after the other, so that the last place stays. */
function storeNext(place: ReadingReport): Promise<void> {
  const stored = storing.then(() => storeReadingPlace(place))
  storing = stored.catch(() => undefined) // the caller hears of it
  return stored
}

/** Settled when every place that was reported is stored. */
export const readingPlacesStored = (): Promise<boolean> => storing.then(() => true)

/** Only the place is written, into the record as it is now: the page's own copy may be hours old. */
async function storeReadingPlace(report: ReadingReport): Promise<void> {
  if (!report.moved) return
  const { data: book } = await coreApi.getBook(report.localId)
  if (!book || book.status) return
  const stored = readingPlace(book)
  // another device has read on since the window knew the place
  if (comparePlaces(stored, report.known) && comparePlaces(stored, report) > 0)
    return shell.send('notify_reader', { event: 'read_on', localId: book.localId, data: stored })
  const changes = placeOf(book, report, Date.now())
  await coreApi.updateBook(book.localId, changes)
  changeBook(book.localId, changes)
  if (book.cloudId) pushBooks(book.localId)
}

/** The reader has found the cover of a book that has none yet. */
async function keepCover(file: string, coverPath: string): Promise<void> {
  const book = filesStatus.bookList.find(({ fileLocalPath }) => fileLocalPath === file)
  if (!book || book.thumbPath || !(await isFileHere(coverPath))) return
  const { localId, fileUrl } = book
  const stem = fileUrl.slice(0, fileUrl.length - shell.extname(fileUrl).length)
  const thumbPath = bookFilePath(localId, `${stem || localId}${shell.extname(coverPath)}`)
  await shell.copyFile(coverPath, thumbPath)
  await coreApi.updateBook(localId, { thumbPath })
  changeBook(localId, { thumbPath })
  await uploadBookThumb({ ...book, thumbPath })
}
