/**
 * Which events a change of one occurrence comes to. Since somebody opened it, its series may have been cut, here or on
 * another computer, and the occurrence may have become an event of its own.
 */
import type { ScheduleRecord } from '../model/schedule_model.ts'
import { daysBetween, localDay, shiftDay } from '../utils/local_days.ts'
import { isWholeDays } from './event_clock.ts'
import {
  type EventDeletion,
  type EventEdit,
  type EventFields,
  type EventPlan,
  firstOpenDay,
  planEventDeletion,
  planEventEdit,
  remarkOf,
  subjectOf,
  timeFields,
} from './event_changes.ts'
import { reminderChoice } from './reminders.ts'
import { firstDayOf, isRuleDay, occurrenceOn, occursOn, ruleDay, weekdaysOf } from './repeat_rule.ts'
import { type SeriesPart, reaches } from './series_overlaps.ts'

export interface OpenedEvent {
  /** What was made of one event and is still there. */
  readonly parts: readonly SeriesPart[]
  /** One of them, or one that has been deleted since. */
  readonly opened: SeriesPart
}

export interface PartPlan {
  readonly record: ScheduleRecord
  readonly plan: EventPlan
}

type Fields = Partial<EventFields>

/** Empty when there is nothing left to delete. */
export function planDeletion(event: OpenedEvent, { day, scope }: EventDeletion): PartPlan[] {
  const { parts, opened } = event
  if (scope === 'series') return planDeletion(event, { day: firstDayOf(opened.record), scope: 'future' })
  const isWhole = scope === 'all' && parts.includes(opened)
  const held = isWhole ? opened : holderOf(event, day)
  const start = startOf(event, day)
  return parts.flatMap((part) => {
    if (part !== held && scope !== 'future') return []
    const { record } = part
    const own = dayIn(record, event, day)
    if (part === held)
      return [{ record, plan: planEventDeletion(record, own, scope === 'all' && !isWhole ? 'one' : scope) }]
    // On a journey an earlier part may have its last time on the same day.
    const from = occurrenceOn(record, own).start < start ? shiftDay(own, 1) : own
    const isLater = record.repeatDays ? reaches(record, from) : firstStartOf(record) >= start
    return isLater ? [{ record, plan: planEventDeletion(record, from, scope) }] : []
  })
}

/** Empty when nobody holds the occurrence any more. It comes last, so that it is still there after a failure. */
export function planEdit(event: OpenedEvent, edit: EventEdit, now: number): PartPlan[] {
  const { parts, opened } = event
  const { scope, day = firstDayOf(opened.record), following } = edit
  const held = scope === 'all' && parts.includes(opened) ? opened : holderOf(event, day)
  if (!held) return []
  const old = held.record
  const isSeries = !!opened.record.repeatDays
  const { repeatDays: _rule, ...ofOne } = edit.fields
  const own: EventEdit = {
    ...edit,
    fields: isSeries && !old.repeatDays ? ofOne : edit.fields,
    day: dayIn(old, event, day),
  }
  const start = startOf(event, day)
  const shared = scope === 'one' ? following : edit.fields
  const later = isSeries && shared ? parts.filter((part) => part !== held && firstStartOf(part.record) > start) : []
  const isMoved = scope === 'future' && weekdaysOf(old.repeatDays).length === 1 && own.fields.startTime !== undefined
  const shift = isMoved ? daysBetween(localDay(start), localDay(own.fields.startTime ?? 0)) : 0
  const edits = later.map((part) => ({ record: part.record, ...laterEditOf(part, old, shared ?? {}, shift) }))
  return [...edits.filter(({ fields }) => Object.keys(fields).length), { record: old, ...own }].flatMap(
    ({ record, ...one }) => {
      const isEnd = record !== old && one.fields.repeatDays === ''
      const plan = isEnd ? planEnd(record, now) : planEventEdit(record, one, now, isFollowed(record, parts))
      return plan ? [{ record, plan }] : []
    },
  )
}

