import { afterEach, expect, test, vi } from 'vitest'
import { timeOn } from '../../base/utils/local_days.ts'
import { calendarDataStatus as state, leaveReport, rollToday, selectDate } from './calendar_state.ts'

afterEach(() => void vi.useRealTimers())

test.each([
  ['today is selected', '2026-12-31', 'calendar', '2027-01-01'],
  ['the report of today is open', '2026-12-31', 'report', '2026-12-31'],
  ['another day is selected', '2026-12-30', 'calendar', '2026-12-30'],
] as const)('at midnight, while %s', (_case, selected, calendarPane, after) => {
  vi.useFakeTimers({ now: timeOn('2026-12-31', '23:59') })
  rollToday()
  selectDate(selected)
  state.calendarPane = calendarPane
  vi.setSystemTime(timeOn('2027-01-01'))
  rollToday()
  expect(state).toMatchObject({ today: '2027-01-01', selectedDay: after, shownDay: after, calendarPane })
})

test('new events are not planned for yesterday once the report that was open at midnight is left', () => {
  vi.useFakeTimers({ now: timeOn('2026-12-31', '23:59') })
  rollToday()
  selectDate('2026-12-31')
  state.calendarPane = 'report'
  vi.setSystemTime(timeOn('2027-01-01'))
  rollToday()
  leaveReport()
  expect(state.selectedDay).toBe('2027-01-01')
  selectDate('2026-12-31')
  rollToday()
  expect(state.selectedDay).toBe('2026-12-31')
})
