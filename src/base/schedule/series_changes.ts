/** Which events a change of one occurrence comes to. */
import type { ScheduleRecord } from '../model/schedule_model.ts'
import { addDays, daysBetween, localDay, shiftDay } from '../utils/local_days.ts'
import {
  type EventDeletion,
  type EventEdit,
  type Patch,
  planEventDeletion,
  planEventEdit,
  planSeriesAfter,
  timeFields,
} from './event_changes.ts'
import { type PartEdit, type PartPlan, laterEditOf, planLaterPart } from './later_parts.ts'
import { type OpenedEvent, type Place, locate } from './opened_event.ts'
import {
  daysMoved,
  firstDayOf,
  firstStartOf,
  isRuleDay,
  isWeekly,
  nextDayOf,
  nextRuleDay,
  occurrenceOn,
  ruleDay,
} from './repeat_rule.ts'
import { type SeriesPart, reaches } from './series_overlaps.ts'
import { type ShownEdit, joinTimes, shownOf, timesOf } from './shown_times.ts'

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

/** What is known of a change that is made once more. */
interface FormerEdit {
  /** What held the occurrence then: others are changed where they were the same. */
  readonly held: ScheduleRecord
  /** What the change has created, as far as others have it already. */
  readonly made: readonly ScheduleRecord[]
  /** All of it has gone up, so only what somebody has taken back unknowingly is changed again. */
  readonly isSent: boolean
}

/** Empty when nobody holds the occurrence any more. It comes last, so that it is still there after a failure. */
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
  const rest = held ? placesBehind(held, start, places) : []
  const own = isCarriedOut(opened, held, former)
    ? undefined
    : held
      ? fromRuleDay(ownEditOf(held, asked, rest.length > 0), asked, now)
      : editFromNext(places, shared, old)

  const from = scope === 'all' && held ? firstStartOf(held.record) : start
  const isLater = (place: Place) => (place.record === held?.record && former?.isSent) || place.start > from
  const later = shared ? places.filter((one) => one.record !== own?.record && isLater(one)) : []
  const newStart = edit.fields.startTime
  const isMoved = scope === 'future' && isWeekly(old) && newStart !== undefined
  const shift = isMoved ? daysBetween(localDay(start), localDay(newStart)) : 0
  // Others may have changed all of them alike.
  const { repeatDays } = rest.find(({ record }) => record.repeatDays)?.record ?? old
  const alike = held?.record.repeatDays ? held.record : held && { ...withWordsOf(old, held.record), repeatDays }
  const known = own && alike ? [old, alike] : [old]
  const edits = later.map((part) => laterEditOf(part, known, shared, shift))
  const all = own ? [...edits, own] : edits
  const alone = repeated.flatMap((part) => {
    const { repeatDays: _rule, repeatEndTime: _end, ...ofOne } = (part.cutDay === day ? fields : shared) ?? {}
    return part.cutDay < day ? [] : planLaterPart(laterEditOf(part, [old], ofOne), now)
  })

  const end = shared?.repeatEndTime
  const isOver = ({ record }: PartEdit) => !!end && !!record.repeatDays && firstStartOf(record) > end
  const left = all.filter((one) => !isOver(one))
  // A shorter series stays as short as others have made it.
  const mayGrow = !former || !end || end > (old.repeatEndTime || Infinity)
  // Only who changes the last occurrence, and knows that it is the last, gets another one behind the end.
  const isLast =
    own?.record.repeatEndTime === old.repeatEndTime && !isFollowed(own?.record ?? old, start, places, shared)
  return [
    ...alone,
    ...all.filter(isOver).map(({ record }) => ({ record, plan: { create: [] } })),
    ...(end === undefined ? left : withLastDay(left, end ?? 0, mayGrow)).flatMap((one) => {
      if (one.record !== own?.record) return planLaterPart(one, now, start)
      const plan = planEventEdit(one.record, one, now, !isLast)
      return plan ? [{ record: one.record, plan }] : []
    }),
  ]
}

