/** Days as "YYYY-MM-DD" in the local time zone; such texts compare in calendar order. */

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
export const weekday = (date: Date): number => date.getDay() || 7

/** Midday of the day: no clock change touches it. */
export function middayOf(day: string): Date {
  const [year = NaN, month = NaN, date = NaN] = day.split('-').map(Number)
  return new Date(year, month - 1, date, 12)
}

/** The day so many days later; empty for a text that is no day. */
export const shiftDay = (day: string, days: number): string => localDay(addDays(middayOf(day), days))
