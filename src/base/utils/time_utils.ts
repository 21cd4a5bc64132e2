/**
 * Times as people read them, in the local time zone. A time is given in milliseconds or as a Date; one that is none
 * shows as "Invalid date".
 */
export type Time = number | Date

const DAY_MS = 86_400_000

/** The time whose local clock reading is what the clocks of the given zone show at `time`. */
export function getTimeByTimeZone(time: number, zone = 8): number {
  return time + new Date(time).getTimezoneOffset() * 60_000 + zone * 3_600_000
}

export { delay as sleep } from '../async.ts'

/** The year's and the day's boundary of this function and the next lie at midnight UTC. */
export function formatYMDtime(time: Time): string {
  return formatDate(time, Number(time) < startOfYearUtc() ? 'YYYY-MM-DD' : 'MM-DD')
}

export function filterCustomTime(time: Time): string {
  const now = new Date()
  const isToday = Number(time) >= Date.UTC(now.getFullYear(), now.getMonth(), now.getDate())
  return isToday ? formatDate(time, 'HH:mm') : formatYMDtime(time)
}

export const filterDate = (time: Time): string => formatDate(time, 'YYYY年MM月DD日')
export const filterMDTime = (time: Time): string => formatDate(time, 'MM月DD日')
export const filterMDTimeHm = (time: Time): string => formatDate(time, 'MM月DD日 HH:mm')
export const filterTime = (time: Time): string => formatDate(time, 'YYYY-MM-DD HH:mm:ss')

/** Only "YYYY-MM-DD HH:mm", with or without ":ss". */
export function parseLocalDateTimeTimestamp(text: string): number | undefined {
  if (!/^\d{4}-\d\d-\d\d \d\d:\d\d(?::\d\d)?$/.test(text)) return undefined
  const time = parseParts(text, 6).getTime()
  return Number.isNaN(time) ? undefined : time
}

export const filterEndTime = (time: Time): string => formatDate(time, 'YYYY-MM-DD HH:mm')
export const filterYMTime = (time: Time): string => formatDate(time, 'YYYY-MM')
export const filterYMDTime = (time: Time | string): string => formatDate(Number(time), 'YYYY-MM-DD')
export const filterHmTime = (time: Time): string => formatDate(time, 'HH:mm')
export const filterSlashDate = (time: Time): string => formatDate(time, 'MM/DD')
export const filterHTime = (time: Time): string => formatDate(time, 'HH:00')

/** The instant of a text with its own offset, as UTC clocks show it. */
export function filterUTCTime(text: string): string {
  const date = new Date(text)
  return Number.isNaN(date.getTime()) ? INVALID : date.toISOString().slice(0, 19).replace('T', ' ')
}

export const filterLocalTime = (time: Time, datePattern = 'YYYY-MM-DD'): string =>
  formatDate(time, `${datePattern} HH:mm:ss`)

/** Local midnight at the start of the time's day. */
export function filterHourlyTime(time: Time): Date {
  const date = new Date(time)
  date.setHours(0, 0, 0, 0)
  return date
}

export const filterSlashTime = (time: Time): string => formatDate(time, 'YYYY/MM/DD')

/** Seconds as "MM:SS", with hours when there are any or when they are asked for. */
export function recordTimeFormat(seconds: number | string, forceHours = false): string {
  const whole = Math.trunc(Number(seconds)) || 0
  const hours = Math.trunc(whole / 3600)
  const parts = [Math.trunc(whole / 60) % 60, whole % 60]
  return (forceHours || hours > 0 ? [hours, ...parts] : parts).map(two).join(':')
}

export function setConditionTime(time?: Time | null): string {
  if (!time) return '00:00'
  const now = new Date()
  if (isSameDay(time, now)) return formatDate(time, 'HH:mm')
  const beforeMidnight = filterHourlyTime(now).getTime() - Number(time)
  if (beforeMidnight >= 44.5 * 60_000 && beforeMidnight < 21.5 * 3_600_000) return formatDate(time, '昨天HH:mm')
  return formatTimestampWithChinese(time)
}

export function setConditionDate(time?: Time | null): string {
  if (!time) return '00:00'
  if (isSameDay(time, new Date())) return '今天'
  return isThisYear(time) ? filterMDTime(time) : filterDate(time)
}

export function getTodyDate(): string {
  const now = new Date()
  return `${filterMDTime(now)} 周${'日一二三四五六'.charAt(now.getDay())}`
}

