/** Joins the times of a form with what others have made of the occurrence since it was shown there. */
import type { ScheduleRecord } from '../model/schedule_model.ts'
import { addDays, daysBetween, localDay, localMinute } from '../utils/local_days.ts'
import { isWholeDays } from './event_clock.ts'
import { type EventEdit, type Patch, type ShownOccurrence, timeFields } from './event_changes.ts'
import { reminderChoice, reminderOn } from './reminders.ts'
import { type Occurrence, daysMoved, firstDayOf, occurrenceOn, shiftWeekdays } from './repeat_rule.ts'

export type ShownEdit = EventEdit & { readonly shown: ShownOccurrence }

/**
 * Who has set another hour does not mean the day, which others may have changed since, and the other way round. With each
 * new time a form sends along whether it is a whole day, and the reminder.
 */
export function joinTimes(edit: ShownEdit, record: ScheduleRecord, on: string): Patch {
  const { shown } = edit
  const fields = withoutOldReminder(edit, record)
  const { startTime, endTime, configTime } = fields
  const now = timesOf(record, on)
  const wanted = startTime && endTime ? { start: startTime, end: endTime } : undefined
  const isOfOldKind = isWholeDays(record) === isWholeDays(shown)
  if (wanted && isOfOldKind && shown.start === now.start && shown.end === now.end) return fields
  const isHourNew = !!wanted && hoursOf(wanted) !== hoursOf(shown)
  const hours = isHourNew ? wanted : now
  const moved = wanted ? daysBetween(localDay(shown.start), localDay(wanted.start)) : 0
  const movedByOthers = daysMoved(record, shown.start, now.start)
  const days = isHourNew ? (moved ? 0 : movedByOthers) : moved && moved - movedByOthers
  // Weekdays are chosen where the old hour was shown: the new one may lie on another day here.
  const daysOff = isHourNew ? 0 : daysBetween(localDay(shown.start), localDay(now.start)) - movedByOthers
  const start = addDays(hours.start, days).getTime()
  const isReminderNew = reminderChoice(fields) !== reminderChoice(shown)
  const isKindNew = !!wanted && isWholeDays(fields) !== isWholeDays(shown)
  return {
    ...fields,
    ...(wanted && timeFields({ start, end: addDays(hours.end, days).getTime() })),
    ...(fields.repeatDays && { repeatDays: shiftWeekdays(fields.repeatDays, daysOff) }),
    ...(configTime !== undefined &&
      !isHourNew &&
      reminderOn(isKindNew ? fields : record, start, isReminderNew ? fields : record)),
  }
}

/** Others may have changed the reminder that only came along with a new time. */
function withoutOldReminder({ fields, shown }: ShownEdit, record: ScheduleRecord): Patch {
  const { configTime, hasScheduleTime: _has, advanceTime: _lead, allDayAdvTime: _allDay, ...others } = fields
  const { startTime } = fields
  const isSameKind = [fields, record].every((one) => isWholeDays(one) === isWholeDays(shown))
  const isOld = isSameKind && reminderChoice(fields) === reminderChoice(shown)
  if (startTime === undefined || configTime === undefined || !isOld) return fields
  // that of a whole day is stored by its distance from the start
  return isWholeDays(record) ? { ...others, ...reminderOn(record, startTime, record) } : others
}

const hoursOf = ({ start, end }: Occurrence): string =>
  [localMinute(start), localMinute(end), daysBetween(localDay(start), localDay(end))].join()

export const shownOf = (opened: ScheduleRecord, day: string, { shown }: EventEdit): ShownOccurrence => ({
  ...opened,
  ...timesOf(opened, day),
  ...shown,
})

export const timesOf = (record: ScheduleRecord, day: string): Occurrence =>
  occurrenceOn(record, record.repeatDays ? day : firstDayOf(record))
