/** Reads what an outside tool changes about a stored event. */
import type { ScheduleRecord } from '../../../base/model/schedule_model.ts'
import {
  type ChangeScope,
  type EventEdit,
  bringHere,
  remarkOf,
  subjectOf,
  timeFields,
} from '../../../base/schedule/event_changes.ts'
import { endOfRuleDay, firstDayOf, occurrenceOn, ruleDaysOn } from '../../../base/schedule/repeat_rule.ts'
import { timesOf } from '../../../base/schedule/schedule_days.ts'
import { addDays, daysBetween, localDay, shiftDay } from '../../../base/utils/local_days.ts'
import { toText } from '../handler.ts'
import { type NormalizedEvent, type OpenModelScheduleEventPayload, normalizeEventPayload } from './event_payload.ts'
import { hasExplicitValue, parseDateTimeValue, parseDayValue, toBoolean, toNumber } from './values.ts'

type Payload = OpenModelScheduleEventPayload

/**
 * Only what differs from the event as it stands here, or from the occurrence that is meant. One that is given, or a new day
 * of the series, changes the series from there on, unless only that one is meant.
 */
export function readEventUpdate(stored: ScheduleRecord, sent: Payload): EventEdit {
  const payload = Object.fromEntries(Object.entries(sent).filter(([, value]) => hasExplicitValue(value)))
  const { scope, day } = occurrenceMeant(stored, payload)
  const opened = openedPayload(stored, day)
  const old = normalizeEventPayload(opened)
  const event = normalizeEventPayload({ ...opened, ...payload, ...newTimes(opened, payload, scope) })
  const isNew = (name: keyof NormalizedEvent) => event[name] !== old[name]
  const changed = (...names: (keyof NormalizedEvent)[]) =>
    Object.fromEntries(names.filter(isNew).map((name) => [name, event[name]]))
  const isMoved = (['startTime', 'endTime', 'configTime'] as const).some(isNew)
  // As `item` answers them.
  const { desc: givenDesc = remarkOf(stored), summary: givenSummary = subjectOf(stored) } = payload
  const isKept = givenDesc === remarkOf(stored) && [subjectOf(stored), stored.summary].includes(toText(givenSummary))
  const isOtherRemark = !isKept && (isNew('summary') || isNew('desc'))
  const { startTime: start, endTime: end, summary, desc } = event
  const fields = {
    ...changed('configTime', 'hasScheduleTime', 'advanceTime', 'allDayAdvTime', 'extInfo', 'sn'),
    ...(isMoved && timeFields({ start, end })),
    ...('title' in payload && changed('title')),
    ...(isOtherRemark && { summary, desc }),
    ...('repeatDays' in payload && changed('repeatDays')),
    ...(('repeatEndTime' in payload || !stored.repeatDays) && lastMoment(stored, day, event, isMoved)),
  }
  return { fields, scope, day }
}

/** The day of the series whose occurrence begins on a day here. */
export function ruleDayOn(series: ScheduleRecord, day: string): string {
  const [ruleDay] = ruleDaysOn(series, day)
  if (!ruleDay) throw new Error('这一天没有这个日程')
  return ruleDay
}

function occurrenceMeant(stored: ScheduleRecord, payload: Payload): Pick<EventEdit, 'scope' | 'day'> {
  if (!stored.repeatDays) return { scope: 'all' }
  const first = firstDayOf(stored)
  const firstHere = localDay(occurrenceOn(stored, first).start)
  const named = payload['occurrenceDay'] ?? payload['startDay'] ?? payload['startTime']
  const day = named === undefined ? firstHere : localDay(parseDayValue(named) || NaN)
  const asked = toText(payload['updateScope']).trim()
  const isNamed = asked === 'one' || asked === 'future'
  if (asked === 'all' || (!isNamed && (!day || day === firstHere))) return { scope: 'all', day: first }
  if (!day) throw new Error('更新重复日程未来实例需要提供occurrenceDay')
  return { scope: asked === 'one' ? 'one' : 'future', day: ruleDayOn(stored, day) }
}

/** The event, or the occurrence that is meant, by the clock here. */
function openedPayload(stored: ScheduleRecord, day = ''): Payload {
  const { id, uuid, sn, summary, desc, extInfo, advanceTime } = stored
  const { start, end } = day ? occurrenceOn(stored, day) : timesOf(stored)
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

/** A new start takes the end along, and a day alone keeps the hour. */
function newTimes(opened: Payload, payload: Payload, scope: ChangeScope): Payload {
  const [start, end] = [Number(opened['startTime']), Number(opened['endTime'])]
  const given = (name: string, old: number) => {
    const day = parseDayValue(payload[`${name}Day`])
    if (`${name}Time` in payload || `${name}TimeStr` in payload)
      return parseDateTimeValue(payload[`${name}Time`], payload[`${name}TimeStr`])
    return day ? atSameTimeOn(day, old) : undefined
  }
  const [newStart, newEnd] = [given('start', start), given('end', end)]
  const isSeries = !!opened['repeatDays']
  const isWhole = isSeries && scope === 'all'
  // A series stays on its days, and its times may have been read off any of them.
  const from = newStart && isWhole ? atSameTimeOn(start, newStart) : (newStart ?? start)
  let until = newEnd ?? from + Math.max(0, end - start)
  if (newEnd && isSeries && (isWhole || newEnd < from)) {
    until = atSameTimeOn(newStart ? from + Math.max(0, newEnd - newStart) : from, newEnd)
    if (until < from) until = addDays(until, 1).getTime()
  }
  return { startTime: new Date(from), endTime: new Date(until), startDay: undefined, endDay: undefined }
}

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
  const here = bringHere(stored, day)
  if (localDay(repeatEndTime) === localDay(here.series.repeatEndTime ?? 0)) return {}
  if (!repeatEndTime || isMoved) return { repeatEndTime }
  return { repeatEndTime: endOfRuleDay(stored, shiftDay(localDay(repeatEndTime), daysBetween(here.day, day))) }
}
