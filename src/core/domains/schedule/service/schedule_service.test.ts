import { mkdtemp } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { beforeEach, expect, test } from 'vitest'
import { removeFolder } from '../../../../../dev/testing/remove_folder.ts'
import { type EventChange, type EventEdit, remarkOf, timeFields } from '../../../../base/schedule/event_changes.ts'
import { NO_REMINDER, reminderFields } from '../../../../base/schedule/reminders.ts'
import { endOfDay, localMinute, shiftDay, timeOn } from '../../../../base/utils/local_days.ts'
import { type ScheduleChange, ScheduleRepo } from '../repo/schedule_repo.ts'
import { ScheduleService } from './schedule_service.ts'

const OLD = 'old'

class FailingRepo extends ScheduleRepo {
  isFull = false

  override replaceEvents(...change: Parameters<ScheduleRepo['replaceEvents']>) {
    return this.isFull ? Promise.reject(new Error('disk full')) : super.replaceEvents(...change)
  }
}

let repo: FailingRepo
let schedules: ScheduleService
let now = 0
beforeEach(async () => {
  const folder = await mkdtemp(join(tmpdir(), 'events-'))
  repo = new FailingRepo({ userId: 'u1', cachePath: folder, booksPath: folder })
  now = timeOn('2024-05-01')
  schedules = new ScheduleService(repo, () => now)
  await repo.open()
  return () => removeFolder(folder)
})

const times = (day: string) => timeFields({ start: timeOn(day, '10:00'), end: timeOn(day, '11:00') })
const add = (fields: ScheduleChange = {}) =>
  repo.createScheduleLocal({ id: 1, uuid: OLD, title: '会', ...times('2024-05-01'), ...fields })
const event = { id: 1, uuid: OLD }

test.each([
  ['move', {}, { fields: times('2024-05-02'), scope: 'all' }],
  ['split', { repeatDays: '3', repeatEndTime: 0 }, { fields: { title: '新会' }, day: '2024-05-15', scope: 'future' }],
] as const)('a %s that cannot be written leaves the old event, and only that', async (_case, fields, edit) => {
  const old = await add(fields)
  repo.isFull = true
  await expect(schedules.applyChange({ kind: 'edit', event, edit })).rejects.toThrow('disk full')
  expect(repo.getAllSchedule()).toEqual([old])
})

test('two moves at once leave one event', async () => {
  await add()
  const move = (day: string) =>
    schedules.applyChange({ kind: 'edit', event, edit: { fields: times(day), scope: 'all' } })
  const answers = await Promise.all([move('2024-05-02'), move('2024-05-03')])
  expect(answers.map(({ msg }) => msg)).toEqual(['成功', '成功'])
  expect(repo.getAllSchedule()).toMatchObject([times('2024-05-03')])
})

test("a new remark leaves the subject of a notebook's event alone", async () => {
  await repo.createScheduleByRomote({ ...event, sn: 'nb', summary: '夜班', delFlag: 0, ...times('2024-05-01') })
  const fields = { summary: '带灯', desc: '带灯' }
  await schedules.applyChange({ kind: 'edit', event, edit: { fields, scope: 'all' } })
  expect(repo.getByUUid(OLD)).toMatchObject({ title: '夜班', desc: '带灯', sn: 'nb' })
})

test.each([
  ['会', ''],
  ['带灯', '带灯'],
])('a tool that writes the subject into `summary` and "%s" into `desc` leaves "%s" as remark', async (desc, remark) => {
  const old = await add({ summary: '会', desc })
  await schedules.applyChange({ kind: 'edit', event, edit: { fields: { title: '新会' }, scope: 'all' } })
  expect([old ?? {}, repo.getByUUid(OLD) ?? {}].map(remarkOf)).toEqual([remark, remark])
})

/** The Wednesdays of May. */
const [first, second, third, fourth] = ['2024-05-01', '2024-05-08', '2024-05-15', '2024-05-22'] as const
const cancel = (day: string) => ({ kind: 'delete', event, deletion: { day, scope: 'one' } }) as const
const end = (day: string) => ({ kind: 'delete', event, deletion: { day, scope: 'future' } }) as const
const change = (day: string, fields: EventEdit['fields'], scope: EventEdit['scope'] = 'future') =>
  ({ kind: 'edit', event, edit: { day, fields, scope } }) as const
const move = (day: string, to: string, title = '会', following?: EventEdit['following']) =>
  ({ kind: 'edit', event, edit: { day, fields: { title, ...times(to) }, scope: 'one', following } }) as const
const rename = (day: string, title = '新会') => change(day, { title })

function shown(): string[] {
  const month = Array.from({ length: 31 }, (_, place) => place + 1)
  return month.flatMap((date) => repo.getDayAll(shiftDay(first, date - 1)).map(({ title }) => `${date} ${title}`))
}

