import type { ThingsRecord } from '../model/things_model.ts'
import { localDay, localMinute, startOfDay, timeOn } from '../utils/local_days.ts'
import { dayOfReading, oncePerTimeZone } from './event_clock.ts'
import { reminderChoice, reminderOn } from './reminders.ts'

const HOUR_MS = 3_600_000

/**
 * A to-do with a date only holds the midnight of the place where it was made, and keeps its date everywhere: this gives
 * it the midnight here. The record does not name its place. Nearly everybody lives between Hawaii, 10 hours behind UTC,
 * and New Zealand's summer, 13 hours ahead, and of a midnight there the date can be told.
 */
export const withDateHere = oncePerTimeZone((todo: ThingsRecord): ThingsRecord => {
  const { expireTime, configTime } = todo
  const isMidnightElsewhere = configTime === false && expireTime && expireTime !== startOfDay(expireTime)
  if (!isMidnightElsewhere || expireTime % (HOUR_MS / 2)) return todo
  return { ...todo, expireTime: timeOn(dayOfReading(expireTime + 13 * HOUR_MS)) }
})

/**
 * A deadline that was changed from `before` to `wanted`, while others have made `now` of it. As with events, who has
 * chosen another day does not mean the hour, and the other way round.
 */
export function joinDeadlines(wanted: ThingsRecord, before: ThingsRecord, now: ThingsRecord) {
  const [own, old, present] = [withDateHere(wanted), withDateHere(before), withDateHere(now)]
  const newer = (valueOf: (todo: ThingsRecord) => unknown) => (valueOf(own) === valueOf(old) ? present : own)
  const day = dayOf(newer(dayOf))
  const minute = day && minuteOf(newer(minuteOf))
  const expireTime = day ? timeOn(day, minute || undefined) : 0
  return { expireTime, ...reminderOn({ configTime: !!minute }, expireTime, newer(reminderChoice)) }
}

const dayOf = ({ expireTime }: ThingsRecord): string => (expireTime ? localDay(expireTime) : '')
/** Empty for a whole day. */
const minuteOf = ({ expireTime, configTime }: ThingsRecord): string =>
  expireTime && configTime ? localMinute(expireTime) : ''
