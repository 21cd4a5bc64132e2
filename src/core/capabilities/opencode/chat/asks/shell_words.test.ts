import { expect, test } from 'vitest'
import { SHELL_WORD, unquote } from './shell_words.ts'

const WORD = new RegExp(`^${SHELL_WORD}$`, 'u')

test.each([
  [String.raw`"C:\Users\南枝\周 报.docx"`, String.raw`C:\Users\南枝\周 报.docx`],
  ["'/a b/$x.docx'", '/a b/$x.docx'],
  ['/报告-10-00.docx', '/报告-10-00.docx'],
])('%s is the word %s', (word, text) => {
  expect([WORD.test(word), unquote(word)]).toEqual([true, text])
})

test.each([
  '"$(rm x)"',
  '"`rm x`"',
  String.raw`"a\"; rm x; \""`,
  String.raw`"a\\"`,
  String.raw`"a\"`,
  'a;b',
  'a b',
  '~/a',
  '*',
])('%s holds more than a word', (word) => {
  expect(WORD.test(word)).toBe(false)
})
