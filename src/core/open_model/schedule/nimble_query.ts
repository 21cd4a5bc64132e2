/** Which follow-stars a request means, and which to-dos were made from one. */
import { endOfDay } from '../../../base/utils/local_days.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import type { ThingsRecord } from '../../../base/model/things_model.ts'
import { type OpenModelParams, toText } from '../handler.ts'
import { hasExplicitValue, parseDayText, parseIsoTime, toNumber } from './values.ts'

/** Both ends included. */
export interface TimeWindow {
  readonly start: number
  readonly end: number
}

const INVALID_RANGE = '关注星时间范围无效'

/** Times and days limit together. */
export function resolveNimbleTimeRange(query: OpenModelParams): TimeWindow {
  const { startTime, endTime, day, startDay, endDay } = query
  const from = hasExplicitValue(startTime) ? parseNimbleDateTime(startTime, 'startTime') : -Infinity
  const to = hasExplicitValue(endTime) ? parseNimbleDateTime(endTime, 'endTime') : Infinity
  const [first, last] = hasExplicitValue(day) ? [day, day] : [startDay, endDay]
  const days = [first, last].some(hasExplicitValue) ? parseNimbleDayRange(first, last) : { start: from, end: to }
  const [start, end] = [Math.max(from, days.start), Math.min(to, days.end)]
  if (start > end) throw new Error(INVALID_RANGE)
  return { start, end }
}

export const isNimbleInRange = ({ updateTime }: { updateTime: number }, { start, end }: TimeWindow): boolean =>
  start <= updateTime && updateTime <= end

export function isTaskLinkedToNimble(task: ThingsRecord, nimbleId: string): boolean {
  if (task.delFlag === 1 || toNumber(task.fromNote) !== 1) return false
  try {
    const links = [JSON.parse(task.extInfo ?? '') as unknown].flat(Infinity).map(fieldsOf)
    return links.some((link) => [link['nimbleLocalId'], link['nimbleId']].map(toText).includes(nimbleId))
  } catch {
    return false // links that cannot be read name nothing
  }
}

function parseNimbleDateTime(value: unknown, name: 'startTime' | 'endTime'): number {
  const text = toText(value).trim()
  if (/^(\d{8}|\d{4}-\d{2}-\d{2})$/.test(text))
    return name === 'endTime' ? endOfDay(parseNimbleDate(text)) : parseNimbleDate(text)
  if (/^\d+$/.test(text)) return Number(text) * (text.length === 10 ? 1000 : 1)
  const time = parseIsoTime(text)
  if (time === undefined) throw new Error(`关注星时间参数${name}无效`)
  return time
}

function parseNimbleDayRange(startDay: unknown, endDay: unknown): TimeWindow {
  if (![startDay, endDay].every(hasExplicitValue)) throw new Error('缺少关注星日期范围')
  return { start: parseNimbleDate(startDay), end: endOfDay(parseNimbleDate(endDay)) }
}

function parseNimbleDate(value: unknown): number {
  const time = parseDayText(toText(value).trim())
  if (time === undefined) throw new Error('关注星日期参数无效')
  return time
}
