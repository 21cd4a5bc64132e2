import { mkdtemp } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { beforeEach, expect, test } from 'vitest'
import { removeFolder } from '../../../../../dev/testing/remove_folder.ts'
import { timeFields } from '../../../../base/schedule/event_changes.ts'
import { timeOn } from '../../../../base/utils/local_days.ts'
import { type ScheduleChange, ScheduleRepo } from '../repo/schedule_repo.ts'
import { ScheduleService } from './schedule_service.ts'

const OLD = 'old'

/** Stores new events; what is there already cannot be changed while the disk is full. */
class FailingRepo extends ScheduleRepo {
  isFull = false

  override updateLocalSchedule(change: ScheduleChange) {
    return this.isFull ? Promise.reject(new Error('disk full')) : super.updateLocalSchedule(change)
  }

  override deleteScheduleById(id: number, uuid?: string) {
    return this.isFull && uuid === OLD ? Promise.reject(new Error('disk full')) : super.deleteScheduleById(id, uuid)
  }
}

let repo: FailingRepo
let schedules: ScheduleService
beforeEach(async () => {
  const folder = await mkdtemp(join(tmpdir(), 'events-'))
  repo = new FailingRepo({ userId: 'u1', cachePath: folder, booksPath: folder })
  schedules = new ScheduleService(repo)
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
] as const)('a %s whose second write fails leaves the old event, and only that', async (_case, fields, edit) => {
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
  expect(answers.map(({ msg }) => msg)).toEqual(['成功', '日程不存在'])
  expect(repo.getAllSchedule()).toMatchObject([times('2024-05-02')])
})

test("a new remark leaves the subject of a notebook's event alone", async () => {
  await repo.createScheduleByRomote({ ...event, sn: 'nb', summary: '夜班', delFlag: 0, ...times('2024-05-01') })
  const fields = { summary: '带灯', desc: '带灯' }
  await schedules.applyChange({ kind: 'edit', event, edit: { fields, scope: 'all' } })
  expect(repo.getByUUid(OLD)).toMatchObject({ title: '夜班', desc: '带灯', sn: 'nb' })
})

test('the whole series goes with the parts that changes have cut it into, and nothing else of its name', async () => {
  await add({ repeatDays: '3', repeatEndTime: 0 })
  await add({ id: 2, uuid: 'other', repeatDays: '3', repeatEndTime: 0 })
  await schedules.applyChange({ kind: 'delete', event, deletion: { day: '2024-05-15', scope: 'one' } })
  const newest = () => repo.getAllSchedule().toSorted((one, other) => other.startTime - one.startTime)[0] ?? event
  const edit = { fields: { title: '新会' }, day: '2024-06-05', scope: 'future' } as const
  await schedules.applyChange({ kind: 'edit', event: newest(), edit })
  expect(repo.getAllSchedule()).toHaveLength(4)
  await schedules.applyChange({ kind: 'delete', event: newest(), deletion: { day: '2024-06-12', scope: 'series' } })
  expect(repo.getAllSchedule().map(({ uuid }) => uuid)).toEqual(['other'])
})