/** Others may have moved the event, or made a series of it: all of that changes along, where it was the same. */
function planEditOfSingle(event: OpenedEvent, edit: EventEdit, now: number, former?: FormerEdit): PartPlan[] {
  const { opened } = event
  const { places, ...found } = locate(event, firstDayOf(opened))
  // Others may have made it the first one of a series, where it stands already.
  const isThere = ({ record }: Place) => !record.repeatDays && firstDayOf(record) === firstDayOf(opened)
  const held = found.held ?? places.find(isThere)
  const old = former?.held ?? held?.record
  if (!old) return []
  // The end of a series is set where there is one.
  const { repeatEndTime: _end, ...ofEvent } = edit.fields
  const fields = ofEvent.repeatDays ? edit.fields : ofEvent
  const { startTime, configTime: _kind, ...others } = fields
  const { hasScheduleTime: _has, advanceTime: _lead, allDayAdvTime: _allDay, ...words } = others
  const shown = shownOf(opened, '', edit)
  const isOtherDay = startTime !== undefined && localDay(startTime) !== localDay(shown.start)
  const scope = isOtherDay && !fields.repeatDays ? 'one' : edit.scope
  const asked = { ...edit, fields, scope, shown }
  const joined = joinTimes(asked, old, firstDayOf(opened))
  const shared = scope === 'one' ? edit.following : joined
  const hasSeries = places.some(({ record }) => record.repeatDays && !former?.made.includes(record))
  const own = held && !isCarriedOut(opened, held, former) ? ownEditOf(held, asked, hasSeries) : undefined
  // Who has moved an event, and sees a single one, sets the hour of that one. A form sends the reminder along with it.
  const ofOthers = startTime === undefined ? others : words
  const isApart = !!held && !held.record.repeatDays
  const rest = places.filter(({ record }) => record !== own?.record)
  const ofPlace = (place: Place) => (isApart ? (place === held ? joined : ofOthers) : shared)
  const changes = rest.flatMap((place) => planLaterPart(laterEditOf(place, [old], ofPlace(place)), now))
  if (!own) return changes
  const first = own.record.repeatDays ? undefined : firstOfSeries(own, { ...edit, shown })
  const plan = first ? planSeriesAfter(own.record, own.fields, first) : planEventEdit(own.record, own, now, true)
  return plan ? [...changes, { record: own.record, plan }] : changes
}

/** What a new series would begin with, if others had not moved that event to another day. */
function firstOfSeries({ record, fields }: PartEdit, edit: ShownEdit): Patch | undefined {
  const { startTime = edit.shown.start, endTime = edit.shown.end } = edit.fields
  const isMoved = daysMoved(record, startTime, fields.startTime ?? timesOf(record, '').start) !== 0
  if (!fields.repeatDays || !isMoved) return undefined
  const { configTime, hasScheduleTime, advanceTime, allDayAdvTime } = edit.shown
  const kind = configTime === record.configTime ? {} : { configTime, hasScheduleTime, advanceTime, allDayAdvTime }
  return { ...kind, ...edit.fields, ...timeFields({ start: startTime, end: endTime }) }
}

/** Half of a change may be there already, while the event that was opened, or its series, has the occurrence still. */
function isCarriedOut(opened: ScheduleRecord, held: Place | undefined, former: FormerEdit | undefined): boolean {
  if (!former?.made.length || former.isSent) return !!former?.isSent
  return !held || former.made.includes(held.record) || !(held.record.repeatDays || held.record.uuid === opened.uuid)
}

/** `hasSeries`: a single one leaves the weekdays to what repeats beside it. */
function ownEditOf({ record, day }: Place, edit: ShownEdit, hasSeries: boolean): PartEdit {
  const { repeatDays, repeatEndTime: _end, ...ofOne } = edit.fields
  const isSingle = !record.repeatDays && (hasSeries || !repeatDays)
  const fields = joinTimes({ ...edit, fields: isSingle ? ofOne : edit.fields }, record, day)
  const { start, end } = timesOf(record, day)
  const days = daysMoved(record, start, edit.shown.start)
  // Where others have moved it to a later weekday, the new one may come before that.
  if (!record.repeatDays || !repeatDays || fields.startTime || days >= 0) return { ...edit, record, fields, day }
  const times = timeFields({ start: addDays(start, days).getTime(), end: addDays(end, days).getTime() })
  return { ...edit, record, fields: { ...fields, ...times }, day }
}

/** What there is of a series behind one of its occurrences. */
function placesBehind({ cutDay }: Place, start: number, places: readonly Place[]): Place[] {
  const isBehind = (one: Place) => (one.record.repeatDays ? one.start > start : one.cutDay > cutDay)
  return places.filter(isBehind).toSorted((one, other) => one.start - other.start)
}

/** The last one that is left of a series repeats again from the first of its new weekdays on, as the series would. */
function fromRuleDay(own: PartEdit, { fields, shown }: ShownEdit, now: number): PartEdit {
  const event = { ...own.record, ...own.fields }
  const { repeatDays } = event
  const { start, end } = occurrenceOn(event, firstDayOf(event))
  if (own.record.repeatDays || !repeatDays || start <= now) return own
  const asked = localDay(fields.startTime ?? shown.start)
  const days = daysBetween(localDay(start), nextRuleDay(repeatDays, shiftDay(asked, -1)) ?? asked)
  const times = timeFields({ start: addDays(start, days).getTime(), end: addDays(end, days).getTime() })
  return { ...own, fields: { ...own.fields, ...times } }
}

/** One that was moved has its own times, but its words may be those of all later ones. */
const withWordsOf = (series: ScheduleRecord, { title = '', summary = '', desc, extInfo, sn }: ScheduleRecord) => ({
  ...series,
  title,
  summary,
  desc,
  extInfo,
  sn,
})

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
