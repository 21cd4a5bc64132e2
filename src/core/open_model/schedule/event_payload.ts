/** Turns the loose description of an event into a record that the calendar pages and the notebook can show. */
import { endOfDay, localDay, localMinute, startOfDay } from '../../../base/utils/local_days.ts'
import { type OpenModelParams, toJsonText, toText } from '../handler.ts'
import {
  NO_REMINDER,
  type ReminderTiming,
  advanceInMilliseconds,
  normalizeAllDayAdvanceTimeToFrontendOption,
  normalizeEventAdvanceTimeToFrontendOption,
  parseDurationTimeToMilliseconds,
  resolveAllDayReminderTiming,
  snapAdvanceTime,
} from './reminders.ts'
import {
  formatDateTimeText,
  hasExplicitValue,
  hasText,
  hasTimeOfDay,
  parseDateTimeValue,
  parseDayText,
  parseDayValue,
  toNumber,
  toOptionalBoolean,
} from './values.ts'

export type OpenModelScheduleEventPayload = OpenModelParams

/** An event but for its identity. */
export interface NormalizedEvent extends ReminderTiming {
  readonly startTime: number
  readonly endTime: number
  readonly startTimeStr: string
  readonly endTimeStr: string
  readonly startDay: number
  readonly endDay: number
  readonly hasScheduleTime: boolean
  readonly summary: string
  readonly title: string
  readonly configTime: boolean
  readonly sn: string
  readonly allDayAdvTime: number
  readonly desc: string
  readonly extInfo: string
  readonly repeatDays?: string
  readonly repeatStartTime?: number
  readonly repeatEndTime?: number
}

const DEFAULT_EVENT_DURATION = 3_600_000
const MAX_REMINDER_ONLY_DURATION = 1_800_000
const ENDS_BEFORE_START = '结束时间必须晚于开始时间'
const DATE_TIME_TEXT = /^(\d{12}|\d{14}|\d{4}-\d{2}-\d{2}[T ]\d{2}:\d{2}.*)$/
const REMINDER_PHRASE =
  /提前\s*\d+\s*(?:秒|分钟|小时)(?:\s*(?:提醒|通知))?|\b\d+\s*(?:second|minute|hour)s?\s+before\b/gi
const DURATION_PHRASE =
  /\d\s*(?:秒|分钟|小时|半小时)|\b\d+\s*(?:second|minute|hour)s?\b|[到至]\s*\d{1,2}(?:[:：点时]|\s*[ap]m\b)/i

export function validateEventCreatePayload(payload: OpenModelScheduleEventPayload): void {
  if (!toText(payload['title']) && !toText(payload['summary'])) throw new Error('创建日程至少需要title或summary')
  const { start, end } = timesOf(payload)
  if (!start || !end) throw new Error('创建日程需要有效的startTime和endTime')
}

export function normalizeEventPayload(payload: OpenModelScheduleEventPayload): NormalizedEvent {
  const { start, end: givenEnd } = timesOf(payload)
  const timed = resolveEventReminderTiming(payload, start)
  const isAllDayRange = isImplicitAllDayRange(payload, start, givenEnd)
  const end = isAllDayRange ? endOfDay(start) : resolveEventEndTime(payload, start, givenEnd, timed)
  validateNormalizedEventTimeRange(start, end)
  const [startDay, endDay] = [parseDayValue(payload['startDay'], start), parseDayValue(payload['endDay'], end)]
  // The calendar places a single event by these two, and would show this one on no day.
  if (!toText(payload['repeatDays']) && endDay < startOfDay(startDay)) throw new Error(ENDS_BEFORE_START)
  const configTime = toOptionalBoolean(payload['configTime']) ?? (!isAllDayRange && hasClockTime(payload, start, end))
  const allDayAdvTime = normalizeAllDayAdvanceTimeToFrontendOption(payload['allDayAdvTime'])
  const reminder = configTime ? timed : resolveAllDayReminderTiming(start, allDayAdvTime)
  const [title, summary] = [toText(payload['title']), toText(payload['summary'])]
  // Its texts tell by which clock a series takes place, and its weekdays are those of the clock here.
  const isSeries = !!toText(payload['repeatDays'])
  return {
    startTime: start,
    endTime: end,
    advanceTime: reminder.advanceTime,
    remindTime: reminder.remindTime,
    startTimeStr: formatDateTimeText(start, isSeries ? undefined : payload['startTimeStr']),
    endTimeStr: formatDateTimeText(end, isSeries ? undefined : payload['endTimeStr']),
    startDay,
    endDay,
    hasScheduleTime: resolveHasScheduleTime(payload, reminder, allDayAdvTime) ?? configTime,
    summary: summary || title,
    title: title || summary,
    configTime,
    sn: toText(payload['sn']),
    allDayAdvTime,
    desc: toText(payload['desc']) || summary || title,
    extInfo: toJsonText(payload['extInfo']) || '[]',
    ...repeatFields(payload, start, end),
  }
}

