/** Days as "YYYY-MM-DD" in the local time zone; the earlier day is the smaller text. */

const two = (value: number): string => (value < 10 ? `0${value}` : String(value))

/** Empty for a time that is none. */
export function localDay(time: number | Date): string {
  const date = new Date(time)
  const year = date.getFullYear()
  return Number.isNaN(year) ? '' : `${String(year).padStart(4, '0')}-${two(date.getMonth() + 1)}-${two(date.getDate())}`
}

/** "HH:mm" */
export function localMinute(time: number): string {
  const date = new Date(time)
  return `${two(date.getHours())}:${two(date.getMinutes())}`
}

/** The same clock reading so many days later, whatever the clocks have been set to in between. */
export function addDays(time: number | Date, days: number): Date {
  const date = new Date(time)
  date.setDate(date.getDate() + days)
  return date
}

/** From 1, Monday, to 7, Sunday. */
export const weekday = (day: string): number => new Date(day).getUTCDay() || 7

/** Midday of the day: no clock change touches it. */
export function middayOf(day: string): Date {
  const [year = NaN, month = NaN, date = NaN] = day.split('-').map(Number)
  return new Date(year, month - 1, date, 12)
}

/** The day so many days later; empty for a text that is no day. */
export const shiftDay = (day: string, days: number): string => localDay(addDays(middayOf(day), days))

export const startOfDay = (time: number): number => new Date(time).setHours(0, 0, 0, 0)

export const endOfDay = (time: number): number => new Date(time).setHours(23, 59, 59, 999)

/** The instant at which the clock reads "HH:mm" on that day. */
export function timeOn(day: string, minute = '00:00'): number {
  const [hours = 0, minutes = 0] = minute.split(':').map(Number)
  return middayOf(day).setHours(hours, minutes, 0, 0)
}

export const daysBetween = (from: string, to: string): number =>
  Math.round((middayOf(to).getTime() - middayOf(from).getTime()) / 86_400_000)

/** Monday to Sunday. */
export function weekOf(day: string): string[] {
  const monday = 1 - weekday(day)
  return Array.from({ length: 7 }, (_, place) => shiftDay(day, monday + place))
}

/** The first day of the month so many months later. */
export function shiftMonth(day: string, months: number): string {
  const date = middayOf(day)
  return localDay(date.setMonth(date.getMonth() + months, 1))
}
