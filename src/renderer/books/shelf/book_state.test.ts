/*
 * Checks the shelf's state and label rules, the naming of files on disk, and the round trip of a
 * reading place. Places are written with placeOf and read back through readerRequest, so a change
 * to the stored fields has to keep both sides in step.
 */
import { expect, test } from 'vitest'
import type { BookRecord } from '../../../base/model/book_model.ts'
import { bookLocalFileName } from '../../../base/book_file_name.ts'
import { placeOf } from '../reading_place.ts'
import { readingLabel, stateOf, stemOf } from './book_state.ts'
import { readerRequest } from './open_book.ts'

/**
 * The defaults describe an own book whose download succeeded, so each case names just the fields
 * in which it differs.
 */
const book = (fields: Partial<BookRecord>) =>
  ({
    localId: 'b',
    name: 'a.epub',
    extension: 'epub',
    bookSource: 1,
    mode: 1,
    transferStatus: 3,
    ...fields,
  }) as BookRecord
const report = (extension: string) => ({ name: `报告.${extension}`, extension })

// While an upload runs, edit marks are ignored: the file on its way up has localEdit '1' and still
// shows its reading label. Without a progress that label is the unread one.
test.each([
  ['a failed upload', { mode: 0, transferStatus: 4 }, { kind: 'failed', word: '上传' }],
  ['a book of a store', { transferStatus: 0, bookSource: 2 }, { kind: 'only-on-notebook' }],
  ['an own book without its file', { transferStatus: 0 }, { kind: 'in-cloud' }],
  ['a download', { transferStatus: 2 }, { kind: 'downloading' }],
  ['an upload', { mode: 0, transferStatus: 2, progress: 12.345 }, { kind: 'reading', label: '已读12.3%' }],
  ['an edited file on its way up', { mode: 0, transferStatus: 2, localEdit: '1' }, { kind: 'reading', label: '未读' }],
  ['two new files', { localEdit: '1', remoteEdit: '1' }, { kind: 'conflict' }],
  ['a new file in the cloud', { remoteEdit: '1', localEdit: '0' }, { kind: 'newer-in-cloud' }],
  ['a new file here', { localEdit: '1' }, { kind: 'newer-here' }],
  ['a document', { extension: 'DOCX' }, { kind: 'document' }],
] as const)('%s', (_case, fields, state) => expect(stateOf(book(fields))).toEqual(state))

test.each([
  ['0', '未读'],
  [100, '已读完'],
  [37.5, '已读37.5%'],
])('%j percent read', (progress, label) => expect(readingLabel(progress)).toBe(label))

// Just one ending is cut, so 'a.docx.docx' keeps its inner one, and a name without the ending
// stays whole.
test.each([
  [report('docx'), '报告'],
  [{ name: 'a.docx.docx', extension: 'docx' }, 'a.docx'],
  [{ name: '没有结尾', extension: 'docx' }, '没有结尾'],
])('the name field of %j offers %j', (named, stem) => expect(stemOf(named)).toBe(stem))

// Slashes and the character that reverses text direction become underscores; the latter could make
// a name display with a false ending. An empty name and an epub take the stored file name instead,
// and a long name is shortened before its ending so that the ending survives.
test.each([
  [' 报告.docx ', 'docx', '报告.docx'],
  ['没有结尾', 'docx', '没有结尾.docx'],
  ['../../a/b.docx', 'docx', '.._.._a_b.docx'],
  ['a\u202Efdp.docx', 'docx', 'a_fdp.docx'],
  ['', 'docx', 'md5_1.docx'],
  ['书.epub', 'epub', 'md5_1.epub'],
  [`${'字'.repeat(200)}.docx`, 'docx', `${'字'.repeat(78)}.docx`],
])('%j of the kind %s lies on disk as %j', (name, extension, file) =>
  expect(bookLocalFileName(name, `md5_1.${extension}`, extension)).toBe(file),
)

test('a place is stored where its kind of book keeps it, and opens there again', () => {
  const own = { bookReadInfo: JSON.stringify({ bookSource: 0, curPage: 3 }) }
  const pdf = book({ ...own, extension: 'pdf' })
  const read = placeOf(pdf, { index: 12, totalPage: 40, progress: 30 }, 5)
  expect(read.progress).toBe(30)
  // The page goes into the nested JSON, while the outer curPage keeps its old 3. Reading must
  // therefore prefer the nested value to return 12.
  expect(JSON.parse(read.bookReadInfo)).toMatchObject({
    pdfBookJson: '{"curPage":12,"totalPage":40}',
    lastModified: 5,
    curPage: 3,
  })
  expect(readerRequest({ ...pdf, ...read }, 'f').index).toBe(12)

  const epub = placeOf(book(own), { index: 4, readProgress: 60 }, 5)
  expect(readerRequest(book(epub), 'f')).toMatchObject({ index: 4, readProgress: 60, bookSource: 0 })
  const unlisted = { index: 7, percent: 30 }
  // The unlisted entry is stored beside chapter 5 and percent 100, and is returned because both
  // still match on reading.
  const between = placeOf(book(own), { index: 4, readProgress: 100, unlisted }, 5)
  expect(readerRequest(book(between), 'f')).toMatchObject({ index: 4, readProgress: 100, unlisted })
  // This record has no reading info, so a fresh one is made. It carries no bookSource of 0, so
  // index 0 is stored as chapter 1 in the outer fields and comes back as 0.
  const bought = placeOf(book({}), { index: 0 }, 5)
  expect(JSON.parse(bought.bookReadInfo)).toMatchObject({ readTextChapterId: 1 })
  expect(readerRequest(book(bought), 'f').index).toBe(0)
})
