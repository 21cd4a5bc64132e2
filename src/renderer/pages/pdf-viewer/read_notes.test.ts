/*
 * Feeds `toNoteViews` records of several kinds, some of them broken, and checks which notes come
 * out, in what order and with which lines. The notes on page 2 overlap on purpose, so that the
 * rule of marking a line once shows.
 */
import { expect, test } from 'vitest'
import type { BookNoteRecord } from '../../../base/model/book_model.ts'
import { withoutImage } from '../../pdf/note_views.ts'
import { toNoteViews } from './read_notes.ts'

/**
 * The places differ only in `top`, so equal tops stand for the same line of the page.
 */
const rect = (top: number) => ({ left: 0.1, top, right: 0.9, bottom: top + 0.05 })
/**
 * The details are JSON text inside JSON text, as `readNoteInfo` is itself a string; the record
 * called torn breaks the inner one.
 */
const note = (noteCloudId: string, noteType: number, updateTime: number, privateData: object): BookNoteRecord => ({
  noteCloudId,
  bookCloudId: 'b',
  noteType,
  content: JSON.stringify({ readNoteInfo: JSON.stringify({ updateTime, privateData }) }),
  status: 0,
  localAction: 0,
})
const line = (top: number, str: string) => ({ rectF: rect(top), str })

test('notes come in the order of pages, newest first; a line is marked once, and nothing unreadable stops them', () => {
  const twice = [line(0.1, '一'), line(0.2, '二')]
  const shown = toNoteViews(
    [
      note('old', 0, 1, { readPage: 2, marker: '旧', textLineDatas: twice.slice(0, 1) }),
      note('wider', 0, 2, { readPage: 2, marker: '宽', textLineDatas: [...twice, line(0.3, '三')] }),
      note('new', 0, 3, { readPage: 2, marker: '新', textLineDatas: twice }),
      { ...note('torn', 0, 4, {}), content: '{"readNoteInfo":"{' },
      note('unknown', 9, 5, { readPage: 1 }),
      note('page', 5, 6, { readPage: 1, pageContent: '', pwImagePath: 'ink.png' }),
      note('extract', 2, 7, { readPage: 1, marker: '摘', textLineDatas: [], ulImagePath: ['../../x.png', 'a.png'] }),
    ],
    (name) => `file:///books/${name}`,
  )
  // The newest note takes its lines first: "new" gets both, "wider" keeps only its third, and
  // "old" has none left and is gone. A note that never had lines stays, as "extract" shows.
  expect(shown.map(({ id, title, textLineDatas }) => [id, title, textLineDatas?.length])).toEqual([
    ['extract', '摘', 0],
    ['page', '手写批注', undefined],
    ['new', '新', 2],
    ['wider', '宽', 1],
  ])
  // The name that climbs out of the folder is left out, and the other one is kept both bare and as
  // an address.
  expect(shown[0]).toMatchObject({ objectNames: ['a.png'], ulImagePath: ['file:///books/a.png'] })
  expect(shown[1]).toMatchObject({ pwImage: 'file:///books/ink.png' })
  // Removing by the bare name has to shorten both lists together.
  expect(shown[0] && withoutImage(shown[0], 'a.png')).toMatchObject({ objectNames: [], ulImagePath: [] })
})
