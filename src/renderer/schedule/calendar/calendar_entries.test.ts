/*
 * Checks the order in which a day lists its entries, and when the first day of a series is drawn
 * although its weekday rule leaves that day out. Records are built from clock times on one fixed
 * day and handed to entriesBetween together with a chosen `now`, so the results do not depend on
 * when the tests run.
 */
import { expect, test } from 'vitest'
import type { StoredNote } from '../../../base/model/note_model.ts'
import type { ScheduleRecord } from '../../../base/model/schedule_model.ts'
import type { ThingsRecord } from '../../../base/model/things_model.ts'
import { timeFields } from '../../../base/schedule/event_changes.ts'
import { timeOn } from '../../../base/utils/local_days.ts'
import { entriesBetween } from './calendar_entries.ts'

/** A Wednesday. */
const DAY = '2026-03-04'
/**
 * `more` is spread last, so a case can override the times as well as the flags.
 */
const event = (title: string, from: string, to: string, more: Partial<ScheduleRecord> = {}): ScheduleRecord => {
  const times = timeFields({ start: timeOn(DAY, from), end: timeOn(DAY, to) })
  return { id: 1, uuid: title, delFlag: 0, title, configTime: true, ...times, ...more }
}
const todo = (title: string, time: string, configTime: boolean) =>
  ({ id: title, title, expireTime: timeOn(DAY, time), configTime }) as ThingsRecord

test('a day lists first what is not over, whole days before times, and then goes by start, end and title', () => {
  // At 12:00 only 早会 is over, as it ended at 09:00, so it comes last. 交稿 and 节日 have no time and
  // lead. The note of 07:00 is neither over nor a whole day and sorts by its start. At 14:00 the
  // to-do ends where it starts, ahead of A and B at 15:00 and 长会 at 16:00.
  const events = [
    event('早会', '08:00', '09:00'),
    event('长会', '14:00', '16:00'),
    event('节日', '10:00', '11:00', { configTime: false }),
    event('B', '14:00', '15:00'),
    event('A', '14:00', '15:00'),
  ]
  const todos = [todo('电话', '14:00', true), todo('交稿', '00:00', false)]
  const notes = [{ noteId: 'n', noteName: '随记', createTime: timeOn(DAY, '07:00') } as StoredNote]
  const entries = entriesBetween(DAY, DAY, { events, todos, notes }, timeOn(DAY, '12:00'))
  expect(entries.map(({ title }) => title)).toEqual(['交稿', '节日', '随记', '电话', 'A', 'B', '长会', '早会'])
})

// `today` becomes `now`, at 08:00. The Wednesday lies outside repeatDays '1', so it is drawn only
// once its midnight has passed and while the series still runs. '8' yields no weekdays, and then
// `now` does not matter.
test.each<[string, Partial<ScheduleRecord>, string, number]>([
  ['before that day', { repeatDays: '1' }, '2026-03-03', 0],
  ['from that day on', { repeatDays: '1' }, DAY, 1],
  ['once the series has ended', { repeatDays: '1', repeatEndTime: timeOn('2026-03-10') }, '2026-03-11', 0],
  ['of a repeat without weekdays', { repeatDays: '8' }, '2026-03-03', 1],
])('a first day outside the rule is drawn or not: %s', (_case, more, today, count) => {
  const series = event('会', '09:00', '10:00', { repeatStartTime: timeOn(DAY, '09:00'), repeatEndTime: 0, ...more })
  const records = { events: [series], todos: [], notes: [] }
  expect(entriesBetween(DAY, DAY, records, timeOn(today, '08:00'))).toHaveLength(count)
})
