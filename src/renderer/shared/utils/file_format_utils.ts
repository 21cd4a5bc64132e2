const MB = 1_048_576
const KB = 1024

/** File extensions by the kinds that file pickers offer. */
const groups = {
  ppt: ['pptx', 'ppt', 'PPTX', 'PPT'],
  txt: ['txt', 'TXT'],
  excel: ['xlsx', 'xls', 'XLSX', 'XLS'],
  word: ['doc', 'docx', 'DOC', 'DOCX'],
  pdf: ['pdf', 'PDF'],
  epub: ['epub', 'EPUB'],
  mobi: ['mobi', 'MOBI'],
  jpg: ['jpg', 'JPG'],
  png: ['png', 'PNG'],
}

export default groups

/** The kinds of files that a picker offers, with their names. */
export const extData = [
  { text: 'WORD', value: groups.word },
  { text: 'PPT', value: groups.ppt },
  { text: 'EXCEL', value: groups.excel },
  { text: 'PDF', value: groups.pdf },
  { text: 'TXT', value: groups.txt },
  { text: 'MOBI', value: groups.mobi },
  { text: 'EPUB', value: groups.epub },
  { text: 'JPG', value: groups.jpg },
  { text: 'PNG', value: groups.png },
]

/** A size rounded up to whole KB or MB. */
export function filterSize(bytes: number): string {
  const size = Math.ceil(bytes / KB)
  return size > KB ? `${Math.ceil(size / KB)}MB` : `${size}KB`
}

/** A size with one decimal, cut to two before it is rounded, as transfer lists and file pickers show it. */
export function formatFileSize(bytes: number): string {
  if (bytes > MB) return `${oneDecimal(bytes / MB)}MB`
  if (bytes > KB) return `${oneDecimal(bytes / KB)}KB`
  return `${Math.trunc(bytes)}B`
}

export const transferSize = formatFileSize

const oneDecimal = (size: number): string => (Math.trunc(size * 100) / 100).toFixed(1)
