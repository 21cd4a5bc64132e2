/** Which events a change of one occurrence comes to. */
import type { ScheduleRecord } from '../model/schedule_model.ts'
import { daysBetween, localDay, shiftDay } from '../utils/local_days.ts'
import {
  type EventDeletion,
  type EventEdit,
  type Patch,
  planEventDeletion,
  planEventEdit,
  timeFields,
} from './event_changes.ts'
import { type PartEdit, type PartPlan, laterEditOf, planLaterPart } from './later_parts.ts'
import { type OpenedEvent, type Place, locate } from './opened_event.ts'
import { type FormerEdit, fromRuleDay, isCarriedOut, ownEditOf } from './own_edit.ts'
import { firstDayOf, firstStartOf, isRuleDay, isWeekly, nextDayOf, occurrenceOn, ruleDay } from './repeat_rule.ts'
import { type SeriesPart, reaches } from './series_overlaps.ts'
import { type ShownEdit, joinTimes, shownOf } from './shown_times.ts'
import { planEditOfSingle } from './single_changes.ts'

/** Empty when there is nothing left to delete. */
export function planDeletion(event: OpenedEvent, deletion: EventDeletion): PartPlan[] {
  const { opened, parts, repeated = [] } = event
  const gone = ({ record }: SeriesPart): PartPlan => ({ record, plan: { create: [] } })
  const { day, scope } = deletion
  // A single event goes as a whole, also when somebody has made a series of it.
  if (!opened.repeatDays || scope === 'all') return [...repeated, ...parts].map(gone)
  const { start, places, held, holds } = locate(event, day, true)
  const alone = repeated.filter(({ cutDay }) => (scope === 'future' ? cutDay >= day : cutDay === day))
  const changes = places.flatMap((place) => {
    const { record, day: own } = place
    // Of a meeting that was moved its old place may still be there, too.
    const isHeld = place === held || (event.isAgain && !record.repeatDays && holds(place))
    if (isHeld) return [{ record, plan: planEventDeletion(record, own, scope === 'future') }]
    if (scope !== 'future') return []
    // On a journey an earlier part may have its last time on the same day.
    const from = occurrenceOn(record, own).start < start ? shiftDay(own, 1) : own
    const isLater = record.repeatDays ? reaches(record, from) : place.start >= start
    return isLater ? [{ record, plan: planEventDeletion(record, from, true) }] : []
  })
  return [...alone.map(gone), ...changes]
}

/** A change of a series, with where its occurrences are by now. */
interface SeriesChange {
  readonly asked: ShownEdit
  /** What others had to be like to change along. */
  readonly old: ScheduleRecord
  /** What also holds for the later ones. */
  readonly shared: Patch | undefined
  /** Of the occurrence that was opened. */
  readonly start: number
  readonly places: readonly Place[]
  readonly held: Place | undefined
  readonly former: FormerEdit | undefined
}

/**
 * Changes the event that holds the occurrence now, and each later part where that was the same. Empty when nobody holds
 * the occurrence any more. Its event comes last, so that it is still there after a failure.
 */
export function planEdit(event: OpenedEvent, edit: EventEdit, now: number, former?: FormerEdit): PartPlan[] {
  const { opened, repeated = [] } = event
  if (!opened.repeatDays) return planEditOfSingle(event, edit, now, former)
  const { scope, day = firstDayOf(opened), following } = edit
  const { start, places, ...found } = locate(event, day)
  const held = (scope === 'all' && places.find(({ record }) => record.uuid === opened.uuid)) || found.held
  const holder = former?.held ?? held?.record
  if (!holder) return []
  // One that was moved does not tell how the later ones were.
  const old = holder.repeatDays ? holder : opened
  const asked = { ...edit, shown: shownOf(opened, day, edit) }
  const fields = joinTimes(asked, old, day)
  const shared = scope === 'one' ? following : fields
  const change = { asked, old, shared, start, places, held, former }
  const own = isCarriedOut(opened, held, former) ? undefined : ownEdit(change, now)
  return [
    ...planRepeated(repeated, day, old, fields, shared, now),
    ...planUntilEnd(change, laterEdits(change, own), own, now),
  ]
}

function ownEdit({ asked, old, shared, start, places, held }: SeriesChange, now: number): PartEdit | undefined {
  if (!held) return editFromNext(places, shared, old)
  const hasRest = placesBehind(held, start, places).length > 0
  return fromRuleDay(ownEditOf(held, asked, hasRest), asked, now)
}

function laterEdits({ asked, old, shared, start, places, held, former }: SeriesChange, own?: PartEdit): PartEdit[] {
  if (!shared) return []
  const { scope, fields } = asked
  const from = scope === 'all' && held ? firstStartOf(held.record) : start
  const isLater = (place: Place) => place.start > from || (place.record === held?.record && former?.isSent)
  const later = places.filter((one) => one.record !== own?.record && isLater(one))
  const known = own && held ? [old, changedAlike(held, placesBehind(held, start, places), old)] : [old]
  const shift = scope === 'future' && isWeekly(old) ? daysFrom(start, fields.startTime) : 0
  return later.map((part) => laterEditOf(part, known, shared, shift))
}

