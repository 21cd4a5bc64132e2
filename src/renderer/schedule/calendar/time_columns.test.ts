import { expect, test } from 'vitest'
import { shiftDay, timeOn } from '../../../base/utils/local_days.ts'
import type { CalendarEntry } from './calendar_entries.ts'
import { fillDay } from './time_columns.ts'

const DAY = '2026-03-03'
/** "name from-to" in hours of the day; those of its neighbours are below 0 and above 24. */
function entry(text: string): CalendarEntry {
  const [title = '', hours = ''] = text.split(' ')
  const [start = 0, drawnEnd = 0] = hours.split('~').map((hour) => {
    const days = Math.floor(Number(hour) / 24)
    const minutes = (Number(hour) - days * 24) * 60
    return timeOn(shiftDay(DAY, days), `${Math.floor(minutes / 60)}:${minutes % 60}`)
  })
  return { title, start, drawnEnd } as CalendarEntry
}

test.each([
  ['neighbours in time have the whole width', 'a 9~10;b 10~11', 'a 9-10 0+100 b 10-11 0+100'],
  ['what overlaps shares it', 'a 9~12;b 10~11;c 11~12', 'a 9-12 0+50 b 10-11 50+50 c 11-12 50+50'],
  [
    'a chain shares it, and who stands beside it has the rest',
    'a 9~13;b 9~10;c 9~10;d 11~12',
    'a 9-13 0+33 b 9-10 33+33 d 11-12 33+67 c 9-10 67+33',
  ],
  ['an entry over midnight fills its part of the day', 'a -2~2;b 23~26', 'a 0-2 0+100 b 23-24 0+100'],
  ['what begins just before midnight does not reach below it', 'a 23.75~24', 'a 23.5-24 0+100'],
  [
    'links have room for their text, and never lie over each other',
    'a 9~12;b 9~12;c 9~12;d 9~9.5;e 9.75~10.25',
    'a 9-12 0+33 b 9-12 33+33 c 9-12 67+33 +de 9-10.75',
  ],
  [
    'what finds no column is grouped where it overlaps',
    'a 9~12;b 9~12;c 9~12;d 9~10;e 11~13;f 15~16',
    'a 9-12 0+33 f 15-16 0+100 b 9-12 33+33 c 9-12 67+33 +d 9-10 +e 11-13',
  ],
])('%s', (_case, given, expected) => {
  const { placed, hidden } = fillDay(DAY, given.split(';').map(entry), 3)
  const share = (part: number) => Math.round(part * 100)
  const shown = [
    ...placed.map((one) => `${one.entry.title} ${one.from / 60}-${one.to / 60} ${share(one.left)}+${share(one.width)}`),
    ...hidden.map(({ from, to, entries }) => `+${entries.map(({ title }) => title).join('')} ${from / 60}-${to / 60}`),
  ]
  expect(shown.join(' ')).toBe(expected)
})
