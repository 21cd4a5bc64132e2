import { afterEach, expect, test, vi } from 'vitest'
import type { ScheduleRecord } from '../model/schedule_model.ts'
import type { ThingsRecord } from '../model/things_model.ts'
import { localDay, localMinute, timeOn } from '../utils/local_days.ts'
import { dueOccurrence } from './due_reminders.ts'
import { withDateHere } from './due_dates.ts'
import { planEventEdit, timeFields } from './event_changes.ts'
import { reminderFields } from './reminders.ts'
import { occurrenceOn } from './repeat_rule.ts'
import { daysOf, onDay } from './schedule_days.ts'

afterEach(() => vi.unstubAllEnvs())

const march = Array.from({ length: 31 }, (_, place) => `2026-03-${String(place + 1).padStart(2, '0')}`)
const ZONES = ['UTC', 'Asia/Shanghai', 'America/New_York', 'Pacific/Auckland', 'Pacific/Honolulu']

function made(zone: string, day: string, from: string, to: string, more: object = {}): ScheduleRecord {
  vi.stubEnv('TZ', zone)
  const times = timeFields({ start: timeOn(day, from), end: timeOn(day, to) })
  return { id: 1, uuid: 'a', delFlag: 0, configTime: true, ...times, ...more }
}
const weekly = (event: ScheduleRecord, repeatDays: string) => ({
  ...event,
  repeatDays,
  repeatStartTime: event.startTime,
  repeatEndTime: timeOn('2026-03-20') - 1,
})

test.each([
  ['Asia/Shanghai', ['2026-03-03', '2026-03-04', '2026-03-11', '2026-03-18'], '03:00'],
  ['America/New_York', ['2026-03-02', '2026-03-03', '2026-03-10', '2026-03-17'], '15:00'],
])('Tuesdays at 19:00 UTC and the Monday of the first meeting, seen in %s', (zone, days, minute) => {
  // As a notebook leaves it, which names no zone.
  const { timeZone: _zone, ...series } = weekly(made('UTC', '2026-03-02', '19:00', '20:00'), '2')
  vi.stubEnv('TZ', zone)
  expect(march.filter((day) => onDay(day)(series))).toEqual(days)
  expect(daysOf(series)).toEqual(days.slice(1))
  const reminded = { ...series, hasScheduleTime: true, advanceTime: 0 }
  const [, , later = ''] = days
  expect(localMinute(dueOccurrence(reminded, later, minute)?.start ?? 0)).toBe(minute)
})

test.each(ZONES)(
  'whole days and dates from %s are the same everywhere, and so is the time of their reminder',
  (home) => {
    const day = made(home, '2026-03-10', '10:30', '11:30', { configTime: false })
    const event = { ...day, ...reminderFields(day.startTime, true, -1900) }
    const series = weekly(day, '2_5')
    const todo = { expireTime: timeOn('2026-03-10'), configTime: false } as ThingsRecord
    for (const zone of ZONES) {
      vi.stubEnv('TZ', zone)
      expect(march.filter((one) => onDay(one)(event))).toEqual(['2026-03-10'])
      expect(march.filter((one) => onDay(one)(series))).toEqual(['2026-03-10', '2026-03-13', '2026-03-17'])
      expect(dueOccurrence(event, '2026-03-09', '19:00')).toBeTruthy()
      expect(localDay(withDateHere(todo).expireTime ?? 0)).toBe('2026-03-10')
    }
  },
)

test('an event from home that is made weekly on a journey repeats on the weekday of that place', () => {
  const event = made('Asia/Shanghai', '2026-03-10', '10:00', '11:00')
  vi.stubEnv('TZ', 'America/New_York')
  const [fields] = planEventEdit(event, { fields: { repeatDays: '1' }, scope: 'all' }, 0)?.create ?? []
  const series = { ...event, ...fields }
  expect(march.filter((day) => onDay(day)(series))).toEqual(['2026-03-09', '2026-03-16', '2026-03-23', '2026-03-30'])
})

test('a weekly meeting that gets another weekday on a journey keeps its hour at home when the clocks change there', () => {
  const event = weekly(made('Asia/Shanghai', '2026-03-03', '10:00', '11:00'), '2')
  vi.stubEnv('TZ', 'America/New_York')
  const { update } = planEventEdit(event, { fields: { repeatDays: '2' }, scope: 'future' }, 0) ?? {}
  vi.stubEnv('TZ', 'Asia/Shanghai')
  const series = { ...event, ...update }
  const found = march.filter((day) => onDay(day)(series))
  expect(found.map((day) => `${day} ${localMinute(occurrenceOn(series, day).start)}`)).toEqual([
    '2026-03-04 10:00',
    '2026-03-11 10:00',
    '2026-03-18 10:00',
  ])
})
