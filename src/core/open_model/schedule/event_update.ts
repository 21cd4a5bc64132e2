/** Reads what an outside tool changes about a stored event. */
import type { ScheduleRecord } from '../../../base/model/schedule_model.ts'
import { type EventEdit, bringHere, subjectOf, timeFields } from '../../../base/schedule/event_changes.ts'
import { isWholeDays } from '../../../base/schedule/event_clock.ts'
import {
  type Occurrence,
  endOfRuleDay,
  firstDayOf,
  occurrenceOn,
  ruleDaysOn,
} from '../../../base/schedule/repeat_rule.ts'
import { timesOf } from '../../../base/schedule/schedule_days.ts'
import { addDays, daysBetween, endOfDay, localDay, shiftDay } from '../../../base/utils/local_days.ts'
import { toText } from '../handler.ts'
import { type NormalizedEvent, type OpenModelScheduleEventPayload, normalizeEventPayload } from './event_payload.ts'
import { mapEventItem } from './items.ts'
import { hasExplicitValue, parseDateTimeValue, parseDayValue, toBoolean, toNumber } from './values.ts'

type Payload = OpenModelScheduleEventPayload

/**
 * Only what differs from the event as it stands here, or from the occurrence that is meant. One that is given, or a new day
 * of the series, changes the series from there on, unless only that one is meant.
 */
export function readEventUpdate(stored: ScheduleRecord, sent: Payload): EventEdit {
  const given = Object.fromEntries(Object.entries(sent).filter(([, value]) => hasExplicitValue(value)))
  const { scope, day, shownDay } = occurrenceMeant(stored, given)
  const payload = withoutKnown(stored, given, shownDay)
  const opened = openedPayload(stored, day)
  const old = normalizeEventPayload(opened)
  // Who chooses a lead wants a reminder.
  const isReminderNew = ['remindTime', 'advanceTime', 'allDayAdvTime'].some((name) => name in payload)
  const reminder = isReminderNew ? { hasScheduleTime: undefined } : {}
  const { start, end } = newTimes(stored, given, { scope, day, shownDay })
  const times = { startTime: new Date(start), endTime: new Date(end), startDay: undefined, endDay: undefined }
  const event = normalizeEventPayload({ ...opened, ...reminder, ...payload, ...times })
  const isNew = (name: keyof NormalizedEvent) => event[name] !== old[name]
  const changed = (...names: (keyof NormalizedEvent)[]) =>
    Object.fromEntries(names.filter(isNew).map((name) => [name, event[name]]))
  const isMoved = (['startTime', 'endTime', 'configTime'] as const).some(isNew)
  const isOtherRemark = ('summary' in payload || 'desc' in payload) && (isNew('summary') || isNew('desc'))
  const { summary, desc } = event
  const fields = {
    ...changed('configTime', 'hasScheduleTime', 'advanceTime', 'allDayAdvTime', 'extInfo', 'sn'),
    ...(isMoved && timeFields({ start: event.startTime, end: event.endTime })),
    ...('title' in payload && changed('title')),
    ...(isOtherRemark && { summary, desc }),
    ...('repeatDays' in payload && changed('repeatDays')),
    ...(('repeatEndTime' in payload || !stored.repeatDays) && lastMoment(stored, day, event, isMoved)),
  }
  return { fields, scope, day }
}

/** What was read and is handed back changes nothing. For times `newTimes` sees to it: an end alone would follow a new start. */
function withoutKnown(stored: ScheduleRecord, payload: Payload, day: string): Payload {
  const { repeatDays, repeatEndTime } = day ? bringHere(stored, day).series : {}
  const rule = day ? { repeatDays, repeatEndTime: repeatEndTime || 0 } : {}
  const readings: readonly Payload[] = [mapEventItem(stored), rule, { summary: subjectOf(stored) }]
  const isKnown = (name: string, value: unknown) =>
    readings.some(({ [name]: known }) => {
      if (known === undefined) return false
      if (name === 'repeatEndTime') return localDay(parseDayValue(value, NaN)) === localDay(Number(known))
      return toText(value) === toText(known)
    })
  return Object.fromEntries(Object.entries(payload).filter(([name, value]) => !isKnown(name, value)))
}

/** The day of the series whose occurrence begins on a day here. */
export function ruleDayOn(series: ScheduleRecord, day: string): string {
  const [ruleDay] = ruleDaysOn(series, day)
  if (!ruleDay) throw new Error('这一天没有这个日程')
  return ruleDay
}

interface Meant extends Pick<EventEdit, 'scope' | 'day'> {
  /** The one whose times were read: of a whole series that may be any. */
  readonly shownDay: string
}

