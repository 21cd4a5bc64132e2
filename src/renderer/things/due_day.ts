import { filterDate, filterMDTime, filterYMDTime } from '../../base/utils/time_utils.ts'
import { currentTime } from '../shared/current_day.ts'

/** The day on which a to-do is due, as its row shows it. */
export function dueDay(time: number, now = currentTime()): string {
  if (filterYMDTime(time) === filterYMDTime(now)) return '今天'
  return new Date(time).getFullYear() === new Date(now).getFullYear() ? filterMDTime(time) : filterDate(time)
}
