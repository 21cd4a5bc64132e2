/** What a change comes to on the event that holds the occurrence by now. */
import type { ScheduleRecord } from '../model/schedule_model.ts'
import { daysBetween, localDay, shiftDay } from '../utils/local_days.ts'
import { timeFields } from './event_changes.ts'
import type { PartEdit } from './later_parts.ts'
import type { Place } from './opened_event.ts'
import { daysMoved, firstDayOf, nextRuleDay, occurrenceOn } from './repeat_rule.ts'
import { type ShownEdit, daysLater, joinTimes, timesOf } from './shown_times.ts'

/** What is known of a change that is made once more. */
export interface FormerEdit {
  /** What held the occurrence then: others are changed where they were the same. */
  readonly held: ScheduleRecord
  /** What the change has created, as far as others have it already. */
  readonly made: readonly ScheduleRecord[]
  /** All of it has gone up, so only what somebody has taken back unknowingly is changed again. */
  readonly isSent: boolean
}

/** Half of a change may be there already, while the event that was opened, or its series, has the occurrence still. */
export function isCarriedOut(opened: ScheduleRecord, held: Place | undefined, former: FormerEdit | undefined): boolean {
  if (!former?.made.length || former.isSent) return !!former?.isSent
  return !held || former.made.includes(held.record) || !(held.record.repeatDays || held.record.uuid === opened.uuid)
}

/** `hasSeries`: a single one leaves the weekdays to what repeats beside it. */
export function ownEditOf({ record, day }: Place, edit: ShownEdit, hasSeries: boolean): PartEdit {
  const { repeatDays, repeatEndTime: _end, ...ofOne } = edit.fields
  const isSingle = !record.repeatDays && (hasSeries || !repeatDays)
  const fields = joinTimes({ ...edit, fields: isSingle ? ofOne : edit.fields }, record, day)
  const now = timesOf(record, day)
  const days = daysMoved(record, now.start, edit.shown.start)
  // Where others have moved it to a later weekday, the new one may come before that.
  if (!record.repeatDays || !repeatDays || fields.startTime || days >= 0) return { ...edit, record, fields, day }
  return { ...edit, record, fields: { ...fields, ...timeFields(daysLater(now, days)) }, day }
}

/** The last one that is left of a series repeats again from the first of its new weekdays on, as the series would. */
export function fromRuleDay(own: PartEdit, { fields, shown }: ShownEdit, now: number): PartEdit {
  const event = { ...own.record, ...own.fields }
  const { repeatDays } = event
  const first = occurrenceOn(event, firstDayOf(event))
  if (own.record.repeatDays || !repeatDays || first.start <= now) return own
  const asked = localDay(fields.startTime ?? shown.start)
  const days = daysBetween(localDay(first.start), nextRuleDay(repeatDays, shiftDay(asked, -1)) ?? asked)
  return { ...own, fields: { ...own.fields, ...timeFields(daysLater(first, days)) } }
}