/** Every change names the series as it was opened in the beginning. */
test.each<[string, EventChange[], string[]]>([
  ['an edit after a cancelled one', [cancel(second), rename(third)], ['1 会', '15 新会', '22 新会', '29 新会']],
  ['a deletion after a cancelled one', [cancel(second), cancel(third)], ['1 会', '22 会', '29 会']],
  [
    'an edit that reaches over a cancelled one',
    [cancel(third), rename(second)],
    ['1 会', '8 新会', '22 新会', '29 新会'],
  ],
  ['an end before a cancelled one', [cancel(third), end(second)], ['1 会']],
  ['an end from a day that is cancelled already', [cancel(third), end(third)], ['1 会', '8 会']],
  [
    'a name that a later part has lost',
    [rename(fourth, '大会'), rename(second)],
    ['1 会', '8 新会', '15 新会', '22 大会', '29 大会'],
  ],
  [
    'the end of one that was moved',
    [change(third, times('2024-05-16'), 'one'), cancel(third)],
    ['1 会', '8 会', '22 会', '29 会'],
  ],
  [
    'another weekday, over a cancelled one',
    [cancel(third), change(second, times('2024-05-09'))],
    ['1 会', '9 会', '23 会', '30 会'],
  ],
  [
    'other weekdays, over a cancelled one',
    [cancel(third), change(second, { repeatDays: '3_5' })],
    ['1 会', '8 会', '10 会', '17 会', '22 会', '24 会', '29 会', '31 会'],
  ],
  ['no repeat any more, over a cancelled one', [cancel(third), change(second, { repeatDays: '' })], ['1 会', '8 会']],
  [
    'other weekdays, from one that was moved',
    [move(second, '2024-05-09'), change(second, { repeatDays: '3_5' })],
    ['1 会', '9 会', '10 会', '15 会', '17 会', '22 会', '24 会', '29 会', '31 会'],
  ],
  [
    'another name, from one that was moved and renamed',
    [move(second, '2024-05-09', '大会'), rename(second)],
    ['1 会', '9 新会', '15 新会', '22 新会', '29 新会'],
  ],
  [
    'another name, from one that was moved, and renamed with all later ones',
    [move(second, '2024-05-09', '大会', { title: '大会' }), rename(second)],
    ['1 会', '9 新会', '15 新会', '22 新会', '29 新会'],
  ],
  [
    'another weekday, where it repeats no more',
    [change(second, { repeatDays: '' }), change(second, { repeatDays: '4' })],
    ['1 会', '9 会', '16 会', '23 会', '30 会'],
  ],
  [
    'another weekday, from one that was moved before others got another one, too',
    [move(second, '2024-05-09'), change(third, { repeatDays: '4' }), change(second, { repeatDays: '5' })],
    ['1 会', '9 会', '17 会', '24 会', '31 会'],
  ],
  [
    'no repeat any more, from one that was moved',
    [move(second, '2024-05-09'), change(second, { repeatDays: '' })],
    ['1 会', '9 会'],
  ],
  [
    'a deletion, after another weekday',
    [change(first, { repeatDays: '4' }), cancel(second)],
    ['2 会', '16 会', '23 会', '30 会'],
  ],
])('%s', async (_case, changes, expected) => {
  await add({ repeatDays: '3', repeatStartTime: times(first).startTime, repeatEndTime: 0 })
  for (const one of changes) expect(await schedules.applyChange(one)).toMatchObject({ code: 0 })
  expect(shown()).toEqual(expected)
})

test('a meeting that was moved and repeats from then on is a series of its own', async () => {
  await add({ repeatDays: '3', repeatEndTime: 0 })
  const { data: moved = event } = await schedules.applyChange(change(third, times('2024-05-16'), 'one'))
  await schedules.applyChange({ kind: 'edit', event: moved, edit: { fields: { repeatDays: '4' }, scope: 'all' } })
  expect(shown()).toEqual(['1 会', '8 会', '16 会', '22 会', '23 会', '29 会', '30 会'])
})

test('an event that is made weekly until a day ends there', async () => {
  await add()
  const fields = { repeatDays: '3', repeatEndTime: endOfDay(timeOn(third)) }
  await schedules.applyChange({ kind: 'edit', event, edit: { fields, scope: 'all' } })
  expect(shown()).toEqual(['1 会', '8 会', '15 会'])
})

test.each([
  [true, 900, 0],
  [false, 600_000, 900],
])(
  'a reminder from an old form leaves the hour, or the whole day, that an event has by now',
  async (hasHour, old, now) => {
    await add({ configTime: hasHour })
    const fields = reminderFields(times(first).startTime, hasHour, old)
    await schedules.applyChange({ kind: 'edit', event, edit: { fields, scope: 'all' } })
    expect(repo.getByUUid(OLD)).toMatchObject(reminderFields(times(first).startTime, !hasHour, now))
  },
)

