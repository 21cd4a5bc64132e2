import { expect, test } from 'vitest'
import { markRangesBackground, timeText } from './use_audio.ts'

test('times have hours only when there are some', () => {
  expect([65.9, 3725, 36_000].map(timeText)).toEqual(['01:05', '1:02:05', '10:00:00'])
})

test('marked ranges are sorted and clamped; empty ones are dropped', () => {
  const ranges = [
    { bg: 8000, ed: 99_000 },
    { bg: 5000, ed: 3000 },
    { bg: 1000, ed: 2000 },
  ]
  expect(markRangesBackground(ranges, 10).match(/\d+% \d+%/g)).toEqual(['10% 20%', '80% 100%'])
  expect(markRangesBackground(ranges, 0)).toBe('transparent')
})
