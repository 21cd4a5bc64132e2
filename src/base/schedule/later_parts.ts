/** What a change comes to on the later events that were made of the same series. */
import type { ScheduleRecord } from '../model/schedule_model.ts'
import { daysBetween, localDay, shiftDay } from '../utils/local_days.ts'
import { isWholeDays } from './event_clock.ts'
import {
  type EventEdit,
  type EventFields,
  type EventPlan,
  type Patch,
  bringHere,
  firstOpenDay,
  planEventDeletion,
  planEventEdit,
  remarkOf,
  subjectOf,
  timeFields,
} from './event_changes.ts'
import { reminderChoice } from './reminders.ts'
import {
  type Occurrence,
  firstDayOf,
  firstStartOf,
  isRuleDay,
  isWeekly,
  occurrenceOn,
  ruleDay,
  shiftWeekdays,
} from './repeat_rule.ts'
import { type SeriesPart, reaches } from './series_overlaps.ts'

export interface PartPlan {
  readonly record: ScheduleRecord
  readonly plan: EventPlan
}

export type PartEdit = EventEdit & { readonly record: ScheduleRecord }

/** What a later part may take over. */
interface Takeover {
  readonly record: ScheduleRecord
  /** The events whose values count as old: where the part has one of them, it gets the new one. */
  readonly known: readonly ScheduleRecord[]
  readonly fields: Patch
}

/**
 * Gives a later part the new value of each field that still has an old one. `shift`: by how many days the change has moved
 * the occurrence that was opened.
 */
export function laterEditOf(
  { record, cutDay }: SeriesPart,
  known: readonly ScheduleRecord[],
  fields: Patch = {},
  shift = 0,
): PartEdit {
  const change = { record, known, fields }
  const repeatDays = newWeekdaysOf(change)
  // One weekday instead of another moves each occurrence, so one that was cancelled or moved leaves its week free.
  const isAdded = !!repeatDays && !(isWeekly(record) && isWeekly({ repeatDays }))
  const day = isAdded ? freeFrom(record, cutDay) : firstDayOf(record)
  const news: Patch = {
    ...(repeatDays !== undefined && { repeatDays }),
    ...newTextsOf(change),
    ...newReminderOf(change, day),
    ...newTimesOf(change, day, repeatDays ? 0 : shift),
  }
  return { record, fields: news, day, scope: 'future' }
}

const hasOld = ({ record, known }: Takeover, valueOf: (event: ScheduleRecord) => unknown): boolean =>
  known.some((one) => valueOf(one) === valueOf(record))

/** Hour and length on a day of the part. */
const hasOldTimes = (change: Takeover, day: string): boolean =>
  hasOld(change, (one) => JSON.stringify([timesAsOn(change, one, day), isWholeDays(one)]))

const timesAsOn = ({ record }: Takeover, one: ScheduleRecord, day: string): Occurrence =>
  occurrenceOn(one, sameDayOf(record, day, one))

/** Days were chosen where the old hour was shown: that of this part may lie on another day here. */
const dayAsShown = (change: Takeover, day: string): string =>
  localDay(timesAsOn(change, change.known[0] ?? change.record, day).start)

function newsFor({ record, fields }: Takeover, ...names: (keyof EventFields)[]): Patch {
  const news = names.filter((name) => name in fields && fields[name] !== record[name])
  return Object.fromEntries(news.map((name) => [name, fields[name]]))
}

/** By the clock here; "" ends the repeat, undefined leaves it. */
function newWeekdaysOf(change: Takeover): string | undefined {
  const { record, fields } = change
  if (!record.repeatDays || fields.repeatDays === undefined) return undefined
  const first = firstDayOf(record)
  const isHourNew = fields.startTime !== undefined && hasOldTimes(change, first)
  const daysOff = isHourNew ? 0 : daysBetween(dayAsShown(change, first), localDay(firstStartOf(record)))
  const repeatDays = shiftWeekdays(fields.repeatDays, daysOff)
  const ruleOf = (one: ScheduleRecord) =>
    shiftWeekdays(one.repeatDays, daysBetween(sameDayOf(record, first, one), first))
  const isNew = repeatDays !== bringHere(record, first).series.repeatDays
  return isNew && hasOld(change, ruleOf) ? repeatDays : undefined
}

