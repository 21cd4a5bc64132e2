import { Constants } from '../../../base/constants.ts'

/** What the shelf takes. */
export const ACCEPTED_EXTENSIONS: readonly string[] = [...Constants.ebookReg, ...Constants.officeReg]

/** The filter of the shelf: a book passes when its extension contains the value. */
export const BOOK_FILE_TYPES = [
  { label: '全部', value: 'all' },
  { label: 'WORD', value: 'doc' },
  { label: 'PDF', value: 'pdf' },
  { label: 'TXT', value: 'txt' },
  { label: 'EXCEL', value: 'xls' },
  { label: 'EPUB', value: 'epub' },
  { label: 'MOBI', value: 'mobi' },
  { label: 'PPT', value: 'ppt' },
  { label: 'AZW3', value: 'azw3' },
] as const
