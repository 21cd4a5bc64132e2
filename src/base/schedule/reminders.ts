/** Reminders of events and to-dos, in the form that the notebook reads. */
import { addDays } from '../utils/local_days.ts'

export const NO_REMINDER = -1
/** An all-day code is HHMM on the item's day, or negative on the day before. */
export const DEFAULT_ALL_DAY_ADVANCE_TIME = 900

export interface ReminderOption {
  readonly value: number
  readonly label: string
}

export interface ReminderFields {
  readonly configTime?: boolean | undefined
  readonly hasScheduleTime?: boolean | undefined
  readonly advanceTime?: number | null | undefined
  readonly allDayAdvTime?: number | null | undefined
}

const NONE = { value: NO_REMINDER, label: '不提醒' }
const LEADS = [5, 10, 15, 30].map((minutes) => ({ value: minutes * 60_000, label: `${minutes}分钟前提醒` }))

export const EventReminderOptions: readonly ReminderOption[] = [NONE, ...LEADS, { value: 0, label: '事件开始时提醒' }]
export const TaskReminderOptions: readonly ReminderOption[] = [NONE, ...LEADS, { value: 0, label: '任务开始时提醒' }]
export const AllDayReminderOptions: readonly ReminderOption[] = [
  NONE,
  { value: 800, label: '当天8:00提醒' },
  { value: 900, label: '当天9:00提醒' },
  { value: -800, label: '1天前8:00提醒' },
  { value: -900, label: '1天前9:00提醒' },
  { value: -1900, label: '1天前19:00提醒' },
]

export const clockOf = (code: number): [hours: number, minutes: number] => [
  Math.floor(Math.abs(code) / 100),
  Math.abs(code) % 100,
]

/** For `advanceTime`; negative when the reminder comes after `anchor`. */
export function allDayReminderOffset(anchor: number, code: number): number {
  if (code === NO_REMINDER) return NO_REMINDER
  return anchor - addDays(anchor, code < 0 ? -1 : 0).setHours(...clockOf(code), 0, 0)
}

/** When the reminder of an occurrence comes. On whole days a clock time was chosen, whatever the clocks are set to since. */
export function reminderMoment({ configTime, allDayAdvTime, advanceTime }: ReminderFields, start: number): number {
  const code = configTime === false ? allDayCodeOf({ allDayAdvTime }) : NO_REMINDER
  return start - (code === NO_REMINDER ? (advanceTime ?? 0) : allDayReminderOffset(start, code))
}

/** What is stored for a chosen lead or, on an all-day item, a chosen code. */
export function reminderFields(anchor: number, isAllDay: boolean, choice: number) {
  return {
    configTime: !isAllDay,
    hasScheduleTime: choice !== NO_REMINDER,
    advanceTime: isAllDay ? allDayReminderOffset(anchor, choice) : choice,
    allDayAdvTime: isAllDay ? choice : DEFAULT_ALL_DAY_ADVANCE_TIME,
  }
}

/** A reminder as it was chosen, for an item that has got an hour since, or is a whole day now: each has its own choices. */
export function reminderOn({ configTime }: ReminderFields, anchor: number, chosen: ReminderFields) {
  const choice = reminderChoice(chosen)
  const isKept = choice === NO_REMINDER || !!configTime === !!chosen.configTime
  return reminderFields(anchor, !configTime, isKept ? choice : configTime ? 0 : DEFAULT_ALL_DAY_ADVANCE_TIME)
}

/** The choice that a record stands for. */
export function reminderChoice(item: ReminderFields): number {
  if (!item.hasScheduleTime) return NO_REMINDER
  return item.configTime ? (item.advanceTime ?? NO_REMINDER) : allDayCodeOf(item)
}

/** What a form offers once its all-day switch has been turned. */
export function reminderAfterSwitch(item: ReminderFields | undefined, isAllDay: boolean): number {
  if (!item) return NO_REMINDER
  if (isAllDay) return allDayCodeOf(item)
  return item.configTime ? reminderChoice(item) : NO_REMINDER
}

const allDayCodeOf = ({ allDayAdvTime }: ReminderFields): number =>
  AllDayReminderOptions.find(({ value }) => value === allDayAdvTime)?.value ?? NO_REMINDER