function timesOf({ startTime, startTimeStr, endTime, endTimeStr }: OpenModelScheduleEventPayload) {
  return { start: parseDateTimeValue(startTime, startTimeStr), end: parseDateTimeValue(endTime, endTimeStr) }
}

function validateNormalizedEventTimeRange(start: number, end: number): void {
  if (!start || !end) throw new Error('日程需要有效的开始时间和结束时间')
  if (end <= start) throw new Error(ENDS_BEFORE_START)
}

function resolveEventReminderTiming(payload: OpenModelScheduleEventPayload, start: number): ReminderTiming {
  const lead = leadOfRemindTime(payload['remindTime'], start)
  const advanceTime =
    lead === undefined ? normalizeEventAdvanceTimeToFrontendOption(payload['advanceTime']) : snapAdvanceTime(lead)
  return { advanceTime, remindTime: advanceTime < 0 ? 0 : Math.max(0, start - advanceTime) }
}

/** A reminder is given as a point in time, or relative to the start with a minus sign. */
function leadOfRemindTime(remindTime: unknown, start: number): number | undefined {
  if (toNumber(remindTime) < 0) return advanceInMilliseconds(-toNumber(remindTime))
  if (toText(remindTime).trim().startsWith('-')) return parseDurationTimeToMilliseconds(remindTime)
  const time = parseDateTimeValue(remindTime)
  return time > 0 && start > 0 ? Math.max(0, start - time) : undefined
}

function isImplicitAllDayRange(payload: OpenModelScheduleEventPayload, start: number, end: number): boolean {
  if (start <= 0 || end <= 0 || hasTimeOfDay(start) || localDay(start) !== localDay(end)) return false
  const isDateOnlyText = (value: unknown) => parseDayText(toText(value).trim()) !== undefined
  return (isDateOnlyText(payload['startTime']) && isDateOnlyText(payload['endTime'])) || localMinute(end) === '23:59'
}

/** Models asked for "a reminder 15 minutes before" like to make the event 15 minutes long; such an event gets an hour. */
function resolveEventEndTime(
  payload: OpenModelScheduleEventPayload,
  start: number,
  end: number,
  timed: ReminderTiming,
): number {
  const { id, uuid, remindTime, advanceTime, description, desc, summary, title } = payload
  const rawLead = leadOfRemindTime(remindTime, start) ?? advanceInMilliseconds(advanceTime)
  const lead = rawLead > 0 ? rawLead : timed.advanceTime
  const isNew = !hasExplicitValue(id) && !hasExplicitValue(uuid)
  if (!isNew || start <= 0 || lead <= 0 || lead > MAX_REMINDER_ONLY_DURATION || end - start !== lead) return end
  const intent = [description, desc, summary, title].filter(hasText).join(' ')
  const rest = intent.replaceAll(REMINDER_PHRASE, ' ')
  return rest !== intent && !DURATION_PHRASE.test(rest) ? start + DEFAULT_EVENT_DURATION : end
}

function hasClockTime(payload: OpenModelScheduleEventPayload, start: number, end: number): boolean {
  const { startTime, endTime, startTimeStr, endTimeStr } = payload
  return (
    [startTimeStr, endTimeStr].some(hasText) ||
    [startTime, endTime].some((value) => DATE_TIME_TEXT.test(toText(value).trim())) ||
    [start, end].some(hasTimeOfDay)
  )
}

/** Undefined when the payload says nothing of a reminder. */
function resolveHasScheduleTime(payload: OpenModelScheduleEventPayload, reminder: ReminderTiming, code: number) {
  const { hasScheduleTime, remindTime, advanceTime, allDayAdvTime } = payload
  if (hasExplicitValue(hasScheduleTime)) return toOptionalBoolean(hasScheduleTime)
  if (hasExplicitValue(remindTime)) return reminder.remindTime > 0
  if (hasExplicitValue(advanceTime)) return reminder.advanceTime !== NO_REMINDER
  return hasExplicitValue(allDayAdvTime) ? code !== NO_REMINDER : undefined
}

function repeatFields(payload: OpenModelScheduleEventPayload, start: number, end: number): Partial<NormalizedEvent> {
  const repeatDays = toText(payload['repeatDays'])
  if (!repeatDays) return {}
  const repeatStartTime = parseDayValue(payload['repeatStartTime'], start)
  const last = parseDayValue(payload['repeatEndTime'], end)
  // Every device reads a series as lasting until this moment, so a bare date means the end of that day.
  const repeatEndTime = last && !hasTimeOfDay(last) ? endOfDay(last) : last
  return { repeatDays, ...(repeatStartTime ? { repeatStartTime } : {}), repeatEndTime }
}
