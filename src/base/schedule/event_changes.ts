/** Decides which records a change of an event comes to. */
import type { ScheduleRecord } from '../model/schedule_model.ts'
import { daysBetween, localDay, shiftDay, timeOn, weekday } from '../utils/local_days.ts'
import { type Clock, HERE, clockOf, textOfReading, timeZoneHere } from './event_clock.ts'
import {
  type Occurrence,
  daysMoved,
  firstDayOf,
  isWeekly,
  nextDayOf,
  nextRuleDay,
  occurrenceOn,
  occursOn,
  ruleDay,
  shiftWeekdays,
  startOfRuleDay,
} from './repeat_rule.ts'
import { NO_REMINDER } from './reminders.ts'
import { startDayOf } from './schedule_days.ts'

/** An event but for its identity. */
export type EventFields = Omit<ScheduleRecord, 'id' | 'uuid' | 'delFlag'>

export interface EventRef {
  readonly id: number
  readonly uuid?: string | undefined
}

/** How far a change of a series reaches; "future" includes the occurrence that was opened. */
export type ChangeScope = 'one' | 'future' | 'all'

export type ShownOccurrence = Occurrence &
  Pick<Patch, 'configTime' | 'hasScheduleTime' | 'advanceTime' | 'allDayAdvTime'>

/** Only what is changed. Times are those of the occurrence on `day`; "" as `repeatDays` ends the repeat. */
export interface EventEdit {
  readonly fields: Patch
  /** Of the occurrence that was opened; without it the first one. */
  readonly day?: string | undefined
  readonly scope: ChangeScope
  /** The occurrence as it was shown when the times in `fields` were chosen: others may have changed it since. */
  readonly shown?: ShownOccurrence | undefined
  /** `extInfo` as it was shown when the one in `fields` was chosen. */
  readonly shownLinks?: string | undefined
  /** What also holds for the later ones when `fields` are those of one occurrence. */
  readonly following?: Patch | undefined
}

export interface EventDeletion {
  readonly day: string
  /** "all" takes along whatever a series was cut into. */
  readonly scope: ChangeScope
}

/** What somebody wants of the calendar. */
export type EventChange =
  | ({ readonly kind: 'create'; readonly fields: EventFields } & Partial<EventRef>)
  | { readonly kind: 'edit'; readonly event: EventRef; readonly edit: EventEdit }
  | { readonly kind: 'delete'; readonly event: EventRef; readonly deletion: EventDeletion }

/** A change that the cloud does not have yet, or not all of. */
export interface PendingChange {
  readonly change: Exclude<EventChange, { readonly kind: 'create' }>
  /** The event as it was then. */
  readonly opened: ScheduleRecord
  /** What held the occurrence when that was another event. */
  readonly held?: ScheduleRecord | undefined
  readonly at: number
  /** The days of the occurrences that were moved by then. */
  readonly moved?: readonly string[]
  /** The days of those that had become series of their own by then. */
  readonly repeated?: readonly string[]
  /** Its days and hours are meant by the clock of this place. */
  readonly timeZone: string
  /** Others may have some of it. */
  readonly isOnItsWay?: boolean
  /** When the last of it went up, by the cloud's clock. An upload that began before may still take it back. */
  readonly sentAt?: number
  /** How often it was taken back and made once more. */
  readonly repeats?: number
  /** Ends the uuids of all that the change creates: made again, it creates the same. */
  readonly token: string
}

export type Patch = Partial<EventFields>

/** What becomes of a stored event, to be carried out in this order: nothing is cut before its successors are stored. */
export interface EventPlan {
  readonly create: readonly EventFields[]
  /** The day at which a series was cut for them. */
  readonly cutDay?: string
  /** Changes of the stored record; without them it goes. */
  readonly update?: Patch | undefined
}

