import { expect, test } from 'vitest'
import { parseQuery, stringifyQuery } from './query_text.ts'

test.each([
  [{ a: '甲 &=+', b: 1, c: true }, 'a=%E7%94%B2%20%26%3D%2B&b=1&c=true'],
  [{ ids: ['1', '2'], none: undefined, no: null, record: { a: 1 }, odd: NaN }, 'ids=1&ids=2&none=&no=&record=&odd='],
  [{ cut: '😀'.slice(0, 1) }, 'cut=%EF%BF%BD'],
  [{}, ''],
])('writes %j', (fields, text) => {
  expect(stringifyQuery(fields)).toBe(text)
})

test('reads back what it wrote, and a space written as +', () => {
  const fields = { text: '100% & "甲"=+?', list: ['1', '', '3'], empty: '', constructor: 'x' }
  expect(parseQuery(stringifyQuery(fields))).toEqual(fields)
  expect(parseQuery('a=b+c')).toEqual({ a: 'b c' })
})