/** What has not begun yet goes. */
function planEnd(series: ScheduleRecord, now: number): EventPlan | undefined {
  const day = firstOpenDay(series, now)
  return reaches(series, day) ? planEventDeletion(series, day, 'future') : undefined
}

const isFollowed = (record: ScheduleRecord, parts: readonly SeriesPart[]): boolean =>
  parts.some(({ record: one }) => one.repeatDays === record.repeatDays && firstStartOf(one) > firstStartOf(record))

/** A later event takes over what there still is as it was in `old`. */
function laterEditOf({ record, cutDay }: SeriesPart, old: ScheduleRecord, fields: Fields, shift: number): EventEdit {
  const isSame = (valueOf: (event: ScheduleRecord) => unknown) => valueOf(old) === valueOf(record)
  const take = (isTaken: boolean, ...names: (keyof EventFields)[]): Fields =>
    Object.fromEntries(
      names.flatMap((name) =>
        isTaken && name in fields && fields[name] !== record[name] ? [[name, fields[name]]] : [],
      ),
    )
  const rule = take(!!record.repeatDays && record.repeatDays === old.repeatDays, 'repeatDays')
  const day = rule.repeatDays ? freeFrom(record, cutDay) : firstDayOf(record)
  const { start, end } = occurrenceOn(record, day)
  const hasOldTimes = isSame((one) => JSON.stringify([occurrenceOn(one, day), isWholeDays(one)]))
  const days = isRuleDay(old.repeatDays, day) && !rule.repeatDays ? shift : 0
  const moved = occurrenceOn({ ...old, ...fields }, shiftDay(localDay(start), days))
  const isMoved = hasOldTimes && fields.startTime !== undefined && (moved.start !== start || moved.end !== end)
  // A lead in front of a clock time and one in front of a whole day are not the same.
  const isSameKind = hasOldTimes || (fields.configTime ?? record.configTime) === record.configTime
  const news: Fields = {
    ...rule,
    ...take(isSame(subjectOf), 'title'),
    ...take(isSame(remarkOf), 'summary', 'desc'),
    ...take((old.extInfo || '[]') === (record.extInfo || '[]'), 'extInfo'),
    ...take(isSameKind && isSame(reminderChoice), 'hasScheduleTime', 'advanceTime', 'allDayAdvTime'),
    ...take(hasOldTimes, 'configTime'),
    ...(isMoved && timeFields(moved)),
  }
  return { fields: news, day, scope: 'future' }
}

/** Before the first day of a part there may be a week from which an occurrence was deleted. */
function freeFrom(record: ScheduleRecord, cutDay: string): string {
  const first = firstDayOf(record)
  const days = [1, 2, 3, 4, 5, 6, 7].map((count) => shiftDay(first, -count))
  const last = days.find((day) => isRuleDay(record.repeatDays, day)) ?? ''
  return [cutDay, shiftDay(last, 1)].toSorted().at(-1) ?? first
}

/** One that was moved is looked for last: its day may be that of another time zone. */
function holderOf(event: OpenedEvent, day: string): SeriesPart | undefined {
  const { parts, opened } = event
  const { repeatDays } = opened.record
  const place = repeatDays ? day : opened.cutDay
  const holds = ({ record, cutDay }: SeriesPart) => {
    if (!record.repeatDays) return cutDay === place
    return (!!repeatDays || !place) && occursOn(record, dayIn(record, event, day))
  }
  const rankOf = (part: SeriesPart) => (part === opened ? 0 : !part.record.repeatDays === !repeatDays ? 1 : 2)
  return parts.toSorted((one, other) => rankOf(one) - rankOf(other)).find(holds)
}

/** The day of the occurrence by the clock of another part. */
const dayIn = (record: ScheduleRecord, event: OpenedEvent, day: string): string =>
  record === event.opened.record || isWholeDays(event.opened.record) ? day : ruleDay(record, startOf(event, day))

const startOf = ({ opened: { record } }: OpenedEvent, day: string): number =>
  record.repeatDays ? occurrenceOn(record, day).start : firstStartOf(record)

const firstStartOf = (record: ScheduleRecord): number => occurrenceOn(record, firstDayOf(record)).start
