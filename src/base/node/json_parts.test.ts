import { expect, test } from 'vitest'
import { jsonParts } from './json_parts.ts'

const LONG = 'x'.repeat((1 << 20) - 1)

test.each([
  ['nothing', {}],
  ['fields of every kind', { a: undefined, b: 1, 'c"': 'x\n"\\', d: null, e: { f: [undefined, '一'] }, g: '' }],
  [
    'long texts, with signs on the border of two parts',
    { a: `${LONG}😀${'\ud83d'.repeat(3)}`, b: [], c: `${LONG}"\n` },
  ],
  ['a record with a long text', { a: 1, b: { c: `${LONG}一一`, d: undefined, e: [1] }, f: { g: {} } }],
])('%s', (_case, record) => {
  expect([...jsonParts(record)].join('') === JSON.stringify(record)).toBe(true)
})
