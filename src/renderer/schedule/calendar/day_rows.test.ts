import { expect, test } from 'vitest'
import { shiftDay, timeOn } from '../../../base/utils/local_days.ts'
import type { CalendarEntry } from './calendar_entries.ts'
import { fillDays } from './day_rows.ts'

const MONDAY = '2026-03-02'
const days = Array.from({ length: 14 }, (_, place) => shiftDay(MONDAY, place))
/** "name first-last" by the place of its days. */
function entry(text: string): CalendarEntry {
  const [title = '', span = ''] = text.split(' ')
  const [first = 0, last = first] = span.split('-').map(Number)
  const day = shiftDay(MONDAY, first)
  return { title, day, drawnEnd: timeOn(shiftDay(MONDAY, last), '12:00') } as CalendarEntry
}

test.each([
  ['an entry stands below all that comes before it', 'a 0;b 0-2;c 2', 3, 'a 0:0 b 0:1x3 c 2:2'],
  ['what goes on in its row hides nobody below it', 'a 0;b 0-2;c 2', 2, 'a 0:0 b 0:1x2 b 2:0 c 2:1'],
  ['only what leaves a row empty is cut', 'a 0-2;b 0;c 0-1;d 1', 3, 'a 0:0x3 b 0:1 c 0:2 c 1:1 d 1:2'],
  ['one row too many gives its place to the link', 'a 0;b 0;c 0', 2, 'a 0:0 +2 0:1'],
  ['what just fits needs no link', 'a 0;b 0', 2, 'a 0:0 b 0:1'],
  ['a full day cuts only its own part out', 'a 1;b 1;c 0-2', 2, 'c 0:0 a 1:0 +2 1:1 c 2:0'],
  ['it goes on in the next week', 'a 5-8', 2, 'a 5:0x2 a 7:0x2'],
  ['a cell without room still counts', 'a 0;b 0', 0, '+2 0:0'],
])('%s', (_case, given, rows, expected) => {
  const cells = fillDays(days, given.split(';').map(entry), { rows, holdsLink: true })
  const shown = cells.flatMap(({ placed, hidden, linkRow }, place) => [
    ...placed.map((one) => `${one.entry.title} ${place}:${one.row}${one.days > 1 ? `x${one.days}` : ''}`),
    ...(hidden ? [`+${hidden} ${place}:${linkRow}`] : []),
  ])
  expect(shown.join(' ')).toBe(expected)
})
