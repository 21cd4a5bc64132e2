/** Puts the entries of one day beside each other where they overlap. */
import { timeOn } from '../../../base/utils/local_days.ts'
import type { CalendarEntry } from './calendar_entries.ts'

export const DAY_MINUTES = 1440
/** Less could not be clicked. */
const SHORTEST_MINUTES = 11
/** What begins later has no room below, and gets it above. */
const LAST_START = DAY_MINUTES - 30
/** The text of a link to hidden entries is so long. */
const LINK_MINUTES = 60

/** In minutes of the day. */
export interface Stretch {
  readonly from: number
  readonly to: number
}

/** `left` and `width` are shares of the day's width. */
export interface TimedEntry extends Stretch {
  readonly entry: CalendarEntry
  left: number
  width: number
}

interface Placed extends TimedEntry {
  /** What overlaps it in the next column, the longest chain first. */
  next: Placed[]
  chain: number
  isWide: boolean
}

/** Entries that have found no column, and are so close to each other that they share a link. */
export interface HiddenGroup extends Stretch {
  readonly entries: readonly CalendarEntry[]
}

/** `entries` stand in the order in which they choose their column. */
export function fillDay(day: string, entries: readonly CalendarEntry[], maxColumns: number) {
  const columns: Placed[][] = []
  const hidden: (Stretch & { entry: CalendarEntry })[] = []
  const [midnight, nextMidnight] = [timeOn(day), timeOn(day, '24:00')]
  for (const entry of entries) {
    const stretch = stretchBetween(midnight, nextMidnight, entry)
    const free = columns.findIndex((column) => !column.some(overlaps(stretch)))
    const column = free < 0 ? columns.length : free
    if (column >= maxColumns) hidden.push({ ...stretch, entry })
    else (columns[column] ??= []).push({ ...stretch, entry, left: 0, width: 1, next: [], chain: 1, isWide: false })
  }
  for (const [place, column] of [...columns.entries()].toReversed())
    for (const one of column) {
      const later = columns.slice(place + 1).map((others) => others.filter(overlaps(one)))
      one.next = (later.find(({ length }) => length) ?? []).toSorted((a, b) => b.chain - a.chain || a.from - b.from)
      one.chain = 1 + (one.next[0]?.chain ?? 0)
    }
  for (const one of columns[0] ?? []) widen(one, 0, 0)
  const placed: readonly TimedEntry[] = columns.flat()
  return { placed, hidden: groupsOf(hidden) }
}

/** Shares the width from `start` among a chain, of which `before` entries stand to the left. Answers the entry's left. */
function widen(one: Placed, start: number, before: number): number {
  if (one.isWide) return one.left
  one.isWide = true
  const [longest, ...others] = one.next
  const end = longest ? widen(longest, start, before + 1) : 1
  for (const other of others) widen(other, end, 0)
  one.width = (end - start) / (before + 1)
  one.left = end - one.width
  return one.left
}

function groupsOf(hidden: readonly (Stretch & { entry: CalendarEntry })[]): HiddenGroup[] {
  const groups: { from: number; to: number; entries: CalendarEntry[] }[] = []
  for (const { entry, ...stretch } of hidden.toSorted((a, b) => a.from - b.from)) {
    const from = Math.min(stretch.from, DAY_MINUTES - LINK_MINUTES)
    const to = Math.max(stretch.to, from + LINK_MINUTES)
    const group = groups.at(-1)
    if (group && from < group.to) {
      group.to = Math.max(group.to, to)
      group.entries.push(entry)
    } else groups.push({ from, to, entries: [entry] })
  }
  return groups
}

const overlaps =
  (one: Stretch) =>
  (other: Stretch): boolean =>
    other.from < one.to && one.from < other.to

/** In minutes of the clock, so that a day on which it is changed has its hours where the others have them. */
function stretchBetween(midnight: number, nextMidnight: number, { start, drawnEnd }: CalendarEntry): Stretch {
  const from = start < midnight ? 0 : minuteOf(start)
  if (drawnEnd >= nextMidnight) return { from: Math.min(from, LAST_START), to: DAY_MINUTES }
  const to = minuteOf(drawnEnd)
  return { from, to: Math.max(to, from + SHORTEST_MINUTES) }
}

export function minuteOf(time: number): number {
  const date = new Date(time)
  return date.getHours() * 60 + date.getMinutes()
}
