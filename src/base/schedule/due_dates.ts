import type { ThingsRecord } from '../model/things_model.ts'
import { startOfDay, timeOn } from '../utils/local_days.ts'
import { dayOfReading, oncePerTimeZone } from './event_clock.ts'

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
