import { expect, test } from 'vitest'
import { escapeKeyword, typedKeyword } from './search_keyword.ts'

test.each(['c++', 'a<b', '(1) x*y-z?', String.raw`\n`, '[x]'])('%s is found again in its escaped form', (keyword) => {
  expect(typedKeyword(escapeKeyword(keyword))).toBe(keyword)
})
