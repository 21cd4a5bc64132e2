/** What the calendar holds on each day of a range. An item of several days is listed once for each. */
import { setImmediate as nextTurn } from 'node:timers/promises'
import { addDays, endOfDay, localDay, startOfDay } from '../../../base/utils/local_days.ts'
import { ScheduleService } from '../../domains/schedule/service/schedule_service.ts'
import { ThingsService } from '../../domains/things/service/things_service.ts'
import { type OpenModelScheduleEventItem, type OpenModelScheduleTaskItem, mapEventItem, mapTaskItem } from './items.ts'
import type { TimeWindow } from './nimble_query.ts'
import { parseDayText, parseIsoTime } from './values.ts'

const MAX_RANGE_DAYS = 3660
const DAYS_PER_STEP = 62

export function dayWindow(startDay: string, endDay: string): TimeWindow {
  const [first, last] = [startDay, endDay].map((text) => parseDayText(text.trim()) ?? parseIsoTime(text.trim()))
  const [start, end] = [startOfDay(first ?? Number.NaN), endOfDay(last ?? Number.NaN)]
  if (!(start < end && end < addDays(start, MAX_RANGE_DAYS).getTime())) throw new Error('时间范围无效')
  return { start, end }
}

/** In steps, since years of events would hold the core. */
export async function eventsByDay({ start, end }: TimeWindow): Promise<OpenModelScheduleEventItem[]> {
  const steps: OpenModelScheduleEventItem[][] = []
  for (let from = start; from < end;) {
    const until = Math.min(end, startOfDay(addDays(from, DAYS_PER_STEP).getTime()))
    for (const { day, events } of ScheduleService.getInstance().getDaysOfRange(from, until))
      steps.push(events.map((event) => mapEventItem(event, day)))
    from = until
    if (from < end) await nextTurn()
  }
  return steps.flat()
}

/** A to-do is listed on its due day and on the day before. */
export function tasksByDay({ start, end }: TimeWindow): OpenModelScheduleTaskItem[] {
  const days = new Map<string, OpenModelScheduleTaskItem[]>()
  for (let date = new Date(start); date.getTime() < end; date = addDays(date, 1)) days.set(localDay(date), [])
  for (const task of ThingsService.getInstance().getThingAllByRange(start, addDays(end, 1).getTime())) {
    const [item, due] = [mapTaskItem(task), task.expireTime ?? 0]
    for (const time of [addDays(due, -1), due]) days.get(localDay(time))?.push(item)
  }
  return [...days.values()].flat()
}
