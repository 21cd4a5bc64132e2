import { mkdtemp } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { beforeEach, expect, test } from 'vitest'
import type { ScheduleRecord } from '../../../../base/model/schedule_model.ts'
import { ScheduleRepo } from './schedule_repo.ts'
import { removeFolder } from '../../../../../dev/testing/remove_folder.ts'

let repo: ScheduleRepo
beforeEach(async () => {
  const folder = await mkdtemp(join(tmpdir(), 'schedule-'))
  repo = new ScheduleRepo({ userId: 'u1', cachePath: folder, booksPath: folder })
  await repo.open()
  return () => removeFolder(folder)
})

/** The 6th of March 2024 is a Wednesday. */
const at = (day: number, hours = 10, minutes = 0) => new Date(2024, 2, day, hours, minutes).getTime()
const MARCH = Array.from({ length: 31 }, (_, place) => `2024-03-${String(place + 1).padStart(2, '0')}`)
const HOUR = 3_600_000
const add = (fields: Partial<ScheduleRecord>) => {
  const times = { startTime: at(6), endTime: at(6, 11), startDay: at(6), endDay: at(6) }
  return repo.createScheduleLocal({ uuid: 'e', ...times, ...fields })
}

test.each<[string, Partial<ScheduleRecord>, number[], number[]]>([
  [
    'every Monday, Wednesday and Friday from a Wednesday on',
    { repeatDays: '1_3_5', repeatStartTime: at(6), repeatEndTime: 0 },
    [6, 8, 11, 13, 15, 18, 20, 22, 25, 27, 29],
    [6, 8, 11, 13, 15, 18, 20, 22, 25, 27, 29],
  ],
  [
    'Sundays from a Wednesday on, which is not marked, up to a Sunday',
    { repeatDays: '7', repeatStartTime: at(6), repeatEndTime: at(17) },
    [6, 10, 17],
    [10, 17],
  ],
  [
    'Wednesdays up to the midnight that begins a Wednesday',
    { repeatDays: '3', repeatStartTime: at(6), repeatEndTime: at(20, 0) },
    [6, 13, 20],
    [6, 13, 20],
  ],
  ['a repeat without a weekday', { repeatDays: '8', repeatStartTime: at(6), repeatEndTime: 0 }, [6], []],
  ['a repeat that ends before it begins', { repeatDays: '3', repeatStartTime: at(6), repeatEndTime: at(5) }, [], []],
  ['three days', { endTime: at(8), endDay: at(8) }, [6, 7, 8], [6, 7, 8]],
  [
    'three days, as a repeat that was taken back',
    { repeatDays: '', endTime: at(8), endDay: at(8) },
    [6, 7, 8],
    [6, 7, 8],
  ],
  ['a deleted event', { delFlag: 1 }, [], []],
])('%s', async (_case, fields, days, marked) => {
  await add(fields)
  const numbers = (list: string[]) =>
    list.filter((day) => day.startsWith('2024-03')).map((day) => Number(day.slice(-2)))
  expect(numbers(MARCH.filter((day) => repo.getDayAll(day).length))).toEqual(days)
  expect(numbers(repo.getScheduleDate())).toEqual(marked)
  expect(repo.getScheduleAllByRange(at(1, 0), at(32, 0))).toHaveLength(days.length)
})

const WEEKLY = { repeatDays: '3', repeatStartTime: at(6), repeatEndTime: at(20, 23) }
const ALL_DAY = { configTime: false, allDayAdvTime: -1900 }
test.each<[string, Partial<ScheduleRecord>, string[]]>([
  ['an hour before, on the evening before', { startTime: at(6, 0, 30), advanceTime: HOUR }, ['2024-03-05 23:30']],
  ['none', { advanceTime: -1 }, []],
  ['at each time of a series', { ...WEEKLY, advanceTime: 0 }, [6, 13, 20].map((day) => `2024-03-${day} 10:00`)],
  [
    'on the day before each whole day of a series',
    { ...WEEKLY, ...ALL_DAY, advanceTime: 15 * HOUR },
    [5, 12, 19].map((day) => `2024-03-${day} 19:00`),
  ],
])('a reminder %s', async (_case, fields, moments) => {
  await add({ hasScheduleTime: true, ...fields })
  const minutes = ['09:59', '10:00', '19:00', '19:01', '23:30']
  const due = MARCH.flatMap((day) =>
    minutes.filter((minute) => repo.getNeedRemindSchedule(day, minute).length).map((minute) => `${day} ${minute}`),
  )
  expect(due).toEqual(moments.map((moment) => moment.replace(/-(\d) /, '-0$1 ')))
})

test('changes find their event by uuid, else by id, and a deleted one is not deleted again', async () => {
  await repo.createScheduleByRomote({ id: 42, title: 'from the notebook', sn: 'nb', startDay: at(6), delFlag: 0 })
  expect(repo.getByUUid('42')).toMatchObject({ localActionV2: 0 })
  await repo.updateLocalSchedule({ id: 42, title: '', summary: 'its summary' })
  expect(repo.getById(42)).toMatchObject({ title: 'its summary', localActionV2: 2 })
  expect(await repo.deleteScheduleById(0, '42')).toMatchObject({ delFlag: 1, localActionV2: 3 })
  expect(await repo.deleteScheduleById(0, '42')).toBeUndefined()
})