export const RepeatDeleteScope = [
  { label: 1, value: '仅删除此事件', name: 'current', scope: 'one' },
  { label: 2, value: '删除所有将来事件', name: 'future', scope: 'future' },
  { label: 3, value: '全部删除', name: 'all_repeat', scope: 'all' },
] as const
export type RepeatDeleteChoice = (typeof RepeatDeleteScope)[number]

/** The notebook keeps its subject in `summary`. */
export const subjectOf = (event: Partial<ScheduleRecord>): string => event.title || event.summary || ''

/** Notebooks and tools may write the subject into `summary`, and tools also into `desc`. */
export function remarkOf(event: Partial<ScheduleRecord>): string {
  const { sn, title, summary, desc } = event
  const remark = sn || summary === title ? desc : summary
  return remark && remark !== subjectOf(event) ? remark : ''
}

/** Of times that are set here, or by the clock of a series. */
export const timeFields = ({ start, end }: Occurrence, { read }: Clock = HERE, timeZone = timeZoneHere()) => ({
  startTime: start,
  startDay: start,
  startTimeStr: textOfReading(read(start)),
  endTime: end,
  endDay: end,
  endTimeStr: textOfReading(read(end)),
  timeZone,
})

export function planEventDeletion(old: ScheduleRecord, day: string, withLater: boolean): EventPlan {
  if (!old.repeatDays) return { create: [] }
  return withReminders(old, cutAt(old, day, withLater ? undefined : continueAfter(old, day)))
}

/** Undefined when the occurrence that was opened is no longer there. `isFollowed`: a new rule must not reach behind its end. */
export function planEventEdit(
  old: ScheduleRecord,
  edit: EventEdit,
  now: number,
  isFollowed = false,
): EventPlan | undefined {
  const plan = old.repeatDays ? planSeriesEdit(old, edit, now, isFollowed) : planSingleEdit(old, edit.fields)
  return plan && withReminders(old, plan)
}

function planSeriesEdit(
  old: ScheduleRecord,
  { fields: asked, scope, day = firstDayOf(old), following }: EventEdit,
  now: number,
  isFollowed: boolean,
): EventPlan | undefined {
  const here = bringHere(old, day, asked.startTime)
  // The same weekdays may be others by the clock of the series.
  const { repeatDays: rule = here.series.repeatDays, ...fields } = asked
  if (rule !== here.series.repeatDays) return planNewRule(old, { fields: asked, scope, day }, now, isFollowed)
  if (scope === 'all') {
    // By the clock here from now on.
    const { repeatDays = '', repeatStartTime, repeatEndTime } = here.series
    const isSetAnew = here.series !== old && fields.startTime !== undefined
    return { create: [], update: isSetAnew ? { repeatDays, repeatStartTime, repeatEndTime, ...fields } : fields }
  }
  if (scope === 'one') {
    if (!occursOn(old, day)) return undefined
    const rest = continueAfter(old, day)
    return cutAt(old, day, rest && { ...rest, ...following }, { ...timesOn(old, day), ...fields })
  }

  const start = fields.startTime
  if (start === undefined && day <= firstDayOf(old)) return { create: [], update: fields }
  if (start === undefined) return cutAt(old, day, { ...fields, ...startingOn({ ...old, ...fields }, day) })
  const edited = { ...here.series, ...fields }
  const newDay = localDay(start)
  if (newDay === here.day) return cutAt(old, day, { ...fields, ...startingOn(edited, newDay) })
  // On one weekday the whole series moves with this occurrence. On several there is no room for one that is moved.
  if (isWeekly(old)) {
    const repeatDays = String(weekday(localDay(start)))
    return cutAt(old, day, { ...fields, ...startingOn({ ...edited, repeatDays }, newDay) })
  }
  const next = nextDayOf(here.series, here.day)
  const rest = next ? { ...fields, ...startingOn(edited, next) } : undefined
  return cutAt(old, day, rest, fields)
}

