/** Weekly series: `repeatDays` holds the codes 1 (Monday) to 7, joined by "_". */
import type { ScheduleRecord } from '../model/schedule_model.ts'
import { localDay, middayOf, shiftDay, weekday } from '../utils/local_days.ts'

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

export const isRuleDay = (repeatDays: string | undefined, day: string): boolean =>
  weekdaysOf(repeatDays).includes(weekday(middayOf(day)))

export function repeatRuleLabel(repeatDays: string | undefined): string {
  const codes = weekdaysOf(repeatDays)
  if (!codes.length) return '不重复'
  if (codes.length === 7) return '每天重复'
  if (codes.length === 5 && codes.every((code) => code <= 5)) return '工作日重复'
  return `每周${codes.map((code) => WEEKDAY_NAMES[code - 1]).join('、')}重复`
}

export const firstDayOf = (series: ScheduleRecord): string => localDay(series.repeatStartTime || series.startDay)

/** The series' clock times on a day; it ends as many days later as its record does. */
export function occurrenceOn({ startTime, endTime }: ScheduleRecord, day: string): Occurrence {
  // A calendar asks for thousands of them at each turn, so nothing here passes through a text.
  const [firstStart, firstEnd] = [new Date(startTime), new Date(endTime)]
  const start = middayOf(day)
  const end = new Date(start)
  end.setDate(end.getDate() + Math.round((atMidday(firstEnd) - atMidday(firstStart)) / 86_400_000))
  return {
    start: start.setHours(firstStart.getHours(), firstStart.getMinutes(), 0, 0),
    end: end.setHours(firstEnd.getHours(), firstEnd.getMinutes(), 0, 0),
  }
}

const atMidday = (date: Date): number => new Date(date).setHours(12, 0, 0, 0)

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

const lastDayOf = ({ repeatEndTime }: ScheduleRecord): string => (repeatEndTime ? localDay(repeatEndTime) : '9999')
