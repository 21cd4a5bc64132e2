/** Reads the due time and the reminder of a to-do, which depend on each other, from an outside tool's parameters. */
import type { ThingsRecord } from '../../../base/model/things_model.ts'
import { startOfDay } from '../../../base/utils/local_days.ts'
import { type OpenModelParams, toJsonText, toText } from '../handler.ts'
import {
  DEFAULT_TASK_ADVANCE_TIME,
  NO_REMINDER,
  normalizeAllDayAdvanceTimeToFrontendOption,
  normalizeTaskAdvanceTimeToFrontendOption,
  resolveAllDayReminderTiming,
  snapAdvanceTime,
} from './reminders.ts'
import {
  hasExplicitValue,
  hasTimeOfDay,
  parseDateTimeValue,
  toNumber,
  toOptionalBoolean,
  toOptionalNumber,
} from './values.ts'

export type OpenModelScheduleTaskPayload = OpenModelParams

export function normalizeThingPayload(payload: OpenModelScheduleTaskPayload) {
  const due = normalizeTaskExpireTime(payload['expireTime'])
  const configTime = inferTaskConfigTime(payload, due)
  const expireTime = configTime ? due : midnightOf(due)
  const allDayAdvTime = normalizeAllDayAdvanceTimeToFrontendOption(payload['allDayAdvTime'])
  const advanceTime = configTime ? inferTaskAdvanceTime(payload) : allDayAdvance(expireTime, allDayAdvTime)
  return {
    id: toText(payload['id']) || undefined,
    title: toText(payload['title']),
    localId: toText(payload['localId']) || '0',
    expireTime,
    doneFlag: toDoneFlag(payload['doneFlag']),
    fromNote: toNumber(payload['fromNote']),
    extInfo: toJsonText(payload['extInfo']),
    advanceTime,
    allDayAdvTime,
    hasScheduleTime: inferTaskHasScheduleTime(payload, advanceTime, configTime, allDayAdvTime),
    configTime,
  }
}

/** The fields that the request names, with the due time and reminder that follow from them. */
export function normalizeThingUpdatePayload(
  payload: OpenModelScheduleTaskPayload,
  stored: ThingsRecord,
): Partial<ThingsRecord> {
  const has = (name: string) => hasExplicitValue(payload[name])
  const due = has('expireTime') ? normalizeTaskExpireTime(payload['expireTime']) : stored.expireTime
  // Taken as no due time, it would erase the stored one.
  if (has('expireTime') && due === undefined) throw new Error('截止时间无效')
  const configTime =
    has('expireTime') || has('configTime')
      ? inferTaskConfigTime(payload, due)
      : (toOptionalBoolean(stored.configTime) ?? hasTimeOfDay(due))
  const expireTime = configTime ? due : midnightOf(due)
  const code = normalizeAllDayAdvanceTimeToFrontendOption(
    has('allDayAdvTime') ? payload['allDayAdvTime'] : stored.allDayAdvTime,
  )
  const advanceTime = updatedAdvanceTime(payload, expireTime, configTime, code)
  const advanceInForce = advanceTime ?? toNumber(stored.advanceTime)
  return {
    ...(has('title') ? { title: toText(payload['title']) } : {}),
    ...(has('localId') ? { localId: toText(payload['localId']) } : {}),
    ...(expireTime !== undefined && (has('expireTime') || expireTime !== due) ? { expireTime } : {}),
    ...(has('expireTime') || has('configTime') ? { configTime } : {}),
    ...(has('allDayAdvTime') || (has('expireTime') && !configTime) ? { allDayAdvTime: code } : {}),
    ...(advanceTime === undefined ? {} : { advanceTime }),
    ...(advanceTime !== undefined || has('hasScheduleTime')
      ? { hasScheduleTime: inferTaskHasScheduleTime(payload, advanceInForce, configTime, code) }
      : {}),
    ...(has('doneFlag') ? { doneFlag: toDoneFlag(payload['doneFlag']) } : {}),
    ...(has('fromNote') ? { fromNote: toNumber(payload['fromNote']) } : {}),
    ...(has('extInfo') ? { extInfo: toJsonText(payload['extInfo']) } : {}),
  }
}

export const toDoneFlag = (value: unknown): number => (toNumber(value) === 1 ? 1 : 0)

/** Undefined when the stored advance stays. */
function updatedAdvanceTime(
  payload: OpenModelScheduleTaskPayload,
  expireTime: number | undefined,
  configTime: boolean,
  code: number,
): number | undefined {
  const has = (name: string) => hasExplicitValue(payload[name])
  const byRemindTime = has('remindTime') && !has('advanceTime') ? leadOf(payload['remindTime'], expireTime) : undefined
  if (has('allDayAdvTime') && !configTime) return allDayAdvance(expireTime, code)
  if (has('advanceTime')) return inferTaskAdvanceTime(payload)
  if (byRemindTime !== undefined || !has('expireTime')) return byRemindTime
  return configTime ? DEFAULT_TASK_ADVANCE_TIME : allDayAdvance(expireTime, code)
}

function leadOf(remindTime: unknown, expireTime: number | undefined): number {
  if (!expireTime || expireTime < 0) throw new Error('设置任务提醒前必须先设置截止时间')
  const time = parseDateTimeValue(remindTime)
  if (time <= 0) throw new Error('提醒时间无效')
  return snapAdvanceTime(expireTime - time)
}

function normalizeTaskExpireTime(value: unknown): number | undefined {
  const time = parseDateTimeValue(value)
  if (time > 0) return time
  const number = toOptionalNumber(value)
  // A positive number that is no time lies beyond any date.
  return number !== undefined && number <= 0 ? number : undefined
}

/** The pages find the date of a due day by its midnight, also in another time zone. */
const midnightOf = (due: number | undefined): number | undefined => (due && due > 0 ? startOfDay(due) : due)

/** Local midnight stands for the whole day. */
function inferTaskConfigTime({ configTime }: OpenModelScheduleTaskPayload, expireTime: number | undefined): boolean {
  return toOptionalBoolean(configTime) ?? hasTimeOfDay(expireTime)
}

function inferTaskAdvanceTime({ advanceTime }: OpenModelScheduleTaskPayload): number {
  return hasExplicitValue(advanceTime)
    ? normalizeTaskAdvanceTimeToFrontendOption(advanceTime)
    : DEFAULT_TASK_ADVANCE_TIME
}

function inferTaskHasScheduleTime(
  payload: OpenModelScheduleTaskPayload,
  advance: number,
  configTime: boolean,
  code: number,
): boolean {
  if (hasExplicitValue(payload['advanceTime'])) return configTime && advance !== NO_REMINDER
  return toOptionalBoolean(payload['hasScheduleTime']) ?? (configTime ? advance : code) !== NO_REMINDER
}

const allDayAdvance = (expireTime: number | undefined, code: number): number =>
  resolveAllDayReminderTiming(expireTime ?? 0, code).advanceTime
