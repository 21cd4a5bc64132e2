import { expect, test } from 'vitest'
import { normalizeShareModules, normalizeShareOptions, normalizeSharePageIndexes } from './share_options.ts'

const UNLIMITED = { days: 7, validDays: 7, needCode: 0, restricted: 1, timeLimit: 0 }

test.each([
  [
    { needCode: '1', days: 30 },
    { days: 30, validDays: 30, needCode: 1, restricted: 0, timeLimit: 1 },
  ],
  [{ days: 36500 }, { days: 36500, validDays: 36500, needCode: 0, restricted: 1, timeLimit: 0 }],
  [{ restricted: 1 }, { days: 7, validDays: 7, needCode: 1, restricted: 1, timeLimit: 1 }],
  [
    { restricted: '0', validDays: 'abc' },
    { days: 7, validDays: 7, needCode: 0, restricted: 0, timeLimit: 1 },
  ],
  [
    { pwd: ' 4711 ', timeLimit: 0 },
    { ...UNLIMITED, code: '4711', password: '4711', readPwd: '4711', pwd: '4711', accessCode: '4711' },
  ],
  [{ code: 4711 }, { days: 7, validDays: 7, needCode: 0, restricted: 1, timeLimit: 1 }],
])('a share with %j', (options, expected) => {
  expect(normalizeShareOptions(options)).toEqual(expected)
})

test.each([
  [{ pages: '3, 1, 3, -2, x, 2.7' }, '1,2,3'],
  [{ pageIndexs: [5, '0'] }, '0,5'],
  [{}, ''],
])('pages %j', (options, expected) => {
  expect(normalizeSharePageIndexes(options)).toBe(expected)
})

test.each([
  ['["a","b","a"]', '["a","b"]'],
  ['a, [b]', '["a","b"]'],
  ['[{"a":1}]', '[]'],
])('modules %s', (modules, expected) => {
  expect(normalizeShareModules({ modules })).toBe(expected)
})
