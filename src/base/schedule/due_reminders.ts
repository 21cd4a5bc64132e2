import type { ScheduleRecord } from '../model/schedule_model.ts'
import { localDay, localMinute, shiftDay, timeOn } from '../utils/local_days.ts'
import { NO_REMINDER, reminderMoment } from './reminders.ts'
import { type Occurrence, occurrenceOn, occursOn } from './repeat_rule.ts'

const DAY_MS = 86_400_000

/** The occurrence of an event whose reminder comes in that minute, "HH:mm". */
export function dueOccurrence(event: ScheduleRecord, day: string, minute: string): Occurrence | undefined {
  const { hasScheduleTime, advanceTime = 0, startTime: start, endTime: end } = event
  if (hasScheduleTime !== true || advanceTime === NO_REMINDER) return undefined
  const isDue = (one: Occurrence) => {
    const moment = reminderMoment(event, one.start)
    return localDay(moment) === day && localMinute(moment) === minute
  }
  if (!event.repeatDays) return isDue({ start, end }) ? { start, end } : undefined
  // A clock change between reminder and start can move the start to the day before or after.
  const near = Math.round((timeOn(day, minute) + advanceTime - timeOn(day, '12:00')) / DAY_MS)
  return [near - 1, near, near + 1]
    .map((days) => shiftDay(day, days))
    .filter((one) => occursOn(event, one))
    .map((one) => occurrenceOn(event, one))
    .find(isDue)
}
