import { expect, test } from 'vitest'
import { movePunctuation } from './transcript_punctuation.ts'
import { type WordsFile, formParagraphs, joinLines, marginsOf } from './words_layout.ts'

const NO_BOX = { top: 0, left: 0, right: 0, bottom: 0 }
const WIDE = marginsOf(1404)

/** Two written lines: a word that starts and ends somewhere, and one on the next line. */
const lines = (left: number, right: number, next: number, nextTop = 16): WordsFile => ({
  words: ['甲', ' ', '乙'],
  regions: [
    { top: 10, left, right, bottom: 15 },
    { top: 10, left: right, right, bottom: 15 },
    { top: nextTop, left: next, right: next + 5, bottom: 22 },
  ],
})

test.each([
  ['an indented line begins a paragraph', lines(3, 130, 20), WIDE, '甲\n\t乙'],
  ['a line that ends early ends one', lines(3, 100, 5), WIDE, '甲\n乙'],
  ['a full line goes on', lines(3, 130, 5), WIDE, '甲 乙'],
  ['a blank within a line stays', lines(3, 100, 20, 15), WIDE, '甲 乙'],
  ['the first line may be indented', lines(12, 130, 5), WIDE, '\t甲 乙'],
  ['another notebook has other margins', lines(3, 100, 5), marginsOf(1872), '甲 乙'],
])('%s', (_case, file, margins, text) => {
  const formed = formParagraphs(file, margins)
  expect(formed.words.join('')).toBe(text)
  expect(formed.regions.filter((_box, place) => formed.words[place] === '\t')).toEqual(
    text.includes('\t') ? [NO_BOX] : [],
  )
  expect(formed.regions).toHaveLength(formed.words.length)
  expect(formParagraphs(formed, margins)).toEqual(formed)
  // Once the notebook's width is known, paragraphs that were found without it are replaced.
  expect(formParagraphs(joinLines(formParagraphs(file, WIDE)), margins)).toEqual(formed)
})

test.each([
  [
    ['你好', '。再见', ' ，走 '],
    ['你好。', '再见，', '走 '],
  ],
  [
    [' 。开头', '！'],
    [' 。开头！', ''],
  ],
  [
    ['Good ', 'morning', ' ', 'everyone', '. Please', ' , sit'],
    ['Good ', 'morning', ' ', 'everyone.', ' Please,', ' sit'],
  ],
])('a sign at the start of a segment goes to the end of the one before, and blanks stay: %j', (said, moved) => {
  const segments = said.map((content, p) => ({ content, p }))
  expect(movePunctuation(segments)).toEqual(moved.map((content, p) => ({ content, p })))
})
