import { expect, test } from 'vitest'
import { lunarLabels } from './lunar.ts'

test.each([
  [
    'a festival, the end of a lunar year and its first days',
    '2026-02-01',
    28,
    [1, 14, 16, 17, 18],
    '十四 廿七 除夕 春节 初二',
  ],
  ['a new lunar month, after one of 30 days', '2026-12-01', 31, [8, 9, 22, 31], '三十 初一 冬至节 廿三'],
  ['a festival before the lunar one of the same day', '2020-10-01', 31, [1, 2, 25], '国庆节 十六 重阳节'],
  ['a leap month follows its namesake', '2025-07-01', 31, [24, 25], '三十 初一'],
  ['beyond the converter', '12026-02-01', 28, [1, 28], ' '],
])('%s', (_case, month, days, places, labels) => {
  const all = lunarLabels(month, days)
  expect(all).toHaveLength(days)
  expect(places.map((place) => all[place - 1]).join(' ')).toBe(labels)
})