export function formatTimestamp(time: Time): string {
  if (!isThisYear(time)) return filterDate(time)
  return formatDate(time, isSameDay(time, new Date()) ? 'HH:mm:ss' : 'MM月DD日')
}

export function formatTimestampWithChinese(time: Time): string {
  return formatDate(time, isThisYear(time) ? 'MM月DD日 HH:mm' : 'YYYY年MM月DD日 HH:mm')
}

/** Monday and Sunday of the date's week, both at local midnight. */
export function getWeekDaysList(time: Time): [start: Date, end: Date] {
  const { start, end } = getStartAndEndOfWeek(new Date(time).getFullYear(), getWeekOfYear(time))
  return [start, end]
}

/** Weeks start on Monday; week 1 holds 1 January. */
export function getWeekOfYear(time: Time): number {
  const date = new Date(time)
  const year = date.getFullYear()
  // Counted in UTC, where every day has 24 hours.
  const dayOfYear = (Date.UTC(year, date.getMonth(), date.getDate()) - Date.UTC(year, 0, 1)) / DAY_MS + 1
  return Math.ceil((dayOfYear + mondayOffset(year)) / 7)
}

export function getStartAndEndOfWeek(year: number, week: number): { start: Date; end: Date } {
  const monday = 1 + 7 * (week - 1) - mondayOffset(year)
  return { start: new Date(year, 0, monday), end: new Date(year, 0, monday + 6) }
}

/** A length in milliseconds as "MM:SS" or "HH:MM:SS". */
export const formatTime = (ms: number): string => recordTimeFormat(ms / 1000)

/** These three read forgivingly: separators may differ, and what follows is ignored. */
export const parseLocalDate = (text: string): Date => parseParts(text, 3)
export const parseLocalDateTime = (text: string): Date => parseParts(text, 6)
export const parseLocalDateTimeHm = (text: string): Date => parseParts(text, 5)

/** UTC minus local time, in milliseconds. */
export const getTimezoneOffset = (): number => new Date().getTimezoneOffset() * 60_000
export const dateToUTC = (date: Date): number => date.getTime() + getTimezoneOffset()
export const utcToLocalTime = (time: number): number => time - getTimezoneOffset()

const INVALID = 'Invalid date'

const two = (value: number): string => String(value).padStart(2, '0')

/** Knows YYYY, MM, DD, HH, mm and ss; every other character stays. */
function formatDate(time: Time, pattern: string): string {
  const date = new Date(time)
  if (Number.isNaN(date.getTime())) return INVALID
  const parts: Readonly<Record<string, string>> = {
    YYYY: String(date.getFullYear()).padStart(4, '0'),
    MM: two(date.getMonth() + 1),
    DD: two(date.getDate()),
    HH: two(date.getHours()),
    mm: two(date.getMinutes()),
    ss: two(date.getSeconds()),
  }
  return pattern.replace(/YYYY|MM|DD|HH|mm|ss/g, (token) => parts[token] ?? token)
}

/** Year, month, day, hours, minutes and seconds, as many as asked for; those that are missing count as the first. */
function parseParts(text: string, count: number): Date {
  const found = /(\d{4})(?:\D*(\d\d?))?(?:\D*(\d\d?))?(?:\D*(\d\d?))?(?:\D*(\d\d?))?(?:\D*(\d\d?))?/.exec(text)
  const numbers = (found ?? []).slice(1, count + 1).map((part) => (part === undefined ? undefined : Number(part)))
  const [year = NaN, month = 1, day = 1, hours = 0, minutes = 0, seconds = 0] = numbers
  const date = new Date(year, month - 1, day, hours, minutes, seconds)
  const isReal = date.getMonth() === month - 1 && date.getDate() === day && hours < 24 && minutes < 60 && seconds < 60
  return isReal ? date : new Date(NaN)
}

function isSameDay(one: Time, other: Date): boolean {
  return new Date(one).toDateString() === other.toDateString()
}

function isThisYear(time: Time): boolean {
  return new Date(time).getFullYear() === new Date().getFullYear()
}

const startOfYearUtc = (): number => Date.UTC(new Date().getFullYear(), 0, 1)

/** Weekday of 1 January, counted from Monday. */
const mondayOffset = (year: number): number => (new Date(year, 0, 1).getDay() + 6) % 7
