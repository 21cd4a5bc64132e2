/**
 * Which events a change of one occurrence comes to. Since somebody opened it, its series may have been cut, here or on
 * another computer, and the occurrence may have become an event of its own.
 */
import type { ScheduleRecord } from '../model/schedule_model.ts'
import { addDays, daysBetween, localDay, shiftDay } from '../utils/local_days.ts'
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
  const { record: opened } = event.opened
  if (scope === 'all' && opened.repeatDays) return planDeletion(event, { day: firstDayOf(opened), scope: 'future' })
  const { start, places, held } = locate(event, day)
  return places.flatMap((place) => {
    const { record, day: own } = place
    if (place === held) return [{ record, plan: planEventDeletion(record, own, scope === 'future') }]
    if (scope !== 'future') return []
    // On a journey an earlier part may have its last time on the same day.
    const from = occurrenceOn(record, own).start < start ? shiftDay(own, 1) : own
    const isLater = record.repeatDays ? reaches(record, from) : firstStartOf(record) >= start
    return isLater ? [{ record, plan: planEventDeletion(record, from, true) }] : []
  })
}

/**
 * Empty when nobody holds the occurrence any more. It comes last, so that it is still there after a failure. `former` is the
 * event that held it when the change was first made.
 */
export function planEdit(event: OpenedEvent, edit: EventEdit, now: number, former?: ScheduleRecord): PartPlan[] {
  const { parts, opened } = event
  const { scope, day = firstDayOf(opened.record), following } = edit
  const { start, places, ...found } = locate(event, day)
  const held = (scope === 'all' && places.find(({ record }) => record === opened.record)) || found.held
  if (!held) return []
  const old = held.record
  const isSeries = !!opened.record.repeatDays
  const { repeatDays: _rule, ...ofOne } = edit.fields
  const moved = !former || old.repeatDays ? 0 : daysBetween(localDay(start), localDay(firstStartOf(old)))
  const fields = { ...(isSeries && !old.repeatDays ? ofOne : edit.fields), ...hourOn(edit.fields, start, moved) }
  const own: EventEdit = { ...edit, fields, day: held.day }
  const shared = scope === 'one' ? following : edit.fields
  const from = scope === 'all' ? firstStartOf(old) : start
  const later = isSeries && shared ? places.filter((part) => part !== held && firstStartOf(part.record) > from) : []
  const isMoved = scope === 'future' && weekdaysOf(old.repeatDays).length === 1 && own.fields.startTime !== undefined
  const shift = isMoved ? daysBetween(localDay(start), localDay(own.fields.startTime ?? 0)) : 0
  const edits = later.map((part) => ({ record: part.record, ...laterEditOf(part, former ?? old, shared ?? {}, shift) }))
  const all = [...edits, { record: old, ...own }]
  const end = shared?.repeatEndTime
  const isOver = ({ record }: PartEdit) => !!end && !!record.repeatDays && firstStartOf(record) > end
  const left =
    end === undefined
      ? all
      : withLastDay(
          all.filter((one) => !isOver(one)),
          end ?? 0,
        )
  return [
    ...all.filter(isOver).map(({ record }) => ({ record, plan: { create: [] } })),
    ...left.flatMap(({ record, ...one }) => {
      if (record !== old && !Object.keys(one.fields).length) return []
      const isEnd = record !== old && one.fields.repeatDays === ''
      const plan = isEnd ? planEnd(record, now) : planEventEdit(record, one, now, isFollowed(record, parts))
      return plan ? [{ record, plan }] : []
    }),
  ]
}

type PartEdit = EventEdit & { readonly record: ScheduleRecord }

/** The last day of a series is that of its last part; an earlier one never grows. */
function withLastDay(edits: readonly PartEdit[], end: number): PartEdit[] {
  const series = edits.filter(({ record }) => record.repeatDays)
  const last = series.toSorted((one, other) => firstStartOf(other.record) - firstStartOf(one.record))[0]
  return edits.map((one) => {
    const { repeatEndTime: _end, ...fields } = one.fields
    const isShorter = !!one.record.repeatDays && end > 0 && reaches(one.record, ruleDay(one.record, end + 1))
    return { ...one, fields: one === last || isShorter ? { ...fields, repeatEndTime: end } : fields }
  })
}

/** Who has set another hour does not mean the day, which may have been changed since. */
function hourOn({ startTime, endTime }: Fields, start: number, days: number): Fields {
  if (!days || !startTime || !endTime || localDay(startTime) !== localDay(start)) return {}
  return timeFields({ start: addDays(startTime, days).getTime(), end: addDays(endTime, days).getTime() })
}

/** What has not begun yet goes. */
function planEnd(series: ScheduleRecord, now: number): EventPlan | undefined {
  const day = firstOpenDay(series, now)
  return reaches(series, day) ? planEventDeletion(series, day, true) : undefined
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

/** The start of an occurrence, its day by the clock of each part, and the part that holds it now. */
function locate({ parts, opened }: OpenedEvent, day: string) {
  const { record: old, cutDay: openedCut } = opened
  const { repeatDays } = old
  const start = repeatDays ? occurrenceOn(old, day).start : firstStartOf(old)
  const places = parts.map((part) => {
    const isSameDay = part === opened || isWholeDays(old)
    return { ...part, day: isSameDay ? day : ruleDay(part.record, start) }
  })
  const place = repeatDays ? day : openedCut
  const holds = ({ record, cutDay, day: own }: (typeof places)[number]) =>
    record.repeatDays ? (!!repeatDays || !place) && occursOn(record, own) : cutDay === place
  // One that was moved is looked for last: its day may be that of another time zone.
  const rankOf = ({ record }: SeriesPart) => (record === old ? 0 : !record.repeatDays === !repeatDays ? 1 : 2)
  const held = places.toSorted((one, other) => rankOf(one) - rankOf(other)).find(holds)
  return { start, places, held }
}

const firstStartOf = (record: ScheduleRecord): number => occurrenceOn(record, firstDayOf(record)).start
