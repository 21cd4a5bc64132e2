import { expect, test } from 'vitest'
import { compareObj, getLocation } from './common.ts'
import { formatDateRange, getNoteTypeIcon } from './common_utils.ts'
import { filterSize, formatFileSize } from './file_format_utils.ts'

test.each([
  [1024, '1024B', '1KB'],
  [1025, '1.0KB', '2KB'],
  [1536, '1.5KB', '2KB'],
  [1_048_576, '1024.0KB', '1024KB'],
  [1_048_577, '1.0MB', '2MB'],
  [1.25 * 1_048_576, '1.3MB', '2MB'],
])('%i bytes read as %s', (bytes, exact, rounded) => {
  expect([formatFileSize(bytes), filterSize(bytes)]).toEqual([exact, rounded])
})

test('names, dates, addresses and orders', () => {
  expect([getNoteTypeIcon('20'), getNoteTypeIcon('99'), getNoteTypeIcon(20)]).toEqual(['SVG_fusionIcon', '', ''])
  const days = [1, 5, 9].map((day) => new Date(2026, 2, day))
  expect(formatDateRange(days)).toBe('2026-03-01,2026-03-09')
  expect(formatDateRange(days.slice(0, 1))).toBe('2026-03-01')
  expect(getLocation('https://a.b:81/c?d#e')).toMatchObject({
    host: 'a.b:81',
    port: '81',
    pathname: '/c',
    search: '?d',
    hash: '#e',
  })
  expect(getLocation('mailto:a@b')).toBeUndefined()
  expect([{ n: '9' }, { n: 10 }, { n: '2' }].toSorted(compareObj('n')).map(({ n }) => n)).toEqual([10, '9', '2'])
})
