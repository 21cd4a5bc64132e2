import { expect, test } from 'vitest'
import type { ScheduleRecord } from '../../../base/model/schedule_model.ts'
import type { ThingsRecord } from '../../../base/model/things_model.ts'
import { planEventEdit, timeFields } from '../../../base/schedule/event_changes.ts'
import { normalizeEventPayload } from './event_payload.ts'
import { readEventUpdate } from './event_update.ts'
import { resolveNimbleTimeRange } from './nimble_query.ts'
import { normalizeAllDayAdvanceTimeToFrontendOption, normalizeEventAdvanceTimeToFrontendOption } from './reminders.ts'
import { normalizeThingPayload, normalizeThingUpdatePayload } from './task_payload.ts'
import { parseDateTimeValue } from './values.ts'

const MINUTE = 60_000
/** A local time in May 2024, whose first is a Wednesday. */
const may = (day: number, hour = 0, minute = 0) => new Date(2024, 4, day, hour, minute).getTime()

test.each([
  ['1714530600', 1_714_530_600_000],
  [1_714_530_600_123, 1_714_530_600_123],
  ['20240501', may(1)],
  [202405011030, may(1, 10, 30)],
  ['20241301', 20_241_301],
  [' 2024-05-01 10:30 ', may(1, 10, 30)],
  ['2024-05-01T10:30:00Z', Date.UTC(2024, 4, 1, 10, 30)],
  ['2024-05-01T10:30:00.5+0800', Date.UTC(2024, 4, 1, 2, 30, 0, 500)],
  ['2024/05/01 10:30', 0],
  ['2024-5-1 10:30', 0],
  ['2024-02-30', 0],
  [1e18, 0],
])('the time %j', (value, time) => {
  expect(parseDateTimeValue(value, '2024-05-09 09:00')).toBe(time)
})

test('reminders are rounded to what the pages offer', () => {
  const leads = [15, 900, '0:15', '1:00', 60, 86_400, 86_401, 450_000, -5].map(
    normalizeEventAdvanceTimeToFrontendOption,
  )
  expect(leads.map((lead) => lead / MINUTE)).toEqual([15, 15, 15, 30, 30, 30, 0, 5, 0])
  const codes = ['19:00', '-19:00', '08:30', '07:00', '24:00', 0, 9, -1].map(normalizeAllDayAdvanceTimeToFrontendOption)
  expect(codes).toEqual([900, -1900, 900, 800, 900, -1900, -1900, -1])
})

const QUARTER = { startTime: '2024-05-01 10:00', endTime: '2024-05-01 10:15' }

test.each<[object, object]>([
  [
    { startTime: '2024-05-01', endTime: '2024-05-01' },
    { endTime: may(2) - 1, configTime: false, hasScheduleTime: false, remindTime: may(1, 9) },
  ],
  [
    { startTime: '2024-05-01 00:00', endTime: '2024-05-01 23:59', allDayAdvTime: '-19:00' },
    { configTime: false, hasScheduleTime: true, advanceTime: 300 * MINUTE },
  ],
  [
    { title: '提前15分钟提醒开会', advanceTime: 15 },
    { endTime: may(1, 11), remindTime: may(1, 9, 45) },
  ],
  [{ title: '站会15分钟，提前15分钟提醒', advanceTime: 15 }, { endTime: may(1, 10, 15) }],
  [{ remindTime: -15 }, { advanceTime: 15 * MINUTE, hasScheduleTime: true }],
  [{ remindTime: '-0:10' }, { advanceTime: 10 * MINUTE }],
  [{ remindTime: '2024-05-01 09:59' }, { advanceTime: 0, remindTime: may(1, 10) }],
  [{ advanceTime: -1 }, { advanceTime: -1, remindTime: 0, hasScheduleTime: false }],
  [{ repeatDays: '1_3_5' }, { repeatStartTime: may(1, 10), repeatEndTime: may(1, 10, 15) }],
  [{ repeatDays: '3', repeatEndTime: 0 }, { repeatEndTime: 0 }],
  [{ repeatDays: '3', startTimeStr: '2024-04-30 22:00' }, { startTimeStr: '2024-05-01 10:00:00' }],
  [{ repeatDays: '3', repeatEndTime: '2024-05-15' }, { repeatEndTime: may(16) - 1 }],
  [
    { title: '签约', summary: '与林场', desc: '带合同' },
    { title: '签约', summary: '与林场', desc: '带合同' },
  ],
  [{ title: '签约' }, { title: '签约', summary: '签约', desc: '签约' }],
])('the event %j', (payload, event) => {
  expect(normalizeEventPayload({ ...QUARTER, ...payload })).toMatchObject(event)
})

