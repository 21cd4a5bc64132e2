/** What the shelf shows of a book. */
import { type BookRecord, BookStatus, BookType, FileMode } from '../../../base/model/book_model.ts'
import type { IconName } from '../../icons/ai_svg.ts'
import { isOfficeFile } from '../../../base/book_file_name.ts'

type BookState =
  | { readonly kind: 'failed'; readonly word: '上传' | '下载' }
  | { readonly kind: 'in-cloud' }
  | { readonly kind: 'only-on-notebook' }
  | { readonly kind: 'downloading' }
  | { readonly kind: 'conflict' }
  | { readonly kind: 'newer-in-cloud' }
  | { readonly kind: 'newer-here' }
  | { readonly kind: 'document' }
  | { readonly kind: 'reading'; readonly label: string }

/**
 * Decides whether a waiting book can be downloaded from the shelf and whether its menu offers
 * renaming.
 */
export const isOwnFile = ({ bookSource }: BookRecord): boolean =>
  bookSource === BookType.Local || bookSource === BookType.Office

/** Nothing for a record whose state is unknown. */
export function stateOf(book: BookRecord): BookState | undefined {
  const { mode, transferStatus } = book
  const isRunning = transferStatus === BookStatus.Start || transferStatus === BookStatus.Ongoing
  // Failure is tested before everything else, so edit marks on a failed transfer are not shown.
  // Any mode other than Download is worded as an upload.
  if (transferStatus === BookStatus.Fail) return { kind: 'failed', word: mode === FileMode.Download ? '下载' : '上传' }
  if (mode === FileMode.Download) {
    if (transferStatus === BookStatus.Wait) return { kind: isOwnFile(book) ? 'in-cloud' : 'only-on-notebook' }
    if (isRunning) return { kind: 'downloading' }
  }
  // Past this point the record is an upload in any remaining status, or a transfer of another mode
  // that succeeded.
  if (mode !== FileMode.Upload && transferStatus !== BookStatus.Success) return undefined
  // The marks count only when they equal the string '1', so '0' and a missing mark both mean
  // unedited. Both sides edited gives a conflict, which is why the remote mark is tested first and
  // the local one inside it.
  if (!isRunning) {
    const isEditedHere = book.localEdit === '1'
    if (book.remoteEdit === '1') return { kind: isEditedHere ? 'conflict' : 'newer-in-cloud' }
    if (isEditedHere) return { kind: 'newer-here' }
  }
  return isOfficeFile(book.extension) ? { kind: 'document' } : { kind: 'reading', label: readingLabel(book.progress) }
}

export function readingLabel(progress: unknown): string {
  // Progress may arrive as text or be missing; whatever is not a number counts as 0 and reads as
  // unread. 12.345 is shown as 12.3%, and just exactly 100 reads as finished.
  const percent = Number(progress) || 0
  if (!percent) return '未读'
  return percent === 100 ? '已读完' : `已读${percent.toFixed(1)}%`
}

const STORES: Readonly<Record<number, string>> = {
  [BookType.Zevavuz]: '霁砚',
  [BookType.Dangdang]: '当当',
  [BookType.Dj]: '京东',
}

/**
 * Sources without an entry in the table, own files among them, give an empty mark.
 */
export const storeMark = ({ bookSource }: BookRecord): string => STORES[bookSource] ?? ''

/**
 * Keyed by the first three letters of the lower-cased extension, so 'DOCX' and 'doc' share one
 * icon, while 'epub' becomes 'epu' and finds none.
 */
const ICONS: Readonly<Record<string, IconName>> = {
  ppt: 'SVG_drivePpt',
  doc: 'SVG_driveWord',
  xls: 'SVG_driveExcel',
  pdf: 'SVG_drivePdf',
}

/** The drawing of the file's kind; a book has none, it is bound under its name. */
export const kindIcon = ({ extension }: BookRecord): IconName | undefined => ICONS[extension.toLowerCase().slice(0, 3)]

/** The name without the ending that the record gives its file. */
export function stemOf({ name, extension }: Pick<BookRecord, 'name' | 'extension'>): string {
  // The comparison ignores case, so 'A.DOCX' with extension 'docx' gives 'A'. An empty extension
  // returns the name untouched; otherwise the ending would be a lone dot and cut a name that
  // finishes with one.
  const ending = `.${extension}`
  return extension && name.toLowerCase().endsWith(ending.toLowerCase()) ? name.slice(0, -ending.length) : name
}