function occurrenceMeant(stored: ScheduleRecord, payload: Payload): Meant {
  if (!stored.repeatDays) return { scope: 'all', shownDay: '' }
  const first = firstDayOf(stored)
  const firstHere = localDay(occurrenceOn(stored, first).start)
  const named = payload['occurrenceDay'] ?? payload['startDay'] ?? payload['startTime']
  const day = named === undefined ? firstHere : localDay(parseDayValue(named) || NaN)
  const asked = toText(payload['updateScope']).trim()
  const isNamed = asked === 'one' || asked === 'future'
  if (asked === 'all' || (!isNamed && (!day || day === firstHere))) {
    const shown = localDay(parseDayValue(named ?? payload['endDay'] ?? payload['endTime'], NaN))
    return { scope: 'all', day: first, shownDay: (shown && lastRuleDayUntil(stored, shown)) || first }
  }
  if (!day) throw new Error('更新重复日程未来实例需要提供occurrenceDay')
  const ownDay = ruleDayOn(stored, day)
  return { scope: asked === 'one' ? 'one' : 'future', day: ownDay, shownDay: ownDay }
}

/** The day of the series whose occurrence begins on a day here, or in the week before. */
const lastRuleDayUntil = (series: ScheduleRecord, day: string): string | undefined =>
  [0, 1, 2, 3, 4, 5, 6].flatMap((days) => ruleDaysOn(series, shiftDay(day, -days)))[0]

/** The event, or the occurrence that is meant, by the clock here. */
function openedPayload(stored: ScheduleRecord, day = ''): Payload {
  const { id, uuid, sn, summary, desc, extInfo, advanceTime } = stored
  const { start, end } = timesOn(stored, day)
  // The pages write the remark into both, so both change with it.
  const isRemark = summary === desc
  return {
    id,
    uuid,
    sn,
    title: subjectOf(stored),
    summary: isRemark || summary === subjectOf(stored) ? undefined : summary,
    desc: isRemark ? undefined : desc,
    extInfo,
    startTime: new Date(start),
    endTime: new Date(end),
    repeatDays: day && bringHere(stored, day).series.repeatDays,
    configTime: toBoolean(stored.configTime),
    hasScheduleTime: toBoolean(stored.hasScheduleTime),
    advanceTime,
    allDayAdvTime: toNumber(stored.allDayAdvTime),
  }
}

/** A new start takes the end along, a day alone keeps the hour, and a series stays on its days. */
function newTimes(stored: ScheduleRecord, payload: Payload, { scope, day, shownDay }: Meant): Occurrence {
  const given = (name: string, old: number) => {
    const givenDay = parseDayValue(payload[`${name}Day`])
    if (!(`${name}Time` in payload || `${name}TimeStr` in payload))
      return givenDay ? atSameTimeOn(givenDay, old) : undefined
    const time = parseDateTimeValue(payload[`${name}Time`], payload[`${name}TimeStr`])
    // Texts have no seconds.
    const withSeconds = atSameTimeOn(time, old)
    return time === new Date(withSeconds).setSeconds(0, 0) ? withSeconds : time
  }
  const isKnown = ({ start, end }: Occurrence) =>
    (given('start', start) ?? start) === start && (given('end', end) ?? end) === end
  const [old, shown] = [timesOn(stored, day), timesOn(stored, shownDay)]
  if ([shown, timesOn(stored, stored.repeatDays && firstDayOf(stored))].some(isKnown)) return old

  const [newStart, newEnd] = [given('start', shown.start), given('end', shown.end)]
  const start = newStart ?? shown.start
  let end = newEnd ?? start + Math.max(0, shown.end - shown.start)
  if (!stored.repeatDays || !start || !end) return { start, end }
  const isOfAnother = scope === 'all' && !newStart && !isWholeDays(stored) && end > endOfDay(shown.end)
  if (end < start || isOfAnother) end = atSameTimeOn(start, end)
  if (end < start) end = addDays(end, 1).getTime()
  if (scope !== 'all') return { start, end }
  const moved = daysBetween(localDay(start), localDay(old.start))
  return { start: addDays(start, moved).getTime(), end: addDays(end, moved).getTime() }
}

const timesOn = (stored: ScheduleRecord, day = ''): Occurrence => (day ? occurrenceOn(stored, day) : timesOf(stored))

function atSameTimeOn(day: number, time: number): number {
  const date = new Date(day)
  return new Date(time).setFullYear(date.getFullYear(), date.getMonth(), date.getDate())
}

/** Another last day takes in what begins on it here. A series that keeps its clock counts it by its own days. */
function lastMoment(
  stored: ScheduleRecord,
  day = '',
  { repeatEndTime }: NormalizedEvent,
  isMoved: boolean,
): { repeatEndTime?: number } {
  if (repeatEndTime === undefined) return {}
  if (!stored.repeatDays) return { repeatEndTime }
  if (!repeatEndTime || isMoved) return { repeatEndTime }
  const here = bringHere(stored, day)
  return { repeatEndTime: endOfRuleDay(stored, shiftDay(localDay(repeatEndTime), daysBetween(here.day, day))) }
}
