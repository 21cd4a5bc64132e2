import { computed, shallowReactive } from 'vue'
import type { ScheduleRecord } from '../../base/model/schedule_model.ts'
import type { ThingsRecord } from '../../base/model/things_model.ts'
import { timeZoneHere } from '../../base/schedule/event_clock.ts'
import { daysBetween, localDay, middayOf, shiftDay, shiftMonth, timeOn, weekOf } from '../../base/utils/local_days.ts'
import { noteListState } from '../notes/state/list_values.ts'
import { coreApi } from '../shared/clients/core_api.ts'
import { DoneMessage } from '../shared/reset_message.ts'
import { loadAllTodos } from '../things/things_state.ts'
import { trackDateSwitch, trackViewSwitch } from './pc_analytics.ts'

export const CALENDAR_VIEWS = [
  { desc: '日', val: 'timeGridDay' },
  { desc: '周', val: 'timeGridWeek' },
  { desc: '月', val: 'dayGridMonth' },
] as const
type CalendarView = (typeof CALENDAR_VIEWS)[number]
export const MONTH_VIEW = CALENDAR_VIEWS[2]

/** Header, side pane and calendar all follow these values. Lists are replaced, never changed in place. */
export const calendarDataStatus = shallowReactive({
  /** Not older than a minute while the calendar is shown. */
  now: Date.now(),
  today: localDay(Date.now()),
  selectedDay: localDay(Date.now()),
  /** A day of the period that is shown. A month also shows days of its neighbours, and those can be selected. */
  shownDay: localDay(Date.now()),
  calendarView: MONTH_VIEW as CalendarView,
  calendarPane: 'calendar' as 'calendar' | 'report',
  /** How often events and to-dos have been read; the lists are replaced only when they have changed. */
  reads: 0,
  localSchedules: [] as readonly ScheduleRecord[],
  /** The to-dos that have a deadline. */
  periodDueTodos: [] as readonly ThingsRecord[],
  /** The stored report of the selected day or week. */
  reportInfo: undefined as { readonly html?: string | undefined } | undefined,
  /** There is something to report on: events or to-dos in the selected period or the next one. */
  reportHasMaterial: false,
  /** A report was asked for, but there is nothing to report on. */
  reportEmpty: false,
  daysWithEvents: new Set() as ReadonlySet<string>,
  showEvents: true,
  showTasks: true,
  showNotes: true,
})
const state = calendarDataStatus

/** The selected day, or its whole week in the week view. */
export const selectedRange = computed(() =>
  state.calendarView.val === 'timeGridWeek' ? weekOf(state.selectedDay) : [state.selectedDay],
)

/** The days on screen. A month has whole weeks. The list is replaced only when others are shown. */
export const shownDays = computed((before?: readonly string[]): readonly string[] => {
  const days = daysOfView(state.calendarView, state.shownDay)
  return before?.length === days.length && before[0] === days[0] ? before : days
})

function daysOfView({ val }: CalendarView, day: string): readonly string[] {
  if (val === 'timeGridDay') return [day]
  if (val === 'timeGridWeek') return weekOf(day)
  const [monday = day] = weekOf(shiftMonth(day, 0))
  const weeks = Math.ceil(daysBetween(monday, shiftMonth(day, 1)) / 7)
  return Array.from({ length: weeks * 7 }, (_, place) => shiftDay(monday, place))
}

/** The notes made in the selected period, oldest first. */
export const periodNotes = computed(() => {
  const [first = state.selectedDay] = selectedRange.value
  const [from, to] = [timeOn(first), timeOn(shiftDay(first, selectedRange.value.length))]
  return noteListState.noteList
    .filter(({ createTime = 0 }) => from <= createTime && createTime < to)
    .toSorted((a, b) => (a.createTime ?? 0) - (b.createTime ?? 0))
})