test('a whole day from an old form leaves the new hour of a series alone, also behind a cancelled meeting', async () => {
  await add({ repeatDays: '3', repeatEndTime: 0, configTime: true })
  const shown = { start: times(first).startTime, end: times(first).endTime }
  const afternoon = timeFields({ start: timeOn(first, '14:00'), end: timeOn(first, '15:00') })
  for (const one of [cancel(third), change(first, afternoon)]) await schedules.applyChange(one)
  const fields = { ...times(first), ...reminderFields(times(first).startTime, true, 900) }
  await schedules.applyChange({ kind: 'edit', event, edit: { day: first, scope: 'future', shown, fields } })
  expect(repo.getAllSchedule().map((one) => [localMinute(one.startTime), one.configTime, one.advanceTime])).toEqual([
    ['14:00', false, 5 * 3_600_000],
    ['14:00', false, 5 * 3_600_000],
  ])
})

test.each([
  ['whole day', { configTime: false }],
  ['reminder', reminderFields(0, false, 300_000)],
])('a move by an old form leaves the %s that an event has by now', async (_case, newest) => {
  await add(newest)
  const { startTime: start, endTime: end } = times(first)
  const shown = { start, end, ...reminderFields(start, false, NO_REMINDER) }
  const fields = { ...times(second), ...reminderFields(times(second).startTime, false, NO_REMINDER) }
  await schedules.applyChange({ kind: 'edit', event, edit: { scope: 'one', shown, fields } })
  expect(repo.getAllSchedule()).toMatchObject([{ ...times(second), ...newest }])
})

test('the reminder of a whole day stays at its hour when the event gets another one', async () => {
  const fieldsAt = (hour: string) => {
    const start = timeOn(first, hour)
    return { ...timeFields({ start, end: timeOn(first, '23:00') }), ...reminderFields(start, true, 900) }
  }
  const { startTime: start, endTime: end, ...reminder } = fieldsAt('10:00')
  await add(fieldsAt('10:00'))
  const edit = { scope: 'one', shown: { start, end, ...reminder }, fields: fieldsAt('14:00') } as const
  await schedules.applyChange({ kind: 'edit', event, edit })
  expect(repo.getAllSchedule()).toMatchObject([fieldsAt('14:00')])
})

test('an event does not grow with each change of a tool, which names it by its whole record', async () => {
  await repo.createScheduleByRomote({ ...event, title: '会', delFlag: 0, ...times(first) })
  for (const fields of [{ title: '新会' }, { desc: '带灯' }, { title: '大会' }])
    await schedules.applyChange({ kind: 'edit', event: repo.getByUUid(OLD) ?? event, edit: { fields, scope: 'all' } })
  expect(repo.getByUUid(OLD)?.pendingChanges?.map((one) => one.change.event)).toEqual([event, event, event])
})

test('a meeting that is renamed right after its reminder is known to have reminded', async () => {
  await add({ repeatDays: '3', repeatEndTime: 0, hasScheduleTime: true, advanceTime: 0 })
  const due = () => schedules.getNeedRemindSchedule(second, '10:00').map(({ title, series }) => [title, series])
  const [[_title, series] = []] = due()
  await schedules.applyChange(rename(second))
  expect(due()).toEqual([['新会', series]])
})

test('a new rule holds from today on, once, although the opened part was over before', async () => {
  await add({ repeatDays: '3', repeatStartTime: times(first).startTime, repeatEndTime: 0 })
  await schedules.applyChange(cancel(third))
  now = timeOn('2024-05-28')
  await schedules.applyChange(change(second, { repeatDays: '4' }))
  expect(shown()).toEqual(['1 会', '8 会', '22 会', '30 会'])
})

test('a whole series goes from any of its parts, with a moved meeting, and nothing else of its name', async () => {
  await add({ repeatDays: '3', repeatEndTime: 0 })
  await add({ id: 2, uuid: 'other', repeatDays: '3', repeatEndTime: 0 })
  const moved = change(second, times('2024-05-09'), 'one')
  for (const one of [moved, cancel(third), rename(fourth)]) await schedules.applyChange(one)
  const opened = repo.getAllSchedule().find(({ title }) => title === '新会') ?? event
  await schedules.applyChange({ kind: 'delete', event: opened, deletion: { day: fourth, scope: 'all' } })
  expect(repo.getAllSchedule().map((one) => one.uuid)).toEqual(['other'])
})

test('an end reaches the later meetings of a calendar that an earlier version has cut', async () => {
  // It left the fourth block of a part's uuid to chance.
  const later = '01234567-89ab-8cde-a123-4d92456789ab'
  await add({ uuid: '01234567-89ab-8cde-8123-4d84456789ab', repeatDays: '3', repeatEndTime: endOfDay(timeOn(first)) })
  await add({ id: 2, uuid: later, repeatDays: '3', repeatEndTime: 0, ...times(third) })
  const opened = repo.getById(1) ?? event
  await schedules.applyChange({ kind: 'delete', event: opened, deletion: { day: first, scope: 'future' } })
  expect(shown()).toEqual([])
})
