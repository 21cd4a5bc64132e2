import { mkdtemp } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { ScheduleRepo } from '../../domains/schedule/repo/schedule_repo.ts'
import { ScheduleService } from '../../domains/schedule/service/schedule_service.ts'
import { normalizeEventPayload } from './event_payload.ts'
import { EventChanges } from './events.ts'
import { removeFolder } from '../../../../dev/testing/remove_folder.ts'

const OLD = 'old'

/** Stores new events, and fails to change the old one. */
class FailingSchedules extends ScheduleService {
  override updateSchedule = () => Promise.reject(new Error('disk full'))

  override deleteScheduleById(id: number, uuid?: string) {
    return uuid === OLD ? Promise.reject(new Error('disk full')) : super.deleteScheduleById(id, uuid)
  }
}

test.each([
  ['move', {}, { startTime: '2024-05-02 09:00' }],
  ['split', { repeatDays: '3', repeatEndTime: 0 }, { occurrenceDay: '2024-05-15' }],
])('a %s whose second write fails leaves the old event, and only that', async (_case, fields, change) => {
  const folder = await mkdtemp(join(tmpdir(), 'events-'))
  onTestFinished(() => removeFolder(folder))
  const repo = new ScheduleRepo({ userId: 'u1', cachePath: folder, booksPath: folder })
  await repo.open()
  const event = normalizeEventPayload({ startTime: '2024-05-01 10:00', endTime: '2024-05-01 11:00', ...fields })
  const old = await repo.createScheduleLocal({ id: 1, uuid: OLD, ...event })
  const update = new EventChanges(new FailingSchedules(repo)).updateEvent({ uuid: OLD, ...change })
  await expect(update).rejects.toThrow('disk full')
  expect(repo.getAllSchedule()).toEqual([old])
})
