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
  const { startTime, endTime, configTime, repeatDays } = fields
  const now = timesOf(record, on)
  const wanted = startTime && endTime ? { start: startTime, end: endTime } : undefined
  const isAsShown = isWholeDays(record) === isWholeDays(shown) && shown.start === now.start && shown.end === now.end
  if (wanted && isAsShown) return fields

  const isHourNew = !!wanted && hoursOf(wanted) !== hoursOf(shown)
  const movedByOthers = daysMoved(record, shown.start, now.start)
  const times = wanted ? joinDayAndHour(wanted, shown, now, movedByOthers) : now
  // Weekdays are chosen where the old hour was shown: the new one may lie on another day here.
  const daysOff = isHourNew ? 0 : daysBetween(localDay(shown.start), localDay(now.start)) - movedByOthers
  const isReminderNew = reminderChoice(fields) !== reminderChoice(shown)
  const isKindNew = !!wanted && isWholeDays(fields) !== isWholeDays(shown)
  const reminder = reminderOn(isKindNew ? fields : record, times.start, isReminderNew ? fields : record)
  return {
    ...fields,
    ...(wanted && timeFields(times)),
    ...(repeatDays && { repeatDays: shiftWeekdays(repeatDays, daysOff) }),
    ...(configTime !== undefined && !isHourNew && reminder),
  }
}

/** `now`: what others have made of the `shown` times. */
function joinDayAndHour(wanted: Occurrence, shown: Occurrence, now: Occurrence, movedByOthers: number): Occurrence {
  const moved = daysBetween(localDay(shown.start), localDay(wanted.start))
  if (hoursOf(wanted) !== hoursOf(shown)) return moved ? wanted : daysLater(wanted, movedByOthers)
  return moved ? daysLater(now, moved - movedByOthers) : now
}

export const daysLater = ({ start, end }: Occurrence, days: number): Occurrence => ({
  start: addDays(start, days).getTime(),
  end: addDays(end, days).getTime(),
})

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
