/** Which occurrences of a series a change would remove, so that the assistant asks before it. */
import type { ScheduleRecord } from '../../../base/model/schedule_model.ts'
import type { EventPlan } from '../../../base/schedule/event_changes.ts'
import { firstDayOf, isAbroad, nextDayOf, occurrenceOn } from '../../../base/schedule/repeat_rule.ts'
import { localDay, shiftDay } from '../../../base/utils/local_days.ts'

/** How far a series is followed past today, its own first day and the end that it would get. */
const FOLLOWED_DAYS = 100
const FARTHEST_END_DAYS = 3660

/** An occurrence that is only moved, by less than a week, is not lost. */
export function lostDaysOf(old: ScheduleRecord, { create, update }: EventPlan, now: number): string[] {
  if (!old.repeatDays) return []
  const records = [...create, ...(update ? [{ ...old, ...update }] : [])]
  const made = records.map((fields) => ({ ...fields, id: 0, uuid: '', delFlag: 0 }))
  const ends = made.map(({ repeatEndTime }) => localDay(repeatEndTime || now))
  const farthest = shiftDay(localDay(now), FARTHEST_END_DAYS)
  const latest = [localDay(now), firstDayOf(old), ...ends.map((end) => (end < farthest ? end : farthest))].toSorted()
  const until = shiftDay(latest.at(-1) ?? '', FOLLOWED_DAYS)

  const free = new Set(made.flatMap((record) => daysUntil(record, shiftDay(until, 7))))
  const gone = daysUntil(old, until).filter((day) => !free.delete(day))
  const others = [...free].toSorted()
  return gone.filter((day) => {
    const place = others.findIndex((other) => other > shiftDay(day, -7))
    const isMoved = place >= 0 && (others[place] ?? '') < shiftDay(day, 7)
    others.splice(0, isMoved ? place + 1 : 0)
    return !isMoved
  })
}

/** The days here on which the event begins. */
function daysUntil(event: ScheduleRecord, until: string): string[] {
  if (!event.repeatDays) return [localDay(event.startTime)]
  const days: string[] = []
  for (let day: string | undefined = firstDayOf(event); day && day <= until; day = nextDayOf(event, day))
    days.push(isAbroad(event) ? localDay(occurrenceOn(event, day).start) : day)
  return days
}
