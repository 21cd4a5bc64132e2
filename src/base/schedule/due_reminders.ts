import type { ScheduleRecord } from '../model/schedule_model.ts'
import { localDay, localMinute, shiftDay, timeOn } from '../utils/local_days.ts'
import { DAY_MS } from './event_clock.ts'
import { NO_REMINDER, reminderMoment } from './reminders.ts'
import { type Occurrence, occurrenceOn, occursOn } from './repeat_rule.ts'
import { timesOf } from './schedule_days.ts'

/** Clocks elsewhere and clock changes can move a start by so many days. */
const NEAR_DAYS = [-2, -1, 0, 1, 2]

/** The occurrence of an event whose reminder comes in that minute, "HH:mm". */
export function dueOccurrence(event: ScheduleRecord, day: string, minute: string): Occurrence | undefined {
  const { hasScheduleTime, advanceTime = 0 } = event
  if (hasScheduleTime !== true || advanceTime === NO_REMINDER) return undefined
  const isDue = ({ start }: Occurrence) => {
    const moment = reminderMoment(event, start)
    return localDay(moment) === day && localMinute(moment) === minute
  }
  if (!event.repeatDays) return [timesOf(event)].find(isDue)
  const distance = Math.round((timeOn(day, minute) + advanceTime - timeOn(day, '12:00')) / DAY_MS)
  return NEAR_DAYS.map((days) => shiftDay(day, distance + days))
    .filter((one) => occursOn(event, one))
    .map((one) => occurrenceOn(event, one))
    .find(isDue)
}
