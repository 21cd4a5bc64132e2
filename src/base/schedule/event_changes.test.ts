import { afterEach, describe, expect, test, vi } from 'vitest'
import type { ScheduleRecord } from '../model/schedule_model.ts'
import { endOfDay, localMinute, shiftDay, timeOn } from '../utils/local_days.ts'
import {
  type ChangeScope,
  type EventPlan,
  planEventDeletion,
  planEventEdit,
  remarkOf,
  timeFields,
} from './event_changes.ts'
import { reminderFields } from './reminders.ts'
import { occurrenceOn, repeatRuleLabel } from './repeat_rule.ts'
import { onDay } from './schedule_days.ts'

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

/** The records that a change leaves. */
function carriedOut(old: ScheduleRecord, plan: EventPlan | undefined): ScheduleRecord[] {
  if (!plan) throw new Error('refused')
  const kept = plan.update ? [{ ...old, ...plan.update }] : []
  return [...kept, ...plan.create.map((fields, place) => ({ ...fields, id: 2 + place, uuid: `b${place}`, delFlag: 0 }))]
}

/** Each occurrence that is left in March, as "date time". */
function left(old: ScheduleRecord, plan: EventPlan | undefined): string[] {
  const records = carriedOut(old, plan)
  return Array.from({ length: 31 }, (_, place) => place + 1).flatMap((date) =>
    records.filter(onDay(march(date))).map((one) => `${date} ${localMinute(occurrenceOn(one, march(date)).start)}`),
  )
}
const at = (time: string, ...dates: number[]) => dates.map((date) => `${date} ${time}`)

afterEach(() => vi.unstubAllEnvs())

describe.each(['Asia/Shanghai', 'America/New_York', 'Pacific/Kiritimati'])('in %s', (zone) => {
  test.each([
    ['the first one', 2, false, [7, 9, 14, 16]],
    ['one in the middle', 7, false, [2, 9, 14, 16]],
    ['the last one', 16, false, [2, 7, 9, 14]],
    ['all from the first', 2, true, []],
    ['all from a later one', 9, true, [2, 7]],
  ])('deleting %s of a series', (_case, date, withLater, dates) => {
    vi.stubEnv('TZ', zone)
    const plan = planEventDeletion(series(), march(date), withLater)
    expect(left(series(), plan)).toEqual(at('23:30', ...dates))
    for (const part of plan.create) {
      expect([part.title, remarkOf({ ...part, sn: '' })]).toEqual(['夜班', '带灯'])
      expect(part.endTime - part.startTime).toBe(3_600_000)
    }
  })

  test.each<[string, number, number, ChangeScope, string[]]>([
    ['its first day', 2, 2, 'future', at('09:00', 2, 7, 9, 14, 16)],
    ['a later day', 9, 9, 'future', [...at('23:30', 2, 7), ...at('09:00', 9, 14, 16)]],
    ['its first day, moved', 2, 8, 'one', ['7 23:30', '8 09:00', ...at('23:30', 9, 14, 16)]],
    ['a later day, moved to an earlier one', 14, 5, 'one', ['2 23:30', '5 09:00', ...at('23:30', 7, 9, 16)]],
    ['its last day, moved past its end', 16, 21, 'one', [...at('23:30', 2, 7, 9, 14), '21 09:00']],
  ])('editing a series on %s', (_case, date, newDate, scope, expected) => {
    vi.stubEnv('TZ', zone)
    const edit = { day: march(date), scope, fields: times(newDate, '09:00', '10:00') }
    expect(left(series(), planEventEdit(series(), edit, 0))).toEqual(expected)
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
])('a single event that gets %s', (_case, fields, isReplaced) => {
  const { create, update } = planEventEdit(single(), { fields, scope: 'future' }, 0) ?? {}
  expect([create?.length === 1, !update]).toEqual([isReplaced, isReplaced])
})

test.each([
  ['8', '不重复'],
  ['1_2_3_4_5', '工作日重复'],
  ['1_2_3_4_6', '每周一、二、三、四、六重复'],
  ['1_2_3_4_5_6_7', '每天重复'],
])('the rule %s reads %s', (rule, label) => {
  expect(repeatRuleLabel(rule)).toBe(label)
})
