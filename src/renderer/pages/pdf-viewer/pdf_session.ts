/** The PDF of this window: opens it where the user stopped, and tells the shelf how far they read. */
import { fieldsOf } from '../../../base/is_record.ts'
import type { ShownDocument } from '../../pdf/page_globals.ts'
import { followViewer, loadNotes } from './book_notes.ts'

/** What the shelf sends with the request for this window. */
interface PdfOpenParams {
  readonly file: string
  readonly fileName?: string
  readonly type?: string
  /** The page to open, from 1; 0 when the book was never opened. */
  readonly index?: number
  readonly localId: string
  readonly cloudId?: string
  readonly bookMarkInfo?: unknown
}

const REPORT_MS = 5000

let book: PdfOpenParams | undefined
let viewer: ShownDocument | undefined
let reportedPage = 0

/** Has the page's address name the document; fulfilled when the notes are there that are drawn into it. */
export function openBook(params: PdfOpenParams): Promise<void> {
  book = params
  const { file, fileName = '', type = '', index = 0 } = params
  const named = { from: 'strivo', file, filename: fileName, type, ...(index && { readpage: index }) }
  const query = Object.entries(named).map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
  history.replaceState(null, '', `?${query.join('&')}`)
  if (fileName) document.title = fileName.replace(/\.pdf$/, '-墨笺笔记')
  globalThis.initStrivoEvent = (shown) => {
    viewer = shown
    reportedPage = shown.currentPageNumber
    followViewer(shown)
    setInterval(reportPlace, REPORT_MS)
    shell.on('notify_reader', (_record, notice) => {
      if (notice.event === 'read_on' && notice.data) shown.currentPageNumber = reportedPage = notice.data.index
    })
  }
  return loadNotes(params)
}

/** Nothing before the start page is on the screen, so that the saved place stays. */
export function reportPlace(): void {
  if (!viewer || !book) return
  const { currentPageNumber: index, pagesCount: totalPage } = viewer
  const progress = totalPage ? (index / totalPage) * 100 : 0
  const moved = index !== reportedPage
  const known = { index: reportedPage }
  reportedPage = index
  const { file, localId } = book
  const data = { file, index, totalPage, progress, localId, moved, known }
  shell.send('notify_main', { event: 'update_reader_info', data })
}

export const bookOf = (record: unknown): PdfOpenParams => fieldsOf(record) as unknown as PdfOpenParams