function planSingleEdit(old: ScheduleRecord, fields: Patch): EventPlan {
  const isMoved = startDayOf({ ...old, ...fields }) !== startDayOf(old)
  // The cloud keeps single events by day and series apart from them, so neither can be changed in place.
  if (!isMoved && !fields.repeatDays) return { create: [], update: fields }
  // Weekdays are chosen by the clock here.
  const edited = { ...copyOf(fields.repeatDays ? bringHere(old, firstDayOf(old)).series : old), ...fields }
  const { startTime: repeatStartTime, repeatEndTime = 0 } = edited
  return { create: [fields.repeatDays ? { ...edited, repeatStartTime, repeatEndTime } : asSingle(edited)] }
}

/** A new series whose first occurrence, this event, has been moved: it stays single, and the series begins with the next one. */
export function planSeriesAfter(event: ScheduleRecord, fields: Patch, first: Patch): EventPlan {
  const moved = { ...copyOf(event), ...fields }
  const series = { ...event, ...moved, ...first }
  const cutDay = ruleDay(series, series.startTime)
  const next = nextRuleDay(series.repeatDays, cutDay) ?? cutDay
  const create = [asSingle(moved), { ...copyOf(series), ...startingOn(series, next) }]
  return withReminders(event, { create, cutDay })
}

/** Other weekdays, or none any more, from the opened occurrence on. What has taken place stays where it was. */
function planNewRule(
  old: ScheduleRecord,
  { fields, scope, day }: EventEdit & { day: string },
  now: number,
  isFollowed: boolean,
): EventPlan {
  const open = firstOpenDay(old, now)
  const own = scope === 'all' ? later(day, open) : day
  if (!fields.repeatDays) {
    if (own < open && Object.keys(fields).length === 1) return cutAt(old, open)
    const next = nextDayOf(old, own)
    const kept = next && next < open ? startingOn({ ...old, ...cutBefore(old, open) }, next) : undefined
    return cutAt(old, own, kept, { ...timesOn(old, own), ...fields })
  }
  const { startTime } = fields
  const here = bringHere(old, own, startTime)
  // Weekdays alone leave the series its clock, or its hour at home would change when the clocks do.
  const { series, day: shown } = startTime === undefined ? { series: old, day: own } : here
  const asked = startTime === undefined ? own : localDay(startTime)
  const repeatDays = shiftWeekdays(fields.repeatDays, daysBetween(here.day, shown))
  const from = later(asked, firstOpenDay(series, now))
  const next = nextRuleDay(repeatDays, shiftDay(from, -1)) ?? from
  const end = own < open ? open : shiftDay(own, Math.min(0, daysBetween(shown, from)))
  if (isFollowed && series.repeatEndTime && startOfRuleDay(series, next) > series.repeatEndTime) return cutAt(old, end)
  return cutAt(old, end, { ...fields, ...startingOn({ ...series, ...fields, repeatDays }, next) })
}

/** The first day whose occurrence has not begun yet, if there is one. */
export function firstOpenDay(series: ScheduleRecord, now: number): string {
  const today = ruleDay(series, now)
  return occurrenceOn(series, today).start <= now ? shiftDay(today, 1) : today
}

/**
 * A series from elsewhere by the clock here, as whoever opens one of its occurrences sees it. With another hour on the
 * same day of the series, it may be on another day here.
 */
export function bringHere(
  series: ScheduleRecord,
  day: string,
  newStart?: number,
): { series: ScheduleRecord; day: string } {
  if (clockOf(series) === HERE) return { series, day }
  const occurrence = occurrenceOn(series, day)
  const isSameDay = newStart !== undefined && !daysMoved(series, occurrence.start, newStart)
  const repeatStartTime = isSameDay ? newStart : occurrence.start
  const dayHere = localDay(repeatStartTime)
  const shift = daysBetween(day, dayHere)
  const repeatEndTime = series.repeatEndTime && timeOn(shiftDay(ruleDay(series, series.repeatEndTime), shift + 1)) - 1
  const times = { ...timeFields(occurrence), repeatStartTime }
  return {
    series: { ...series, ...times, repeatDays: shiftWeekdays(series.repeatDays, shift), repeatEndTime },
    day: dayHere,
  }
}

