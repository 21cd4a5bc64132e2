import { filterDate, filterMDTime, filterYMDTime } from '../../base/utils/time_utils.ts'

/** The day on which a to-do is due, as its row shows it. */
export function dueDay(time: number, now = Date.now()): string {
  if (filterYMDTime(time) === filterYMDTime(now)) return '今天'
  return new Date(time).getFullYear() === new Date(now).getFullYear() ? filterMDTime(time) : filterDate(time)
}
