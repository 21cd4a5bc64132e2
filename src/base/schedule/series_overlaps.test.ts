import { expect, test } from 'vitest'
import { timeOn } from '../utils/local_days.ts'
import { timeFields } from './event_changes.ts'
import { planOverlaps } from './series_overlaps.ts'

/** On Mondays. */
function part(uuid: string, cutDay: string, day: string, lastDay = '') {
  const times = timeFields({ start: timeOn(day, '09:00'), end: timeOn(day, '10:00') })
  const repeat = { repeatDays: '1', repeatStartTime: times.startTime, repeatEndTime: lastDay ? timeOn(lastDay) : 0 }
  return { record: { id: 0, uuid, delFlag: 0, title: '会', ...times, ...repeat }, cutDay }
}

test.each(['a', 'z'])('of two parts that were cut off on one day the one with a cancelled time stays (%s)', (uuid) => {
  const first = part('first', '', '2026-03-02', '2026-03-08')
  const [whole, cancelled] = [part('m', '2026-03-09', '2026-03-09'), part(uuid, '2026-03-09', '2026-03-16')]
  expect(planOverlaps([cancelled, whole, first])).toEqual([{ record: whole.record, update: undefined }])
})
