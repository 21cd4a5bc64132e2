const HOUR = 3_600_000
const [MORNING, AFTERNOON, EVENING] = [9, 16, 19]

/**
 * When a sample was written: what would fall between 16 and 9 o'clock moves to the afternoon before it, from 16 to 19.
 * The samples keep their order.
 */
export function inDaytime(time: number): number {
  const afternoon = new Date(time)
  afternoon.setHours(AFTERNOON, 0, 0, 0)
  if (afternoon.getTime() > time) afternoon.setDate(afternoon.getDate() - 1)
  const since = time - afternoon.getTime()
  const untilMorning = (24 - AFTERNOON + MORNING) * HOUR
  if (since >= untilMorning) return time
  return afternoon.getTime() + Math.round((since / untilMorning) * (EVENING - AFTERNOON) * HOUR)
}
