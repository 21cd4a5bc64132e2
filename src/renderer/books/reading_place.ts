/** How far the user has read, as the book's record keeps it. */
import config from '../../base/config.ts'
import { isRecord } from '../../base/is_record.ts'
import type { BookReadInfo, BookRecord, ReadingPlace } from '../../base/model/book_model.ts'
import { parseJsonOrObject } from '../../base/read_values.ts'
import storag from '../../base/utils/storage_utils.ts'

export interface ReadingProgress extends ReadingPlace {
  readonly totalPage?: number
  /** Percent of the whole book. */
  readonly progress?: number
}

/** 0 for the same place, above 0 where the first lies further on in the book. */
export const comparePlaces = (one: ReadingPlace, other: ReadingPlace): number =>
  one.index - other.index ||
  (one.readProgress ?? 0) - (other.readProgress ?? 0) ||
  (one.unlisted?.index ?? 0) - (other.unlisted?.index ?? 0) ||
  (one.unlisted?.percent ?? 0) - (other.unlisted?.percent ?? 0)

/** Where the book opens. */
export function readingPlace({ extension, bookReadInfo }: BookRecord): ReadingPlace {
  const info = parsed(bookReadInfo) ?? {}
  const isOwn = info['bookSource'] === 0
  if (extension.toLowerCase() === 'pdf')
    return { index: number((isOwn && parsed(info['pdfBookJson'])?.['curPage']) || info['curPage']) }
  const place = isOwn ? parsed(info['vexoBookJson']) : info
  const chapter = number(isOwn ? place?.['chapterIndex'] : place?.['readTextChapterId'])
  const percent = number(place?.['chapterPercent'])
  const unlisted = parsed(place?.['unlisted'])
  const isExact = JSON.stringify(unlisted?.['beside']) === JSON.stringify([chapter, percent])
  return {
    index: Math.max(0, chapter - 1),
    readProgress: Math.max(0, percent),
    ...(isExact && { unlisted: { index: number(unlisted?.['index']), percent: number(unlisted?.['percent']) } }),
  }
}

const number = (value: unknown): number => Number(value) || 0

/** The book's reading state after the report. Own files and books of the stores keep their place in other fields. */
export function placeOf(
  book: BookRecord,
  { index, totalPage = 0, readProgress = 0, progress = 0, unlisted }: ReadingProgress,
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
