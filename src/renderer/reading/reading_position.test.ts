import { expect, test } from 'vitest'
import { bookByWords } from './plugins/word_progress.ts'
import { bookProgress, placeAtProgress } from './reading_position.ts'
import { toStyleValues } from './style_values.ts'
import type { RendererOptions } from './types.ts'

const options = (fields: Partial<RendererOptions>): RendererOptions => ({
  index: 0,
  total: 2,
  font_size: 1.2,
  readerStyle: {},
  fontFamilys: [],
  ...fields,
})
const files = { read: async () => new ArrayBuffer(0), address: String }
const byWords = (words: readonly number[]) =>
  options({
    total: words.length,
    progress_by_word_count: true,
    obj: { root_path: '', files, object: bookByWords(words, false) },
  })
const at = (index: number, pageIndex: number, pageCount?: number) => ({
  index,
  total: 2,
  pageIndex,
  ...(pageCount !== undefined && { pageCount }),
  wordCount: 0,
  catalogIndex: index,
  catalogTotal: 2,
})

test('the book counts by its words, in pages and in a scrolled column', () => {
  const book = byWords([40, 60])
  expect(bookProgress(at(1, 0.5), book)).toBeCloseTo(70)
  expect([0, 1, 2, 3].map((page) => bookProgress(at(1, page, 4), book))).toEqual([40, 70, 85, 100])
  expect(bookProgress(at(0, 0.5), book)).toBe(20)
  expect(bookProgress(at(0, 1, 2), book)).toBe(40)
  expect(bookProgress(at(0, 0, 0), book)).toBe(0)
  expect([0, 1, 2].map((chapter) => bookProgress(at(chapter, 0, 1), byWords([20, 50, 30])))).toEqual([0, 20, 100])
  expect([0, 1].map((picture) => bookProgress(at(picture, 0, 1), byWords([0, 0])))).toEqual([0, 100])
})

test('a percent of the book leads to the chapter and how far into it', () => {
  const book = byWords([40, 60])
  expect(placeAtProgress(70, book)).toEqual({ index: 1, percent: expect.closeTo(50, 4) })
  expect(placeAtProgress(100, book)).toEqual({ index: 1, percent: 100 })
  expect(placeAtProgress(0, book)).toEqual({ index: 0, page: 0 })
  expect(placeAtProgress(20, book)).toEqual({ index: 0, percent: expect.closeTo(50, 4) })
})

test('with pages counted in advance a percent leads to a page', () => {
  const pages = [3, 4, 3]
  const counted = options({
    use_auto_page_size: true,
    getTotalSize: () => 10,
    getChapterSize: () => pages.length,
    getChapterPageSize: (index) => pages[index] ?? 0,
  })
  expect(placeAtProgress(50, counted)).toEqual({ index: 1, page: 1 })
})

test('settings become values of the style sheet', () => {
  expect(toStyleValues('16', { fontSize: '16', fontSpace: '0.3', paragraphSpace: '0', pageSpace: '2' })).toEqual({
    fontSize: '16px',
    fontSpace: '4.8px',
    paragraphSpace: '0px',
    pageSpace: '0 60px',
  })
})
