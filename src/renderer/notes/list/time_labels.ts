import type { StoredNote } from '../../../base/model/note_model.ts'
import { filterDate, filterHmTime, filterHourlyTime, filterMDTime } from '../../../base/utils/time_utils.ts'
import { currentTime } from '../../shared/current_day.ts'
import { isAllNotes } from '../state/list_order.ts'
import { noteListState } from '../state/list_values.ts'

const WEEK_MS = 7 * 86_400_000

/** The time by which the list is sorted, or the last change when it is sorted by name. */
export function shownTime({ createTime, updateTime }: StoredNote): number {
  return Number((noteListState.noteListFilter.type === 1 ? createTime : updateTime) ?? 0)
}

/** A time as a row shows it: 09:05, 昨天 09:05, 前天 09:05, 03月28日, 2025年03月28日. */
export function rowTime(time: number, now = currentTime()): string {
  const day = filterHourlyTime(time).getTime()
  const daysAgo = [0, 1, 2].find((days) => midnight(now, days) === day)
  if (daysAgo !== undefined) return ['', '昨天 ', '前天 '][daysAgo] + filterHmTime(time)
  return isSameYear(time, now) ? filterMDTime(time) : filterDate(time)
}

export interface NoteGroup {
  readonly title: string
  readonly notes: readonly StoredNote[]
}

/** The cards by date, groups in the order of their first note. Flagged notes stand together, except among all notes. */
export function groupNotes(notes: readonly StoredNote[], now = currentTime()): NoteGroup[] {
  const hasFlagged = !isAllNotes()
  const dayStart = midnight(now)
  const groups = new Map<string, StoredNote[]>()
  for (const note of notes) {
    const title = hasFlagged && note.isTop === 1 ? '旗标' : groupOf(shownTime(note), now, dayStart)
    const group = groups.get(title)
    if (group) group.push(note)
    else groups.set(title, [note])
  }
  return Array.from(groups, ([title, members]) => ({ title, notes: members }))
}

function groupOf(time: number, now: number, dayStart: number): string {
  if (time >= dayStart && time < midnight(now, -1)) return '今天'
  if (time <= now && time >= now - WEEK_MS) return '最近7天'
  const date = new Date(time)
  const month = `${date.getMonth() + 1}月`
  return isSameYear(time, now) ? month : `${date.getFullYear()}年${month}`
}

/** The start of a day so many days ago; days are not all equally long. */
function midnight(now: number, daysAgo = 0): number {
  const date = filterHourlyTime(now)
  date.setDate(date.getDate() - daysAgo)
  return date.getTime()
}

const isSameYear = (one: number, other: number): boolean =>
  new Date(one).getFullYear() === new Date(other).getFullYear()