/** The stored record takes the first series that is left, so that links and other devices still find it. */
function cutAt(old: ScheduleRecord, cutDay: string, rest?: Patch, single?: Patch): EventPlan {
  const [update, ...others] = [cutBefore(old, cutDay), rest].filter((patch) => patch !== undefined)
  const copy = copyOf(old)
  return {
    create: [...(single ? [asSingle({ ...copy, ...single })] : []), ...others.map((patch) => ({ ...copy, ...patch }))],
    cutDay,
    update,
  }
}

/** Undefined when nothing is left. */
export function cutBefore(series: ScheduleRecord, day: string): Patch | undefined {
  if (day <= firstDayOf(series)) return undefined
  return { repeatEndTime: Math.min(startOfRuleDay(series, day) - 1, series.repeatEndTime || Infinity) }
}

function continueAfter(series: ScheduleRecord, day: string): Patch | undefined {
  const next = nextDayOf(series, day)
  return next ? startingOn(series, next) : undefined
}

function startingOn(series: ScheduleRecord, day: string): Patch {
  const times = timesOn(series, day)
  const { startTime: repeatStartTime } = times
  const { repeatDays = '', repeatEndTime } = series
  // A series that ended before its start would be shown on no day.
  const endOfFirst = startOfRuleDay({ ...series, ...times }, shiftDay(day, 1)) - 1
  return {
    ...times,
    repeatDays,
    repeatStartTime,
    repeatEndTime: repeatEndTime ? Math.max(repeatEndTime, endOfFirst) : 0,
  }
}

function timesOn(series: ScheduleRecord, day: string) {
  const clock = clockOf(series)
  const occurrence = occurrenceOn(series, day, clock)
  return clock === HERE ? timeFields(occurrence) : timeFields(occurrence, clock, series.timeZone ?? '')
}

/** Outside tools also store when the reminder comes. That follows from start and lead, whoever changes them. */
function withReminders(old: ScheduleRecord, { create, update, ...plan }: EventPlan): EventPlan {
  // The cloud may answer it as text.
  if (!old.remindTime && old.remindTime !== 0) return { ...plan, create, update }
  const reminded = <T extends Patch>(fields: T): T => {
    const { startTime, advanceTime = 0 } = { ...old, ...fields }
    return { ...fields, remindTime: advanceTime === NO_REMINDER ? 0 : startTime - advanceTime }
  }
  return { ...plan, create: create.map(reminded), update: update && reminded(update) }
}

const COPIED = [
  'type',
  'startTimeStr',
  'endTimeStr',
  'timeZone',
  'hasScheduleTime',
  'advanceTime',
  'allDayAdvTime',
  'configTime',
  'repeatDays',
  'repeatStartTime',
  'repeatEndTime',
  'extInfo',
] as const satisfies readonly (keyof EventFields)[]

/** A new record belongs to no notebook, so the remark has to stand where computers look for it. */
export function copyOf(event: ScheduleRecord): EventFields {
  const fields: Partial<EventFields> = Object.fromEntries(
    COPIED.flatMap((name) => (name in event ? [[name, event[name]]] : [])),
  )
  const { startTime, endTime, startDay, endDay } = event
  return {
    ...fields,
    startTime,
    endTime,
    startDay,
    endDay,
    title: subjectOf(event),
    summary: remarkOf(event),
    desc: event.desc ?? '',
  }
}

function asSingle({
  repeatDays: _days,
  repeatStartTime: _start,
  repeatEndTime: _end,
  ...event
}: EventFields): EventFields {
  return event
}

const later = (day: string, other: string): string => (day > other ? day : other)