/** Where the change brings a new last day, series that begin only behind it go. */
function planUntilEnd(
  { old, shared, start, places, former }: SeriesChange,
  later: readonly PartEdit[],
  own: PartEdit | undefined,
  now: number,
): PartPlan[] {
  const edits = own ? [...later, own] : later
  const end = shared?.repeatEndTime
  const isOver = ({ record }: PartEdit) => !!end && !!record.repeatDays && firstStartOf(record) > end
  const left = edits.filter((one) => !isOver(one))
  // A shorter series stays as short as others have made it.
  const mayGrow = !former || !end || end > (old.repeatEndTime || Infinity)
  // Only who changes the last occurrence, and knows that it is the last, gets another one behind the end.
  const isLast =
    own?.record.repeatEndTime === old.repeatEndTime && !isFollowed(own?.record ?? old, start, places, shared)
  return [
    ...edits.filter(isOver).map(({ record }) => ({ record, plan: { create: [] } })),
    ...(end === undefined ? left : withLastDay(left, end ?? 0, mayGrow)).flatMap((one) => {
      if (one.record !== own?.record) return planLaterPart(one, now, start)
      const plan = planEventEdit(one.record, one, now, !isLast)
      return plan ? [{ record: one.record, plan }] : []
    }),
  ]
}

const daysFrom = (start: number, newStart = start): number => daysBetween(localDay(start), localDay(newStart))

/** Others may have changed all of a series alike, so what holds the occurrence now tells how the later ones are. */
function changedAlike({ record }: Place, rest: readonly Place[], old: ScheduleRecord): ScheduleRecord {
  if (record.repeatDays) return record
  // One that was moved has its own times, but its words may be those of all later ones.
  const { title = '', summary = '', desc, extInfo, sn } = record
  const { repeatDays } = rest.find((one) => one.record.repeatDays)?.record ?? old
  return { ...old, title, summary, desc, extInfo, sn, repeatDays }
}

/** `repeated`: moved occurrences that others have made series of since. They keep their own rule. */
function planRepeated(
  repeated: readonly SeriesPart[],
  day: string,
  old: ScheduleRecord,
  fields: Patch,
  shared: Patch | undefined,
  now: number,
): PartPlan[] {
  return repeated.flatMap((part) => {
    if (part.cutDay < day) return []
    const { repeatDays: _rule, repeatEndTime: _end, ...ofOne } = (part.cutDay === day ? fields : shared) ?? {}
    return planLaterPart(laterEditOf(part, [old], ofOne), now)
  })
}

/** What there is of a series behind one of its occurrences. */
function placesBehind({ cutDay }: Place, start: number, places: readonly Place[]): Place[] {
  const isBehind = (one: Place) => (one.record.repeatDays ? one.start > start : one.cutDay > cutDay)
  return places.filter(isBehind).toSorted((one, other) => one.start - other.start)
}

/** What holds from an occurrence on that is gone by now holds from the next one on. */
function editFromNext(places: readonly Place[], fields: Patch = {}, old: ScheduleRecord): PartEdit | undefined {
  if (!Object.keys(fields).length) return undefined
  return places.flatMap(({ record, day }): PartEdit[] => {
    const next = record.repeatDays && firstDayOf(record) <= day ? nextDayOf(record, day) : undefined
    if (!next) return []
    const times = fields.startTime === undefined ? {} : timeFields(occurrenceOn({ ...old, ...fields }, next))
    return [{ record, day: next, scope: 'future', fields: { ...fields, ...times } }]
  })[0]
}

/** The last day of a series is that of its last part; an earlier one never grows. */
function withLastDay(edits: readonly PartEdit[], end: number, mayGrow: boolean): PartEdit[] {
  const series = edits.filter(({ record }) => record.repeatDays)
  const last = series.toSorted((one, other) => firstStartOf(other.record) - firstStartOf(one.record))[0]
  return edits.map((one) => {
    if (!one.record.repeatDays) return one
    const { repeatEndTime: _end, ...fields } = one.fields
    const isShorter = end > 0 && reaches(one.record, ruleDay(one.record, end + 1))
    return { ...one, fields: (one === last && mayGrow) || isShorter ? { ...fields, repeatEndTime: end } : fields }
  })
}

/** Whether something comes behind the occurrence for the new rule already. A moved one stands for its old day. */
const isFollowed = (series: ScheduleRecord, start: number, places: readonly Place[], fields: Patch = {}): boolean =>
  places.some(({ record: { repeatDays }, cutDay, start: first }) => {
    const isForRule = repeatDays ? repeatDays === series.repeatDays : isRuleDay(fields.repeatDays, cutDay)
    return first > start && isForRule
  })