const single = { id: 1, uuid: '1', delFlag: 0, ...normalizeEventPayload({ ...QUARTER, advanceTime: 15 }) }
const weekly = { ...single, repeatDays: '3', repeatStartTime: may(1, 10), repeatEndTime: null }
/** Without an update the stored event goes. */
const planEventUpdate = (stored: ScheduleRecord, payload: Record<string, unknown>) => ({
  update: undefined,
  ...planEventEdit(stored, readEventUpdate(stored, payload), 0),
})
/** In milliseconds, this reads like "YYYYMMDDHHmm". */
const IN_1990 = 631_101_010_000

test.each<[string, ScheduleRecord, Record<string, unknown>, object]>([
  [
    'a later start takes end and reminder along',
    single,
    { startTime: '2024-05-01 14:00', title: '' },
    { update: { endTime: may(1, 14, 15), remindTime: may(1, 13, 45) } },
  ],
  ['another day', single, { startTime: may(2, 8) }, { create: [{ startDay: may(2, 8) }], update: undefined }],
  [
    'only a new first day takes the times along',
    single,
    { startDay: '2024-05-03' },
    { create: [{ startTime: may(3, 10), endDay: may(3, 10, 15), remindTime: may(3, 9, 45) }] },
  ],
  [
    'a single event becomes a series',
    single,
    { repeatDays: '3' },
    { create: [{ repeatDays: '3' }], update: undefined },
  ],
  ['a new advance', single, { advanceTime: 5 }, { update: { remindTime: may(1, 9, 55) } }],
  [
    'a new advance for a series whose cloud answers texts',
    { ...weekly, ...({ remindTime: String(weekly.remindTime) } as object) },
    { advanceTime: 5 },
    { update: { remindTime: may(1, 9, 55) } },
  ],
  [
    'a lead for an event without a reminder',
    { ...single, advanceTime: -1, hasScheduleTime: false },
    { advanceTime: 5 },
    { update: { advanceTime: 5 * MINUTE, hasScheduleTime: true } },
  ],
  [
    'an old event',
    { ...single, startTime: IN_1990, endTime: IN_1990 + MINUTE },
    { startDay: '1990-01-01' },
    { create: [{ startTime: IN_1990 + 86_400_000 }] },
  ],
  [
    'a whole series',
    weekly,
    { startTime: may(8, 9), updateScope: 'all' },
    { create: [], update: { startTime: may(1, 9), endTime: may(1, 9, 15) } },
  ],
  [
    'from an occurrence on',
    weekly,
    { occurrenceDay: '2024-05-15', title: '续约' },
    { update: { repeatEndTime: may(15) - 1 }, create: [{ startTime: may(15, 10), repeatDays: '3' }] },
  ],
  [
    'one occurrence is moved by an hour',
    weekly,
    { occurrenceDay: '2024-05-15', startTime: '2024-05-15 11:00', updateScope: 'one' },
    {
      update: { repeatEndTime: may(15) - 1 },
      create: [{ startTime: may(15, 11) }, { startTime: may(22, 10), repeatDays: '3' }],
    },
  ],
  [
    'one occurrence ends later',
    weekly,
    { occurrenceDay: '2024-05-15', endTime: '2024-05-15 12:00', updateScope: 'one' },
    { create: [{ startTime: may(15, 10), endTime: may(15, 12) }, { endTime: may(22, 10, 15) }] },
  ],
  [
    'each occurrence ends later, from the day of one of them',
    weekly,
    { endTime: '2024-05-15 12:00', updateScope: 'all' },
    { update: { startTime: may(1, 10), endTime: may(1, 12) } },
  ],
  [
    'whole days of a series grow by one',
    { ...weekly, ...timeFields({ start: may(1), end: may(3) - 1 }), configTime: false },
    { endDay: '2024-05-10', updateScope: 'all' },
    { update: { startTime: may(1), endTime: may(4) - 1 } },
  ],
  [
    'one occurrence keeps its reminder',
    weekly,
    { occurrenceDay: '2024-05-15', desc: '带合同', updateScope: 'one' },
    { create: [{ remindTime: may(15, 9, 45) }, { remindTime: may(22, 9, 45) }] },
  ],
  [
    'a new name leaves the remark',
    { ...weekly, title: '签约', summary: '带合同', desc: '带合同' },
    { occurrenceDay: '2024-05-15', title: '续约' },
    { create: [{ title: '续约', summary: '带合同', desc: '带合同' }] },
  ],
  [
    "a new remark takes the old one's place",
    { ...single, title: '签约', summary: '带合同', desc: '带合同' },
    { desc: '带印章' },
    { update: { summary: '签约', desc: '带印章' } },
  ],
  [
    'a summary of its own stays beside it',
    { ...single, title: '签约', summary: '与林场', desc: '带合同' },
    { desc: '带印章' },
    { update: { summary: '与林场', desc: '带印章' } },
  ],
  [
    'the last occurrence goes to the next weekday',
    { ...weekly, repeatEndTime: may(15, 11) },
    { occurrenceDay: '20240515', startTime: '2024-05-16 09:00', updateScope: 'future' },
    { create: [{ repeatDays: '4', repeatStartTime: may(16, 9), repeatEndTime: may(17) - 1 }] },
  ],
])('an update: %s', (_case, stored, payload, plan) => {
  expect(planEventUpdate(stored, payload)).toMatchObject(plan)
})