function newTimesOf(change: Takeover, day: string, shift: number): Patch {
  const { record, known, fields } = change
  if (fields.startTime === undefined || !hasOldTimes(change, day)) return {}
  const isOnRuleDay = known.some((one) => isRuleDay(one.repeatDays, sameDayOf(record, day, one)))
  const edited = { ...record, ...fields }
  const old = occurrenceOn(record, day)
  const moved = occurrenceOn(edited, shiftDay(dayAsShown(change, day), isOnRuleDay ? shift : 0))
  // A whole day is read by the clock here, an hour by that of the place where it was set.
  const isOther = isWholeDays(edited) !== isWholeDays(record) || moved.start !== old.start || moved.end !== old.end
  return isOther ? timeFields(moved) : {}
}

function newTextsOf(change: Takeover): Patch {
  const { record, known, fields } = change
  const newTitle = hasOld(change, subjectOf) ? newsFor(change, 'title') : {}
  const hasOldRemark = hasOld(change, remarkOf)
  const { title = subjectOf(record) } = newTitle
  // Tools write the subject into `summary` as well, and each event has its own.
  const isSubjectRepeated = hasOldRemark && known.some((one) => fields.summary === (fields.title ?? subjectOf(one)))
  return {
    ...newTitle,
    ...(hasOldRemark && newsFor(change, 'summary', 'desc')),
    ...(isSubjectRepeated && title !== record.summary && { summary: title }),
    ...(hasOld(change, ({ extInfo }) => extInfo || '[]') && newsFor(change, 'extInfo')),
  }
}

function newReminderOf(change: Takeover, day: string): Patch {
  const { record, fields } = change
  const isTimeOld = hasOldTimes(change, day)
  // A lead in front of a clock time and one in front of a whole day are not the same.
  const isSameKind = isTimeOld || (fields.configTime ?? record.configTime) === record.configTime
  return {
    ...(isSameKind &&
      hasOld(change, reminderChoice) &&
      newsFor(change, 'hasScheduleTime', 'advanceTime', 'allDayAdvTime')),
    ...(isTimeOld && newsFor(change, 'configTime')),
  }
}

/** The day of an occurrence by the clock of another series. Whole days keep their date everywhere. */
const sameDayOf = (event: ScheduleRecord, day: string, other: ScheduleRecord): string =>
  isWholeDays(event) ? day : ruleDay(other, occurrenceOn(event, day).start)

/** Before the first day of a part there may be a week from which an occurrence was deleted. */
function freeFrom(record: ScheduleRecord, cutDay: string): string {
  const first = firstDayOf(record)
  const days = [1, 2, 3, 4, 5, 6, 7].map((count) => shiftDay(first, -count))
  const last = days.find((day) => isRuleDay(record.repeatDays, day)) ?? ''
  return [cutDay, shiftDay(last, 1)].toSorted().at(-1) ?? first
}

/** `from`: what takes place before stays, also when the repeat ends. */
export function planLaterPart(part: PartEdit, now: number, from = now): PartPlan[] {
  const { record, fields } = part
  if (!Object.keys(fields).length) return []
  const plan =
    fields.repeatDays === '' ? planEnd(record, Math.max(now, from - 1)) : planEventEdit(record, part, now, true)
  return plan ? [{ record, plan }] : []
}

/** What has not begun yet goes. */
function planEnd(series: ScheduleRecord, now: number): EventPlan | undefined {
  const day = firstOpenDay(series, now)
  return reaches(series, day) ? planEventDeletion(series, day, true) : undefined
}
