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
import { firstDayOf, firstStartOf, isRuleDay, isWeekly, occurrenceOn, ruleDay, shiftWeekdays } from './repeat_rule.ts'
import { type SeriesPart, reaches } from './series_overlaps.ts'

export interface PartPlan {
  readonly record: ScheduleRecord
  readonly plan: EventPlan
}

export type PartEdit = EventEdit & { readonly record: ScheduleRecord }

/** A later event takes over what there still is as it was in one of the `known` ones. */
export function laterEditOf(
  { record, cutDay }: SeriesPart,
  known: readonly ScheduleRecord[],
  fields: Patch = {},
  shift = 0,
): PartEdit {
  const isSame = (valueOf: (event: ScheduleRecord) => unknown) => known.some((one) => valueOf(one) === valueOf(record))
  const take = (isTaken: boolean, ...names: (keyof EventFields)[]): Patch =>
    Object.fromEntries(
      names.flatMap((name) =>
        isTaken && name in fields && fields[name] !== record[name] ? [[name, fields[name]]] : [],
      ),
    )
  const [old = record] = known
  const first = firstDayOf(record)
  const timesAsOn = (one: ScheduleRecord, on: string) => occurrenceOn(one, sameDayOf(record, on, one))
  const hasTimesOf = (on: string) => isSame((one) => JSON.stringify([timesAsOn(one, on), isWholeDays(one)]))
  // Days were chosen where the old hour was shown: that of this part may lie on another day here.
  const dayAsShown = (on: string) => localDay(timesAsOn(old, on).start)
  const isHourNew = fields.startTime !== undefined && hasTimesOf(first)
  const daysOff = isHourNew ? 0 : daysBetween(dayAsShown(first), localDay(firstStartOf(record)))
  const repeatDays = fields.repeatDays && shiftWeekdays(fields.repeatDays, daysOff)
  const isRuleNew = repeatDays !== undefined && repeatDays !== bringHere(record, first).series.repeatDays
  const ruleOf = (one: ScheduleRecord) =>
    shiftWeekdays(one.repeatDays, daysBetween(sameDayOf(record, first, one), first))
  const rule: Patch = record.repeatDays && isRuleNew && isSame(ruleOf) ? { repeatDays } : {}
  // One weekday instead of another moves each occurrence, so one that was cancelled or moved leaves its week free.
  const isAdded = !!rule.repeatDays && !(isWeekly(record) && isWeekly(rule))
  const day = isAdded ? freeFrom(record, cutDay) : first
  const { start, end } = occurrenceOn(record, day)
  const hasOldTimes = hasTimesOf(day)
  const isOnRuleDay = known.some((one) => isRuleDay(one.repeatDays, sameDayOf(record, day, one)))
  const days = isOnRuleDay && !rule.repeatDays ? shift : 0
  const edited = { ...record, ...fields }
  const moved = occurrenceOn(edited, shiftDay(dayAsShown(day), days))
  // A whole day is read by the clock here, an hour by that of the place where it was set.
  const isOther = isWholeDays(edited) !== isWholeDays(record) || moved.start !== start || moved.end !== end
  const isMoved = hasOldTimes && fields.startTime !== undefined && isOther
  // A lead in front of a clock time and one in front of a whole day are not the same.
  const isSameKind = hasOldTimes || (fields.configTime ?? record.configTime) === record.configTime
  const { title = subjectOf(record) } = take(isSame(subjectOf), 'title')
  // Tools write the subject into `summary` as well, and each event has its own.
  const isSubjectRepeated = isSame(remarkOf) && known.some((one) => fields.summary === (fields.title ?? subjectOf(one)))
  const news: Patch = {
    ...rule,
    ...take(isSame(subjectOf), 'title'),
    ...take(isSame(remarkOf), 'summary', 'desc'),
    ...(isSubjectRepeated && title !== record.summary && { summary: title }),
    ...take(
      isSame(({ extInfo }) => extInfo || '[]'),
      'extInfo',
    ),
    ...take(isSameKind && isSame(reminderChoice), 'hasScheduleTime', 'advanceTime', 'allDayAdvTime'),
    ...take(hasOldTimes, 'configTime'),
    ...(isMoved && timeFields(moved)),
  }
  return { record, fields: news, day, scope: 'future' }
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
