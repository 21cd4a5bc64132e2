/** Decides what the change of a stored event comes to. */
import type { ScheduleRecord } from '../../../base/model/schedule_model.ts'
import { localDay, startOfDay, weekday } from '../../../base/utils/local_days.ts'
import { toText } from '../handler.ts'
import { type NormalizedEvent, type OpenModelScheduleEventPayload, normalizeEventPayload } from './event_payload.ts'
import { NO_REMINDER } from './reminders.ts'
import {
  formatDateTimeText,
  hasExplicitValue,
  parseDateTimeValue,
  parseDayValue,
  toBoolean,
  toNumber,
} from './values.ts'

type EventUpdatePlan =
  | { readonly kind: 'in-place'; readonly event: NormalizedEvent }
  /** The cloud keeps single events by day and series apart from them, so the stored event is replaced by a new one. */
  | { readonly kind: 'recreate'; readonly event: NormalizedEvent }
  /** The stored series becomes `truncated`, and `event` goes on from the occurrence. */
  | { readonly kind: 'split'; readonly event: NormalizedEvent; readonly truncated: NormalizedEvent }

type Payload = OpenModelScheduleEventPayload

export function planEventUpdate(stored: ScheduleRecord, sent: Payload): EventUpdatePlan {
  const payload = Object.fromEntries(Object.entries(sent).filter(([, value]) => hasExplicitValue(value)))
  const event = normalizeEventPayload(mergeEventUpdatePayload(stored, payload))
  if (!stored.repeatDays) {
    const hasMoved = localDay(event.startDay) !== localDay(stored.startDay)
    return { kind: hasMoved || event.repeatDays ? 'recreate' : 'in-place', event }
  }
  const day = resolveRepeatOccurrenceDay(payload, event)
  if (!shouldSplitRepeatEventUpdate(stored, toText(payload['updateScope']).trim(), day))
    return { kind: 'in-place', event }
  if (!day) throw new Error('更新重复日程未来实例需要提供occurrenceDay')
  const repeatEndTime = new Date(Math.min(startOfDay(day) - 1, stored.repeatEndTime || Infinity))
  const truncated = normalizeEventPayload({ ...storedPayload(stored), repeatEndTime })
  return { kind: 'split', event: futureSeries(payload, event, day), truncated }
}

function mergeEventUpdatePayload(stored: ScheduleRecord, payload: Payload): Payload {
  const times = alignEventTimeStructureForUpdate(stored, payload)
  // The stored remind time belongs to the old start and the old advance.
  const isReminderStale = 'startTime' in times || 'advanceTime' in payload
  return { ...storedPayload(stored), ...(isReminderStale ? { remindTime: undefined } : {}), ...times, ...payload }
}

function storedPayload(stored: ScheduleRecord): Payload {
  const asDate = (time: unknown) => (toNumber(time) ? new Date(toNumber(time)) : undefined)
  return {
    ...stored,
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

function shouldSplitRepeatEventUpdate(stored: ScheduleRecord, scope: string, day: number): boolean {
  if (scope === 'all' || scope === 'future') return scope === 'future'
  return !!day && localDay(day) !== localDay(stored.repeatStartTime || stored.startDay)
}

function futureSeries(payload: Payload, event: NormalizedEvent, occurrenceDay: number): NormalizedEvent {
  const { start, end } = resolveFutureRepeatTimeRange(payload, event, occurrenceDay)
  const { repeatEndTime = 0, advanceTime } = event
  return {
    ...event,
    repeatDays: resolveFutureRepeatDays(payload, event, start, occurrenceDay),
    repeatStartTime: start,
    // A series that ended before its start would be shown on no day.
    repeatEndTime: repeatEndTime && repeatEndTime < start ? end : repeatEndTime,
    startDay: start,
    startTime: start,
    startTimeStr: formatDateTimeText(start),
    endDay: end,
    endTime: end,
    endTimeStr: formatDateTimeText(end),
    remindTime: advanceTime === NO_REMINDER ? 0 : start - advanceTime,
  }
}

function resolveFutureRepeatTimeRange(payload: Payload, event: NormalizedEvent, occurrenceDay: number) {
  const hasStart = 'startTime' in payload || 'startTimeStr' in payload
  const day = hasStart ? event.startTime : 'startDay' in payload ? event.startDay : occurrenceDay
  const start = atSameTimeOn(day, event.startTime)
  return { start, end: start + event.endTime - event.startTime }
}

/** A weekly series that is moved to another day takes that weekday. */
function resolveFutureRepeatDays(payload: Payload, event: NormalizedEvent, start: number, occurrenceDay: number) {
  const { repeatDays = '' } = event
  const isKept = 'repeatDays' in payload || repeatDays.includes('_') || localDay(start) === localDay(occurrenceDay)
  return isKept ? repeatDays : String(weekday(new Date(start)))
}
