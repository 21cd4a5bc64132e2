/** On which days events fall. Records never change, so what follows from one is worked out once. */
import type { ScheduleRecord } from '../model/schedule_model.ts'
import { addDays, localDay, middayOf, weekday } from '../utils/local_days.ts'

const DAY_MS = 86_400_000
/** How far the list of days follows a repeat without end. */
const OPEN_REPEAT_DAYS = 730

interface Span {
  /** The day under which the event is filed. */
  readonly start: string
  readonly first: string
  readonly last: string
  /** The weekdays of a repeating event. */
  readonly weekdays?: string
  /** Ends before it begins. */
  readonly isOver?: boolean
}

const spans = new WeakMap<ScheduleRecord, Span>()
const listed = new WeakMap<ScheduleRecord, readonly string[]>()

export const isRepeating = (record: Partial<ScheduleRecord>): boolean => record.repeatDays !== undefined

export const startDayOf = (record: ScheduleRecord): string => spanOf(record).start

/** Where the cloud keeps a single event, whatever time zone this computer has come to since. */
export const cloudDayOf = (record: ScheduleRecord): string => record.cloudDay ?? startDayOf(record)

/** The events of a day. */
export function onDay(day: string): (record: ScheduleRecord) => boolean {
  const number = String(weekday(middayOf(day)))
  return (record) => {
    if (record.delFlag !== 0) return false
    const { first, last, weekdays, isOver } = spanOf(record)
    if (weekdays) return (day === first && !isOver) || (first <= day && day <= last && weekdays.includes(number))
    return first <= day && day <= last
  }
}

/** What can fall on any of these days. */
export function isBetween(from: string, to: string): (record: ScheduleRecord) => boolean {
  return (record) => {
    const { first, last } = spanOf(record)
    return first <= to && from <= last
  }
}

/** The days that the calendar marks for an event. */
export function daysOf(record: ScheduleRecord): readonly string[] {
  let days = listed.get(record)
  if (!days) {
    days = record.repeatDays ? repeatedDays(record, record.repeatDays) : [...plainDays(record)]
    listed.set(record, days)
  }
  return days
}

function spanOf(record: ScheduleRecord): Span {
  const known = spans.get(record)
  if (known) return known
  const start = localDay(record.startDay)
  const { repeatDays, repeatStartTime = 0, repeatEndTime } = record
  const span: Span = repeatDays
    ? {
        start,
        first: localDay(repeatStartTime),
        last: repeatEndTime ? localDay(repeatEndTime) : '9999',
        weekdays: repeatDays,
        isOver: !!repeatEndTime && repeatEndTime < repeatStartTime,
      }
    : { start, first: start, last: localDay(record.endDay) }
  spans.set(record, span)
  return span
}

function repeatedDays({ repeatStartTime = 0, repeatEndTime }: ScheduleRecord, weekdays: string): string[] {
  // Records without an end time of their own are not listed, and neither are those that end before they begin.
  if (typeof repeatEndTime !== 'number' || (repeatEndTime && repeatEndTime <= repeatStartTime)) return []
  const length = clockReading(repeatEndTime) - clockReading(repeatStartTime)
  const count = repeatEndTime ? Math.floor(length / DAY_MS) : OPEN_REPEAT_DAYS
  const firstDay = Math.floor(clockReading(repeatStartTime) / DAY_MS)
  const firstWeekday = weekday(new Date(repeatStartTime))
  const isOn = Array.from({ length: 7 }, (_, place) => weekdays.includes(String(((firstWeekday + place - 1) % 7) + 1)))
  const days: string[] = []
  for (let place = 0; place <= count; place++) if (isOn[place % 7]) days.push(dayText(firstDay + place))
  return days
}

const dayTexts = new Map<number, string>()

/** Of a day counted from 1970 on. Series share most of their days, so each text is made once. */
function dayText(day: number): string {
  let text = dayTexts.get(day)
  if (text === undefined) dayTexts.set(day, (text = localDay(new Date(1970, 0, 1 + day, 12))))
  return text
}

function* plainDays({ startTime, endTime }: ScheduleRecord): Generator<string> {
  const last = localDay(endTime)
  for (let place = 0; ; place++) {
    const day = localDay(addDays(startTime, place))
    if (!day || day > last) return
    yield day
  }
}

/** Differences of these are free of clock changes: a day always has 24 hours. */
const clockReading = (time: number): number => time - new Date(time).getTimezoneOffset() * 60_000
