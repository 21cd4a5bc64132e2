/** On which days events fall. Records never change, so what follows from one is worked out once. */
import type { ScheduleRecord } from '../model/schedule_model.ts'
import { localDay, shiftDay, weekday } from '../utils/local_days.ts'
import { DAY_MS, clockOf, dayOfReading, isWholeDays, oncePerTimeZone } from './event_clock.ts'
import { type Occurrence, firstDayOf, isAbroad, occurrenceOn, ruleDay, ruleDaysOn } from './repeat_rule.ts'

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
  /** The days of the series are not the days here. */
  readonly isAbroad?: boolean
}

export const isRepeating = (record: Partial<ScheduleRecord>): boolean => record.repeatDays !== undefined

/** When a single event takes place; one of whole days on its dates by the clock here. */
export const timesOf = (event: ScheduleRecord): Occurrence =>
  isWholeDays(event)
    ? occurrenceOn(event, ruleDay(event, event.startTime))
    : { start: event.startTime, end: event.endTime }

export const lastDayOf = (record: ScheduleRecord): string => spanOf(record).last

export const startDayOf = (record: ScheduleRecord): string => spanOf(record).start

/** Where the cloud keeps a single event, whatever time zone this computer has come to since. */
export const cloudDayOf = (record: ScheduleRecord): string => record.cloudDay ?? startDayOf(record)

/** The events of a day. */
export function onDay(day: string): (record: ScheduleRecord) => boolean {
  const ownDays = ownDaysOn(day)
  return (record) => ownDays(record).length > 0
}

/** By which of its own days an event falls on a day here: a series of another time zone may have two. */
export function ownDaysOn(day: string): (record: ScheduleRecord) => readonly string[] {
  const [here, none] = [[day], []]
  const number = String(weekday(day))
  return (record) => {
    if (record.delFlag !== 0) return none
    const { first, last, weekdays, isOver, isAbroad: isElsewhere } = spanOf(record)
    if (day < first || day > last) return none
    if (isElsewhere) return isOver ? none : ruleDaysOn(record, day)
    return !weekdays || (day === first && !isOver) || weekdays.includes(number) ? here : none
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
export const daysOf = oncePerTimeZone((record: ScheduleRecord): readonly string[] =>
  record.repeatDays ? repeatedDays(record, record.repeatDays) : [...plainDays(record)],
)

const spanOf = oncePerTimeZone((record: ScheduleRecord): Span => {
  const { startDay, endDay, repeatDays, repeatStartTime = 0, repeatEndTime } = record
  const dayOf = (time: number) => (isWholeDays(record) ? ruleDay(record, time) : localDay(time))
  const start = dayOf(startDay)
  if (!repeatDays) return { start, first: start, last: dayOf(endDay) }
  const [first, last] = [firstDayOf(record), repeatEndTime ? ruleDay(record, repeatEndTime) : '9999']
  const isOver = !!repeatEndTime && repeatEndTime < repeatStartTime
  if (!isAbroad(record)) return { start, first, last, weekdays: repeatDays, isOver }
  return { start, first: shiftDay(first, -2), last: repeatEndTime ? shiftDay(last, 2) : last, isOver, isAbroad: true }
})

function repeatedDays(record: ScheduleRecord, weekdays: string): string[] {
  const { repeatStartTime = 0, repeatEndTime } = record
  // Records without an end time of their own are not listed, and neither are those that end before they begin.
  if (typeof repeatEndTime !== 'number' || (repeatEndTime && repeatEndTime <= repeatStartTime)) return []
  const { read } = clockOf(record)
  const start = read(repeatStartTime)
  const count = repeatEndTime ? dayNumber(read(repeatEndTime)) - dayNumber(start) : OPEN_REPEAT_DAYS
  const firstWeekday = new Date(start).getUTCDay() || 7
  const isOn = Array.from({ length: 7 }, (_, place) => weekdays.includes(String(((firstWeekday + place - 1) % 7) + 1)))
  const days: string[] = []
  for (let place = 0; place <= count; place++) if (isOn[place % 7]) days.push(dayOfReading(start + place * DAY_MS))
  return isAbroad(record) ? days.map((day) => localDay(occurrenceOn(record, day).start)) : days
}

const dayNumber = (reading: number): number => Math.floor(reading / DAY_MS)

function* plainDays(record: ScheduleRecord): Generator<string> {
  const { first, last } = spanOf(record)
  const end = isWholeDays(record) ? last : localDay(record.endTime)
  for (let day = isWholeDays(record) ? first : localDay(record.startTime); day && day <= end; day = shiftDay(day, 1))
    yield day
}