test.each<[Record<string, unknown>, object]>([
  [{ expireTime: '2024-05-01' }, { configTime: false, advanceTime: -540 * MINUTE, hasScheduleTime: true }],
  [{ expireTime: '2024-05-01 18:00' }, { configTime: true, advanceTime: 5 * MINUTE, hasScheduleTime: true }],
  [
    { expireTime: '2024-05-01 18:00', advanceTime: -1 },
    { advanceTime: -1, hasScheduleTime: false },
  ],
  [
    { expireTime: '2024-05-01 20:00', configTime: false },
    { expireTime: may(1), advanceTime: -540 * MINUTE },
  ],
  [{ doneFlag: true }, { expireTime: undefined, advanceTime: -1, doneFlag: 1 }],
])('the new to-do %j', (payload, task) => {
  expect(normalizeThingPayload(payload)).toMatchObject(task)
})

const due = { expireTime: may(1, 18), configTime: true, advanceTime: 15 * MINUTE, allDayAdvTime: 800 } as ThingsRecord

test.each<[Record<string, unknown>, object]>([
  [{ title: '改名', doneFlag: '' }, { title: '改名' }],
  [{ remindTime: may(1, 17, 50) }, { advanceTime: 10 * MINUTE, hasScheduleTime: true }],
  [
    { advanceTime: 10, hasScheduleTime: false },
    { advanceTime: 10 * MINUTE, hasScheduleTime: true },
  ],
  [{ hasScheduleTime: 'false' }, { hasScheduleTime: false }],
  [{ configTime: false }, { configTime: false, expireTime: may(1) }],
  [{ allDayAdvTime: -900 }, { allDayAdvTime: -900 }],
  [
    { expireTime: '2024-05-02' },
    { expireTime: may(2), configTime: false, allDayAdvTime: 800, advanceTime: -480 * MINUTE, hasScheduleTime: true },
  ],
])('the to-do update %j', (payload, change) => {
  expect(normalizeThingUpdatePayload(payload, due)).toEqual(change)
})

test('the times and days of a follow-star query limit together', () => {
  const wholeDay = { start: may(1), end: may(2) - 1 }
  expect(resolveNimbleTimeRange({ startTime: '20240501', endTime: 20240501 })).toEqual(wholeDay)
  const afternoon = resolveNimbleTimeRange({ day: '2024-05-01', startTime: '2024-05-01 14:00' })
  expect(afternoon).toEqual({ ...wholeDay, start: may(1, 14) })
})

test.each<[string, () => unknown]>([
  ['结束时间必须晚于开始时间', () => planEventUpdate(single, { endTime: QUARTER.startTime })],
  ['结束时间必须晚于开始时间', () => planEventUpdate(single, { endDay: '2024-04-30' })],
  ['截止时间无效', () => normalizeThingUpdatePayload({ expireTime: 1e30 }, due)],
  ['日程需要有效的开始时间和结束时间', () => planEventUpdate(single, { startTime: '明天' })],
  ['需要提供occurrenceDay', () => planEventUpdate(weekly, { updateScope: 'future', occurrenceDay: '周三' })],
  ['截止时间无效', () => normalizeThingUpdatePayload({ expireTime: '2024/05/02' }, due)],
  ['提醒时间无效', () => normalizeThingUpdatePayload({ remindTime: '稍后' }, due)],
  ['必须先设置截止时间', () => normalizeThingUpdatePayload({ remindTime: may(1), expireTime: 0 }, due)],
  ['缺少关注星日期范围', () => resolveNimbleTimeRange({ startDay: '20240501' })],
  ['关注星时间参数endTime无效', () => resolveNimbleTimeRange({ endTime: '昨天' })],
])('refused with %s', (message, attempt) => {
  expect(attempt).toThrow(message)
})
