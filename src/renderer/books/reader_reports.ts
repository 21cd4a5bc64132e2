/** What the windows of open books tell the shelf: how far the user has read, and which cover the book has. */
import config from '../../base/config.ts'
import { isRecord } from '../../base/is_record.ts'
import { parseJsonOrObject } from '../../base/read_values.ts'
import type { BookReadInfo, BookRecord } from '../../base/model/book_model.ts'
import type { NotifyMainMessage } from '../../base/page_notices.ts'
import { noticeKind } from '../../base/page_notices.ts'
import { ipcClient } from '../../base/ipc/ipc_client.ts'
import storag from '../../base/utils/storage_utils.ts'
import { bookFilePath } from '../shared/bookshelf/book_files.ts'
import { uploadBookThumb } from '../shared/bookshelf/book_transfers.ts'
import { changeBook, filesStatus, pushBooks } from '../shared/bookshelf/files_status.ts'
import { coreApi } from '../shared/clients/core_api.ts'
import { isFileHere } from '../shared/local_files.ts'

interface ReadingReport {
  readonly localId: string
  /** An e-book's chapter from 0, a PDF's page from 1. */
  readonly index: number
  readonly totalPage?: number
  /** Percent within the chapter. */
  readonly readProgress?: number
  /** Percent of the whole book. */
  readonly progress?: number
  /** The exact place, in a chapter that no entry of the catalogue names. */
  readonly unlisted?: { readonly index: number; readonly percent: number }
  /** The reader has turned a page, scrolled or jumped since the last report. */
  readonly moved?: boolean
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
export const readingPlacesStored = (): Promise<void> => storing

/** Only the place is written, into the record as it is now: the page's own copy may be hours old. */
async function storeReadingPlace(report: ReadingReport): Promise<void> {
  if (!report.moved) return
  const { data: book } = await coreApi.getBook(report.localId)
  if (!book || book.status) return
  const changes = placeOf(book, report, Date.now())
  await coreApi.updateBook(book.localId, changes)
  changeBook(book.localId, changes)
  if (book.cloudId) pushBooks(book.localId)
}

/** The book's reading state after the report. Own files and books of the stores keep their place in other fields. */
export function placeOf(
  book: BookRecord,
  { index, totalPage = 0, readProgress = 0, progress = 0, unlisted }: ReadingReport,
  now: number,
): { bookReadInfo: string; progress: number } {
  const stored = parsed(book.bookReadInfo)
  const info = stored ?? freshInfo(book)
  // other readers go to the entry; ours believes it only beside the place that it was stored with
  const exact = { unlisted: unlisted && { ...unlisted, beside: [index + 1, readProgress] } }
  const isPdf = book.extension.toLowerCase() === 'pdf'
  const place =
    info['bookSource'] === 0
      ? isPdf
        ? { pdfBookJson: JSON.stringify({ ...parsed(info['pdfBookJson']), curPage: index, totalPage }) }
        : {
            vexoBookJson: JSON.stringify({
              chapterOffset: 0,
              ...parsed(info['vexoBookJson']),
              chapterIndex: index + 1,
              chapterPercent: readProgress,
              ...exact,
            }),
          }
      : isPdf
        ? { curPage: index }
        : { readTextChapterId: index + 1, chapterPercent: readProgress, readTextChapterOffset: 0, ...exact }
  const changed = { ...info, ...place, readProgress: progress, sn: config.APP.APP_KEY, lastModified: now }
  return { bookReadInfo: JSON.stringify(changed), progress }
}

function freshInfo({ name, bookId, createTime, extension, fileSize, lastModified }: BookRecord): BookReadInfo {
  const engine = extension.toLowerCase() === 'pdf' ? 1 : 2
  const book = { bookName: name, bookId, createTime, extension, fileSize, lastModified }
  return { engine, ...book, readProgress: 0, userId: storag.getUserId(), curPage: 0 }
}

/** A record, also where it is stored as JSON text. */
export function parsed(value: unknown): BookReadInfo | undefined {
  const read = parseJsonOrObject(value)
  return isRecord(read) ? { ...read } : undefined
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
