import { expect, test } from 'vitest'
import { timeFields } from '../../../base/schedule/event_changes.ts'
import { timeOn } from '../../../base/utils/local_days.ts'
import { type EventForm, eventEditOf, eventFormOf, nextFullHour, timesOf } from './event_form.ts'

const day = '2026-03-09'
const times = timeFields({ start: timeOn('2026-03-02', '09:00'), end: timeOn('2026-03-02', '10:00') })
const event = { id: 1, uuid: 'a', delFlag: 0, title: '会', configTime: true, ...times, repeatDays: '1' }
const moved = { startDate: '2026-03-11', endDate: '2026-03-11' }
const newTimes = { startTimeStr: '2026-03-11 09:00:00', endTimeStr: '2026-03-11 10:00:00' }

test.each<[string, Partial<EventForm>, object]>([
  ['another date alone', moved, { scope: 'one', fields: newTimes, following: {} }],
  [
    'another date and title, which holds for the later ones, too',
    { ...moved, title: '新会' },
    { scope: 'one', fields: { title: '新会', ...newTimes }, following: { title: '新会' } },
  ],
  ['another title', { title: '新会' }, { scope: 'future', fields: { title: '新会' } }],
  [
    'another link',
    { links: [{ noteId: 'n1' }] },
    { scope: 'future', fields: { extInfo: '[{"noteId":"n1"}]' }, shownLinks: '[]' },
  ],
  ['other weekdays', { ...moved, repeatDays: '3' }, { scope: 'future', fields: { repeatDays: '3', ...newTimes } }],
])('an occurrence that gets %s', (_case, change, edit) => {
  const opened = eventFormOf({ mode: 'schedule_info', day, event })
  expect(eventEditOf({ ...opened, ...change }, opened, day)).toMatchObject({ day, ...edit })
})

test.each([
  ['today at 22:10', day, '22:10', '2026-03-09 23:00 2026-03-10 00:00'],
  ['today at 23:40', day, '23:40', '2026-03-10 00:00 2026-03-10 01:00'],
  ['another day at 23:40', '2026-03-12', '23:40', '2026-03-12 23:00 2026-03-13 00:00'],
])('the time proposed for %s', (_case, chosen, minute, expected) => {
  const { startDate, startTime, endDate, endTime } = timesOf(nextFullHour(chosen, timeOn(day, minute)))
  expect([startDate, startTime, endDate, endTime].join(' ')).toBe(expected)
})
