import { expect, test } from 'vitest'
import { currentEntry, type OutlineEntry } from './outline.ts'

const entry = (title: string, page: number, top: number): OutlineEntry => ({ title, page, top, level: 0, dest: null })
const ENTRIES = [
  entry('一', 2, 700),
  entry('二', 4, 700),
  entry('二之一', 4, 600),
  entry('无处', 0, 0),
  entry('回到封面', 1, 0),
]

test.each([
  ['before the first one', 1, 800, undefined],
  ['a page that begins with a heading below its margin', 4, 800, '二'],
  ['a heading that was jumped to, with the next one close below it', 4, 700, '二'],
  ['the next one', 4, 600, '二之一'],
  ['a page without headings', 3, 500, '一'],
])('the catalogue marks where the reader is: %s', (_case, page, top, title) => {
  expect(ENTRIES[currentEntry(ENTRIES, page, top)]?.title).toBe(title)
})
