/** Reads what an outside tool changes about a stored event. */
import type { ScheduleRecord } from '../../../base/model/schedule_model.ts'
import { type EventEdit, subjectOf, timeFields } from '../../../base/schedule/event_changes.ts'
import { timeZoneHere } from '../../../base/schedule/event_clock.ts'
import { ruleDaysOn } from '../../../base/schedule/repeat_rule.ts'
import { addDays, localDay } from '../../../base/utils/local_days.ts'
import { toText } from '../handler.ts'
import { type NormalizedEvent, type OpenModelScheduleEventPayload, normalizeEventPayload } from './event_payload.ts'
import { hasExplicitValue, parseDateTimeValue, parseDayValue, toBoolean, toNumber } from './values.ts'

type Payload = OpenModelScheduleEventPayload

/** An occurrence that is given, or a new day of the series, changes the series from there on, unless only that one is meant. */
export function readEventUpdate(stored: ScheduleRecord, sent: Payload): EventEdit {
  const payload = Object.fromEntries(Object.entries(sent).filter(([, value]) => hasExplicitValue(value)))
  const event = normalizeEventPayload(mergeEventUpdatePayload(stored, payload))
  const isMoved = event.startTime !== stored.startTime
  const { repeatDays, title, summary, desc, ...others } = isMoved ? { ...event, timeZone: timeZoneHere() } : event
  const fields = {
    ...others,
    ...('title' in payload && { title }),
    ...(('desc' in payload || 'summary' in payload) && { summary, desc }),
    // The weekdays of a series from elsewhere are not those that the same times have here.
    ...('repeatDays' in payload && { repeatDays }),
  }
  if (!stored.repeatDays) return { fields, scope: 'all' }
  const day = resolveRepeatOccurrenceDay(payload, event)
  const asked = toText(payload['updateScope']).trim()
  const scope = asked === 'one' ? asked : isFutureUpdate(stored, asked, day) ? 'future' : 'all'
  if (scope === 'all') return { fields, scope }
  if (!day) throw new Error('更新重复日程未来实例需要提供occurrenceDay')
  return {
    fields: { ...fields, ...occurrenceTimes(payload, event, day) },
    day: ruleDayOn(stored, localDay(day)),
    scope,
  }
}

/** The day of the series whose occurrence begins on a day here. */
export function ruleDayOn(series: ScheduleRecord, day: string): string {
  const [ruleDay] = ruleDaysOn(series, day)
  if (!ruleDay) throw new Error('这一天没有这个日程')
  return ruleDay
}

function mergeEventUpdatePayload(stored: ScheduleRecord, payload: Payload): Payload {
  const times = alignEventTimeStructureForUpdate(stored, payload)
  // The stored remind time belongs to the old start and the old advance.
  const isReminderStale = 'startTime' in times || 'advanceTime' in payload
  const reminder = isReminderStale ? { remindTime: undefined } : {}
  return { ...storedPayload(stored), ...reminder, ...times, ...payload, ...endOfFirst(stored, payload) }
}

/** A series has the times of its first occurrence. An end that is given alone may stand on the day of any other one. */
function endOfFirst({ repeatDays, startTime }: ScheduleRecord, payload: Payload): Payload {
  const end = parseDateTimeValue(payload['endTime'], payload['endTimeStr'])
  if (!repeatDays || !end || 'startTime' in payload || 'startTimeStr' in payload) return {}
  const first = atSameTimeOn(startTime, end)
  return { endTime: first < startTime ? addDays(first, 1) : new Date(first), endTimeStr: undefined }
}

function storedPayload(stored: ScheduleRecord): Payload {
  const { summary, desc } = stored
  // The pages write the remark into both, so both change with it.
  const isRemark = summary === desc
  const asDate = (time: unknown) => (toNumber(time) ? new Date(toNumber(time)) : undefined)
  return {
    ...stored,
    title: subjectOf(stored),
    summary: isRemark || summary === subjectOf(stored) ? undefined : summary,
    desc: isRemark ? undefined : desc,
    startTime: asDate(stored.startTime),
    endTime: asDate(stored.endTime),
    startDay: asDate(stored.startDay),
    endDay: asDate(stored.endDay),
    remindTime: asDate(stored.remindTime),
    repeatStartTime: asDate(stored.repeatStartTime),
    // A series without an end stays open.
    repeatEndTime: asDate(stored.repeatEndTime) ?? (stored.repeatDays ? 0 : undefined),
    hasScheduleTime: toBoolean(stored.hasScheduleTime),
    configTime: toBoolean(stored.configTime),
    allDayAdvTime: toNumber(stored.allDayAdvTime),
  }
}

/** What follows from a new start or end: a start takes the end along, and both take their days and texts. */
function alignEventTimeStructureForUpdate(stored: ScheduleRecord, payload: Payload): Payload {
  const given = (name: string) =>
    name in payload || `${name}Str` in payload ? parseDateTimeValue(payload[name], payload[`${name}Str`]) : undefined
  const start = given('startTime') ?? startOnNewDay(stored, payload)
  const length = stored.endTime - stored.startTime
  const end = given('endTime') ?? (start !== undefined && length >= 0 ? start + length : undefined)
  return {
    ...(start === undefined ? {} : { startTime: new Date(start), startTimeStr: undefined, startDay: undefined }),
    ...(end === undefined ? {} : { endTime: new Date(end), endTimeStr: undefined, endDay: undefined }),
  }
}

/** A single event that is given only a new first day keeps its time of day. For a series that day names an occurrence. */
function startOnNewDay(stored: ScheduleRecord, payload: Payload): number | undefined {
  const day = stored.repeatDays ? 0 : parseDayValue(payload['startDay'])
  return day && localDay(day) !== localDay(stored.startDay) ? atSameTimeOn(day, stored.startTime) : undefined
}

function atSameTimeOn(day: number, time: number): number {
  const date = new Date(day)
  return new Date(time).setFullYear(date.getFullYear(), date.getMonth(), date.getDate())
}

function resolveRepeatOccurrenceDay({ occurrenceDay, startDay, startTime }: Payload, event: NormalizedEvent): number {
  const given = occurrenceDay ?? startDay ?? startTime
  return given === undefined ? event.startDay : parseDayValue(given)
}

function isFutureUpdate(stored: ScheduleRecord, scope: string, day: number): boolean {
  if (scope === 'all' || scope === 'future') return scope === 'future'
  return !!day && localDay(day) !== localDay(stored.repeatStartTime || stored.startDay)
}

function occurrenceTimes(payload: Payload, event: NormalizedEvent, occurrenceDay: number) {
  const hasStart = 'startTime' in payload || 'startTimeStr' in payload
  const day = hasStart ? event.startTime : 'startDay' in payload ? event.startDay : occurrenceDay
  const start = atSameTimeOn(day, event.startTime)
  const shift = start - event.startTime
  return {
    ...timeFields({ start, end: event.endTime + shift }),
    remindTime: event.remindTime && event.remindTime + shift,
  }
}
