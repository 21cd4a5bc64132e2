/** What a change comes to of an event that was opened as a single one. */
import type { ScheduleRecord } from '../model/schedule_model.ts'
import { localDay } from '../utils/local_days.ts'
import { type EventEdit, type Patch, planEventEdit, planSeriesAfter, timeFields } from './event_changes.ts'
import { type PartEdit, type PartPlan, laterEditOf, planLaterPart } from './later_parts.ts'
import { type OpenedEvent, type Place, locate } from './opened_event.ts'
import { type FormerEdit, isCarriedOut, ownEditOf } from './own_edit.ts'
import { daysMoved, firstDayOf } from './repeat_rule.ts'
import { type ShownEdit, joinTimes, shownOf, timesOf } from './shown_times.ts'

/** Others may have moved the event, or made a series of it: all of that changes along, where it was the same. */
export function planEditOfSingle(event: OpenedEvent, edit: EventEdit, now: number, former?: FormerEdit): PartPlan[] {
  const { opened } = event
  const { places, ...found } = locate(event, firstDayOf(opened))
  // Others may have made it the first one of a series, where it stands already.
  const isThere = ({ record }: Place) => !record.repeatDays && firstDayOf(record) === firstDayOf(opened)
  const held = found.held ?? places.find(isThere)
  const old = former?.held ?? held?.record
  if (!old) return []

  const asked = askedOf(opened, edit)
  const hasSeries = places.some(({ record }) => record.repeatDays && !former?.made.includes(record))
  const own = held && !isCarriedOut(opened, held, former) ? ownEditOf(held, asked, hasSeries) : undefined

  const joined = joinTimes(asked, old, firstDayOf(opened))
  const shared = asked.scope === 'one' ? edit.following : joined
  const isStillSingle = !!held && !held.record.repeatDays
  const fieldsOf = (place: Place) => (isStillSingle ? (place === held ? joined : withoutHour(asked.fields)) : shared)
  const others = places.filter(({ record }) => record !== own?.record)
  const changes = others.flatMap((place) => planLaterPart(laterEditOf(place, [old], fieldsOf(place)), now))
  if (!own) return changes

  const first = own.record.repeatDays ? undefined : firstOfSeries(own, asked)
  const plan = first ? planSeriesAfter(own.record, own.fields, first) : planEventEdit(own.record, own, now, true)
  return plan ? [...changes, { record: own.record, plan }] : changes
}

function askedOf(opened: ScheduleRecord, edit: EventEdit): ShownEdit {
  // The end of a series is set where there is one.
  const { repeatEndTime: _end, ...ofEvent } = edit.fields
  const fields = ofEvent.repeatDays ? edit.fields : ofEvent
  const shown = shownOf(opened, '', edit)
  const isOtherDay = fields.startTime !== undefined && localDay(fields.startTime) !== localDay(shown.start)
  return { ...edit, fields, shown, scope: isOtherDay && !fields.repeatDays ? 'one' : edit.scope }
}

/** Who sees a single event sets the hour of that one alone. A form sends the reminder along with it. */
function withoutHour({ startTime, configTime: _kind, ...others }: Patch): Patch {
  const { hasScheduleTime: _has, advanceTime: _lead, allDayAdvTime: _allDay, ...words } = others
  return startTime === undefined ? others : words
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
