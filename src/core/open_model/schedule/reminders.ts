/** Reminders are rounded to what the calendar pages offer, so that an outside tool's item can be edited there. */
import {
  AllDayReminderOptions,
  DEFAULT_ALL_DAY_ADVANCE_TIME,
  EventReminderOptions,
  NO_REMINDER,
  allDayReminderOffset,
  clockOf,
} from '../../../base/schedule/reminders.ts'
import { toText } from '../handler.ts'
import { toNumber, toOptionalNumber } from './values.ts'

export { DEFAULT_ALL_DAY_ADVANCE_TIME, NO_REMINDER }
export const DEFAULT_TASK_ADVANCE_TIME = 300_000

const FRONTEND_ADVANCE_TIME_OPTIONS = EventReminderOptions.map(({ value }) => value).filter(
  (value) => value !== NO_REMINDER,
)
const FRONTEND_ALL_DAY_ADVANCE_TIME_OPTIONS = AllDayReminderOptions.map(({ value }) => value)
const DURATION_TIME_PATTERN = /^[+-]?(\d{1,3}):([0-5]\d)(?::([0-5]\d))?$/
const CLOCK_CODE_PATTERN = /^([+-]?)([01]?\d|2[0-3]):?([0-5]\d)$/

export interface ReminderTiming {
  /** 0 without a reminder. */
  readonly remindTime: number
  readonly advanceTime: number
}

/** "H:mm" or "H:mm:ss"; a sign is ignored. */
export function parseDurationTimeToMilliseconds(value: unknown): number | undefined {
  const [, hours, minutes, seconds = 0] = DURATION_TIME_PATTERN.exec(toText(value).trim()) ?? []
  return hours === undefined ? undefined : (Number(hours) * 3600 + Number(minutes) * 60 + Number(seconds)) * 1000
}

/** The unit is guessed from the size: minutes up to 60, seconds up to a day's, milliseconds beyond. */
export function advanceInMilliseconds(value: unknown): number {
  const number = toNumber(value)
  const unit = number <= 0 || number > 86_400 ? 1 : number <= 60 ? 60_000 : 1000
  return parseDurationTimeToMilliseconds(value) ?? number * unit
}

/** The offered lead that is nearest to so many milliseconds; of two the shorter. */
export const snapAdvanceTime = (milliseconds: number): number =>
  nearest(FRONTEND_ADVANCE_TIME_OPTIONS, 0, (option) => Math.abs(option - milliseconds))

export function normalizeEventAdvanceTimeToFrontendOption(value: unknown): number {
  const milliseconds = advanceInMilliseconds(value)
  return milliseconds === NO_REMINDER ? NO_REMINDER : snapAdvanceTime(milliseconds)
}

export const normalizeTaskAdvanceTimeToFrontendOption = normalizeEventAdvanceTimeToFrontendOption

export function normalizeAllDayAdvanceTimeToFrontendOption(value: unknown): number {
  const [, sign = '', hours, minutes] = CLOCK_CODE_PATTERN.exec(toText(value).trim()) ?? []
  const code = toOptionalNumber(value) ?? toOptionalNumber(hours && `${sign}${hours}${minutes}`)
  if (code === undefined) return DEFAULT_ALL_DAY_ADVANCE_TIME
  if (FRONTEND_ALL_DAY_ADVANCE_TIME_OPTIONS.includes(code)) return code
  return nearest(FRONTEND_ALL_DAY_ADVANCE_TIME_OPTIONS.slice(1), DEFAULT_ALL_DAY_ADVANCE_TIME, (option) =>
    Math.abs(allDayAdvanceTimeToRelativeMinutes(option) - allDayAdvanceTimeToRelativeMinutes(code)),
  )
}

/** `advanceTime` counts back from `dayTime`, so it may be negative. */
export function resolveAllDayReminderTiming(dayTime: number, code: number): ReminderTiming {
  if (code === NO_REMINDER || dayTime <= 0) return { remindTime: 0, advanceTime: NO_REMINDER }
  const advanceTime = allDayReminderOffset(dayTime, code)
  return { remindTime: dayTime - advanceTime, advanceTime }
}

function allDayAdvanceTimeToRelativeMinutes(code: number): number {
  const [hours, minutes] = clockOf(code)
  return hours * 60 + minutes - (code < 0 ? 1440 : 0)
}

function nearest(options: readonly number[], first: number, distance: (option: number) => number): number {
  return options.reduce((best, option) => (distance(option) < distance(best) ? option : best), first)
}