export const periodTitle = computed(() => {
  const { shownDay, calendarView } = state
  if (calendarView.val === 'dayGridMonth') return monthText(shownDay)
  const dayText = (day: string) => `${monthText(day)}${middayOf(day).getDate()}日`
  if (calendarView.val === 'timeGridDay') return dayText(shownDay)
  const [monday = shownDay] = weekOf(shownDay)
  const sunday = middayOf(shiftDay(monday, 6))
  return `${dayText(monday)}-${sunday.getDate() < 7 ? `${sunday.getMonth() + 1}月` : ''}${sunday.getDate()}日`
})

export const monthText = (day: string): string => `${middayOf(day).getFullYear()}年${middayOf(day).getMonth() + 1}月`

/** The selection was today's until midnight, and has not moved on yet. */
let isSelectionBehind = false

/** Selects a day that is on screen. */
export function setSelectedDay(day: string): void {
  isSelectionBehind = false
  Object.assign(state, { selectedDay: day, calendarPane: 'calendar' })
}

/** Somebody has clicked a day of the grid. */
export function chooseDay(day: string): void {
  setSelectedDay(day)
  trackDateSwitch('date_select', state.calendarView.val)
}

/** Selects a day and turns the calendar to it. */
export function selectDate(day: string): void {
  setSelectedDay(day)
  state.shownDay = day
}

export function changeView(view: CalendarView): void {
  trackViewSwitch(state.calendarView.val, view.val)
  state.calendarView = view
  selectDate(state.selectedDay)
}

export function turnPeriod(step: 1 | -1): void {
  const { shownDay, calendarView } = state
  if (calendarView.val === 'dayGridMonth') selectDate(shiftMonth(shownDay, step))
  else if (calendarView.val === 'timeGridDay') selectDate(shiftDay(shownDay, step))
  else selectDate(shiftDay(weekOf(shownDay)[0] ?? shownDay, 7 * step))
  trackDateSwitch(step < 0 ? 'prev_month' : 'next_month', calendarView.val)
}

export function goToToday(): void {
  selectDate(localDay(Date.now()))
  trackDateSwitch('today', state.calendarView.val)
}

/** After midnight a selection of today moves on with it, but not before its report is left: somebody may be writing there. */
export function rollToday(): void {
  const before = state.today
  state.now = Date.now()
  state.today = localDay(state.now)
  isSelectionBehind ||= state.today !== before && state.selectedDay === before
  if (isSelectionBehind && state.calendarPane === 'calendar') selectDate(state.today)
}

export function leaveReport(): void {
  state.calendarPane = 'calendar'
  rollToday()
}

/** Loads by their number: an answer may arrive after that of a later one. */
const loads = { asked: 0, shown: 0, timeZone: '' }

/** Reads events and to-dos again; what cannot be read stays as it was. */
export async function reloadCalendar(): Promise<void> {
  const own = (loads.asked += 1)
  const [events, days, todos] = await Promise.all([
    coreApi.getLocalScheduleList(),
    coreApi.getScheduleDate(),
    loadAllTodos(),
  ])
  if (own < loads.shown) return
  loads.shown = own
  // Equal events have other times in another time zone.
  const before = loads.timeZone === timeZoneHere() ? state : undefined
  loads.timeZone = timeZoneHere()
  if (events.code === 200 && events.data) state.localSchedules = keepEqual(before?.localSchedules, events.data)
  else DoneMessage.error(events.msg)
  if (days.code === 200 && days.data) state.daysWithEvents = new Set(days.data)
  const due = todos?.filter(({ expireTime }) => expireTime)
  if (due) state.periodDueTodos = keepEqual(before?.periodDueTodos, due)
  state.reads += 1
}

let readAhead: Promise<void> | undefined

/** On the way to the calendar: the core reads while the page is being built. */
export function readAheadOfCalendar(): void {
  readAhead = reloadCalendar()
}

/** What a calendar that is about to be shown waits for. */
export function readForCalendar(): Promise<void> {
  const read = readAhead ?? reloadCalendar()
  readAhead = undefined
  return read
}

/** Most syncs bring nothing new, and whatever follows a list would do its work again. */
function keepEqual<T>(old: readonly T[] = [], read: readonly T[]): readonly T[] {
  const isEqual =
    old.length === read.length && old.every((one, place) => JSON.stringify(one) === JSON.stringify(read[place]))
  return isEqual ? old : read
}
