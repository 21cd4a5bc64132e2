/**
 * Weekly series: `repeatDays` holds the codes 1 (Monday) to 7, joined by "_". Its days are those of the place where it
 * was made; elsewhere an occurrence may begin on another one.
 */
import type { ScheduleRecord } from '../model/schedule_model.ts'
import { daysBetween, localDay, shiftDay, weekday } from '../utils/local_days.ts'
import { DAY_MS, HERE, clockOf, dayOfReading, isWholeDays } from './event_clock.ts'

export const WEEKDAY_NAMES = ['一', '二', '三', '四', '五', '六', '日'] as const

export interface Occurrence {
  readonly start: number
  readonly end: number
}

/** Stored records may also hold "8", which names no weekday. */
export const weekdaysOf = (repeatDays = ''): number[] =>
  repeatDays
    .split('_')
    .map(Number)
    .filter((code) => code >= 1 && code <= 7)

export const isRuleDay = (repeatDays = '', day: string): boolean => repeatDays.split('_').includes(String(weekday(day)))

export function shiftWeekdays(repeatDays = '', days: number): string {
  if (!days) return repeatDays
  const codes = weekdaysOf(repeatDays).map((code) => ((code + days + 13) % 7) + 1)
  return codes.toSorted((one, other) => one - other).join('_')
}

/** On one day of the week. */
export const isWeekly = ({ repeatDays }: Partial<ScheduleRecord>): boolean => weekdaysOf(repeatDays).length === 1

export function repeatRuleLabel(repeatDays: string | undefined): string {
  const codes = weekdaysOf(repeatDays)
  if (!codes.length) return '不重复'
  if (codes.length === 7) return '每天重复'
  if (codes.length === 5 && codes.every((code) => code <= 5)) return '工作日重复'
  return `每周${codes.map((code) => WEEKDAY_NAMES[code - 1]).join('、')}重复`
}

export const firstDayOf = (series: ScheduleRecord): string => ruleDay(series, series.repeatStartTime || series.startDay)

export const firstStartOf = (event: ScheduleRecord): number => occurrenceOn(event, firstDayOf(event)).start

const lastDayOf = (series: ScheduleRecord): string =>
  series.repeatEndTime ? ruleDay(series, series.repeatEndTime) : '9999'

/** The day on which an instant lies for the series. */
export const ruleDay = (series: ScheduleRecord, time: number): string => dayOfReading(clockOf(series).read(time))

/** By the clock of the event: elsewhere another hour alone may move it to another day. */
export function daysMoved(event: ScheduleRecord, from: number, to: number): number {
  const dayOf = (time: number) => (isWholeDays(event) ? localDay(time) : ruleDay(event, time))
  return daysBetween(dayOf(from), dayOf(to))
}

export const startOfRuleDay = (series: ScheduleRecord, day: string): number => clockOf(series).timeOf(Date.parse(day))

export const endOfRuleDay = (series: ScheduleRecord, day: string): number =>
  startOfRuleDay(series, shiftDay(day, 1)) - 1

/** The series' clock times on one of its days; it ends as many days later as its record does. */
export function occurrenceOn(
  series: ScheduleRecord,
  day: string,
  { timeOf } = isWholeDays(series) ? HERE : clockOf(series),
): Occurrence {
  const { read } = clockOf(series)
  const [start, end] = [read(series.startTime), read(series.endTime)]
  const moved = Date.parse(day) - Math.floor(start / DAY_MS) * DAY_MS
  return { start: timeOf(start + moved), end: timeOf(end + moved) }
}

export function nextRuleDay(repeatDays: string | undefined, after: string): string | undefined {
  return [1, 2, 3, 4, 5, 6, 7].map((days) => shiftDay(after, days)).find((day) => isRuleDay(repeatDays, day))
}

/** The first day counts, whatever its weekday. */
export function occursOn(series: ScheduleRecord, day: string): boolean {
  const first = firstDayOf(series)
  return day === first || (day > first && day <= lastDayOf(series) && isRuleDay(series.repeatDays, day))
}

/** The next day on which the series takes place. */
export function nextDayOf(series: ScheduleRecord, after: string): string | undefined {
  const first = firstDayOf(series)
  const next = after < first ? first : nextRuleDay(series.repeatDays, after)
  return next && next <= lastDayOf(series) ? next : undefined
}

/** Whether its days may differ from those that this computer's clock shows. */
export const isAbroad = (series: ScheduleRecord): boolean => !isWholeDays(series) && clockOf(series) !== HERE

/** The days of the series whose occurrences begin on a day here. */
export function ruleDaysOn(series: ScheduleRecord, day: string): string[] {
  if (!isAbroad(series)) return occursOn(series, day) ? [day] : []
  // Clocks can lie more than a day apart.
  const near = [-2, -1, 0, 1, 2].map((days) => shiftDay(day, days))
  return near.filter((one) => occursOn(series, one) && localDay(occurrenceOn(series, one).start) === day)
}
