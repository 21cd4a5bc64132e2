import { afterEach, describe, expect, test, vi } from 'vitest'
import type { ScheduleRecord } from '../model/schedule_model.ts'
import { endOfDay, localMinute, shiftDay, timeOn } from '../utils/local_days.ts'
import {
  type EventChange,
  RepeatDeleteScope,
  planEventDeletion,
  planEventEdit,
  remarkOf,
  timeFields,
} from './event_changes.ts'
import { reminderFields } from './reminders.ts'
import { occurrenceOn, repeatRuleLabel } from './repeat_rule.ts'
import { onDay } from './schedule_days.ts'

const [CURRENT, FUTURE, ALL] = RepeatDeleteScope
const march = (date: number) => shiftDay('2026-03-01', date - 1)
const times = (date: number, from: string, to: string) =>
  timeFields({ start: timeOn(march(date), from), end: timeOn(march(date), to) })
const single = (): ScheduleRecord => ({
  id: 1,
  uuid: 'a',
  delFlag: 0,
  sn: 'N10',
  summary: '夜班',
  desc: '带灯',
  ...times(2, '23:30', '24:30'),
})
/** Mondays and Saturdays past midnight: 2, 7, 9, 14 and 16 March. New York changes its clocks on the 8th. */
const series = (): ScheduleRecord => ({
  ...single(),
  repeatDays: '1_6',
  repeatStartTime: single().startTime,
  repeatEndTime: endOfDay(timeOn(march(16))),
})

/** Each occurrence that is left in March, as "date time". */
function left(old: ScheduleRecord, { create, update, remove }: EventChange): string[] {
  const records = [
    ...(remove ? [] : [update ?? old]),
    ...create.map((fields) => ({ ...fields, id: 2, uuid: 'b', delFlag: 0 })),
  ]
  return Array.from({ length: 31 }, (_, place) => place + 1).flatMap((date) =>
    records.filter(onDay(march(date))).map((one) => `${date} ${localMinute(occurrenceOn(one, march(date)).start)}`),
  )
}
const at = (time: string, ...dates: number[]) => dates.map((date) => `${date} ${time}`)

afterEach(() => vi.unstubAllEnvs())

describe.each(['Asia/Shanghai', 'America/New_York', 'Pacific/Kiritimati'])('in %s', (zone) => {
  test.each([
    ['the first one', 2, CURRENT, [7, 9, 14, 16]],
    ['one in the middle', 7, CURRENT, [2, 9, 14, 16]],
    ['the last one', 16, CURRENT, [2, 7, 9, 14]],
    ['all from the first', 2, FUTURE, []],
    ['all from a later one', 9, FUTURE, [2, 7]],
    ['all', 9, ALL, []],
  ])('deleting %s of a series', (_case, date, choice, dates) => {
    vi.stubEnv('TZ', zone)
    const change = planEventDeletion(series(), march(date), choice)
    expect(left(series(), change)).toEqual(at('23:30', ...dates))
    for (const part of change.create) {
      expect([part.title, remarkOf({ ...part, sn: '' })]).toEqual(['夜班', '带灯'])
      expect(part.endTime - part.startTime).toBe(3_600_000)
    }
  })

  test.each([
    ['its first day', 2, 2, at('09:00', 2, 7, 9, 14, 16)],
    ['a later day', 9, 9, [...at('23:30', 2, 7), ...at('09:00', 9, 14, 16)]],
    ['its first day, moved', 2, 7, at('09:00', 7, 9, 14, 16)],
    ['its last day, moved past its end', 16, 21, [...at('23:30', 2, 7, 9, 14), '21 09:00']],
  ])('editing a series on %s', (_case, date, newDate, expected) => {
    vi.stubEnv('TZ', zone)
    const change = planEventEdit(series(), march(date), { ...series(), ...times(newDate, '09:00', '10:00') })
    expect(left(series(), change)).toEqual(expected)
  })

  test.each([
    [900, '2026-03-08', '09:00'],
    [-1900, '2026-03-07', '19:00'],
  ])('all-day code %i reminds at its clock time', (code, day, time) => {
    vi.stubEnv('TZ', zone)
    const start = timeOn(march(8))
    expect(start - reminderFields(start, true, code).advanceTime).toBe(timeOn(day, time))
  })
})

test.each([
  ['other times', times(2, '09:00', '10:00'), false],
  ['another day', times(3, '09:00', '10:00'), true],
  ['a repeat', { repeatDays: '1' }, true],
])('a single event that gets %s', (_case, edit, isReplaced) => {
  const { create, update, remove } = planEventEdit(single(), march(2), { ...single(), ...edit })
  expect([create.length === 1, !!remove, !update]).toEqual([isReplaced, isReplaced, isReplaced])
})

test.each([
  ['8', '不重复'],
  ['1_2_3_4_5', '工作日重复'],
  ['1_2_3_4_6', '每周一、二、三、四、六重复'],
  ['1_2_3_4_5_6_7', '每天重复'],
])('the rule %s reads %s', (rule, label) => {
  expect(repeatRuleLabel(rule)).toBe(label)
})
