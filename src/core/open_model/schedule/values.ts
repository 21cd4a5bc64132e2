/** Times, days and flags in the many spellings that outside tools send. Text without a zone is local time. */
import { startOfDay } from '../../../base/utils/local_days.ts'
import { filterTime } from '../../../base/utils/time_utils.ts'
import { toText } from '../handler.ts'

const COMPACT_PATTERN = /^(\d{4})(\d{2})(\d{2})(?:(\d{2})(\d{2})(\d{2})?)?$/
const ISO_PATTERN =
  /^(\d{4})-(\d{2})-(\d{2})(?:[T ](\d{2}):(\d{2})(?::(\d{2})(?:[.,](\d+))?)?(Z|[+-]\d{2}(?::?\d{2})?)?)?$/
const DAY_PATTERN = /^(\d{8}|\d{4}-\d{2}-\d{2})$/

export const hasExplicitValue = (value: unknown): boolean => value !== undefined && value !== null && value !== ''

export const toBoolean = (value: unknown): boolean => value === true || value === 'true' || value === 1 || value === '1'

export function toOptionalNumber(value: unknown): number | undefined {
  const number = hasExplicitValue(value) && typeof value !== 'object' ? Number(value) : Number.NaN
  return Number.isFinite(number) ? number : undefined
}

export const toNumber = (value: unknown, fallback = 0): number => toOptionalNumber(value) ?? fallback

export const toOptionalBoolean = (value: unknown): boolean | undefined =>
  hasExplicitValue(value) ? toBoolean(value) : undefined

/**
 * A point in time, or 0. `text` stands in for a value that is missing, not for one that cannot be read. A time from
 * the store comes as a `Date`: its digits could pass for seconds or for "YYYYMMDDHHmm".
 */
export function parseDateTimeValue(value: unknown, text?: unknown): number {
  if (hasExplicitValue(value)) return readTime(value) ?? 0
  return (typeof text === 'string' ? parseIsoTime(text.trim()) : undefined) ?? 0
}

/** Any time within the day that is meant. */
export const parseDayValue = (value: unknown, fallback = 0): number => readTime(value) ?? fallback

/** "YYYYMMDD", with "HHmm" or "HHmmss" behind it or without. */
export const parseCompactTime = (text: string): number | undefined => timeOfParts(COMPACT_PATTERN.exec(text))

/** ISO 8601, with a blank in place of the "T" as well. */
export const parseIsoTime = (text: string): number | undefined => timeOfParts(ISO_PATTERN.exec(text))

/** Local midnight of "YYYY-MM-DD" or "YYYYMMDD". */
export const parseDayText = (text: string): number | undefined =>
  DAY_PATTERN.test(text) ? (parseCompactTime(text) ?? parseIsoTime(text)) : undefined

/** The caller's own text stays as it is. */
export function formatDateTimeText(time: number, text?: unknown): string {
  if (hasText(text)) return text
  return time ? filterTime(time) : ''
}

export const hasText = (value: unknown): value is string => typeof value === 'string' && value.trim() !== ''

export const hasTimeOfDay = (time: number | undefined): boolean => !!time && time > startOfDay(time)

function readTime(value: unknown): number | undefined {
  if (value instanceof Date) return value.getTime()
  const text = toText(value).trim()
  const number = toOptionalNumber(text)
  const time = parseCompactTime(text) ?? (number === undefined ? parseIsoTime(text) : inMilliseconds(text, number))
  // A number can lie beyond any date, where no calendar would show the item.
  return time !== undefined && new Date(time).getFullYear() <= 9999 ? time : undefined
}

const inMilliseconds = (text: string, number: number): number => (text.length === 10 ? number * 1000 : number)

function timeOfParts(parts: RegExpExecArray | null): number | undefined {
  if (!parts) return undefined
  const [, year, month, day, hour = '00', minute = '00', second = '00', fraction = '', zone = ''] = parts
  const clock = `${year}-${month}-${day}T${hour}:${minute}:${second}`
  // `Date` takes 30 February for a day in March.
  if (new Date(`${clock}Z`).toJSON()?.slice(0, 19) !== clock) return undefined
  const offset = zone.length > 1 ? `${zone.slice(0, 3)}:${zone.slice(3).replace(':', '') || '00'}` : zone
  const time = Date.parse(`${clock}.${fraction.padEnd(3, '0').slice(0, 3)}${offset}`)
  return Number.isNaN(time) ? undefined : time
}
