import type { NimbleRecord } from '../../../base/model/nimble_model.ts'
import { daysBetween, localDay } from '../../../base/utils/local_days.ts'
import { currentTime } from '../../shared/current_day.ts'
import { dueDay } from '../../things/due_day.ts'

export interface NimbleGroup {
  readonly title: string
  readonly items: readonly NimbleRecord[]
}

/** What is followed on, then the others by day, each newest first. */
export function groupNimbles(list: readonly NimbleRecord[], now = currentTime()): NimbleGroup[] {
  const sorted = list.toSorted((a, b) => b.updateTime - a.updateTime)
  const followed = sorted.filter(({ starFlag }) => starFlag)
  const byDay = Map.groupBy(
    sorted.filter(({ starFlag }) => !starFlag),
    ({ updateTime }) => localDay(updateTime),
  )
  const days = [...byDay].map(([day, items]) => ({ title: dayTitle(day, items[0]?.updateTime ?? 0, now), items }))
  return followed.length ? [{ title: '持续关注', items: followed }, ...days] : days
}

const dayTitle = (day: string, time: number, now: number): string =>
  daysBetween(day, localDay(now)) === 1 ? '昨天' : dueDay(time, now)
