/** Puts entries below each other into the cells of days, as a month and the all-day row show them. */
import { timeOn } from '../../../base/utils/local_days.ts'
import type { CalendarEntry } from './calendar_entries.ts'

/** An entry's height with its margin. */
export const ROW_PX = 24
const WEEK = 7

export interface DayCell {
  readonly day: string
  /** What begins in this cell, or goes on in it from the week before or from behind a link. */
  readonly placed: { readonly entry: CalendarEntry; readonly row: number; readonly days: number }[]
  /** How many entries of the day have found no place. Their link stands in `linkRow`. */
  hidden: number
  linkRow: number
}

interface Room {
  readonly rows: number
  /** The link to the hidden entries takes one of the rows, not one more. */
  readonly holdsLink: boolean
}

interface Span {
  readonly entry: CalendarEntry
  readonly first: number
  readonly last: number
}

/** `entries` stand in the order in which a day lists them. The days begin with a Monday if they are more than seven. */
export function fillDays(days: readonly string[], entries: readonly CalendarEntry[], room: Room): DayCell[] {
  const spans = spansIn(days, entries)
  const weeks = Array.from({ length: Math.ceil(days.length / WEEK) }, (_, place) => place * WEEK)
  return weeks.flatMap((monday) => fillWeek(days.slice(monday, monday + WEEK), spansOfWeek(spans, monday), room))
}

function spansIn(days: readonly string[], entries: readonly CalendarEntry[]): Span[] {
  const starts = days.map((day) => timeOn(day))
  const places = new Map(days.map((day, place) => [day, place]))
  return entries.map((entry) => {
    const first = places.get(entry.day) ?? 0
    let last = first
    while ((starts[last + 1] ?? Infinity) < entry.drawnEnd) last += 1
    return { entry, first, last }
  })
}

function spansOfWeek(spans: readonly Span[], monday: number): Span[] {
  return spans
    .filter(({ first, last }) => first < monday + WEEK && last >= monday)
    .map(({ entry, first, last }) => ({
      entry,
      first: Math.max(first - monday, 0),
      last: Math.min(last - monday, WEEK - 1),
    }))
}

function fillWeek(days: readonly string[], spans: readonly Span[], room: Room): DayCell[] {
  const counts = days.map((_, column) => spans.filter(({ first, last }) => first <= column && column <= last).length)
  const limits = counts.map((count) => (room.holdsLink && count > room.rows ? Math.max(room.rows - 1, 0) : room.rows))
  const cells = place(days, spans, limits)
  // An entry that goes on in its row may leave a row above it empty. Where that hides others, it is cut.
  const crowded = cells.findIndex(
    ({ hidden }, column) => hidden > Math.max(0, (counts[column] ?? 0) - (limits[column] ?? 0)),
  )
  if (crowded < 0) return cells
  const lowered = cells
    .flatMap(({ placed }, column) => placed.filter((one) => column <= crowded && crowded < column + one.days))
    .toSorted((a, b) => a.row - b.row)
    .find(({ row }, above) => row > above)
  return fillWeek(
    days,
    spans.flatMap((span) => (span.entry === lowered?.entry ? cutAround(span, crowded) : span)),
    room,
  )
}

const cutAround = ({ entry, first, last }: Span, column: number): Span[] =>
  [
    { entry, first, last: Math.min(last, column - 1) },
    { entry, first: Math.max(first, column), last: Math.min(last, column) },
    { entry, first: Math.max(first, column + 1), last },
  ].filter((part) => part.first <= part.last)

/** Each entry stands below all that comes before it. It is cut where a day has no room for it. */
function place(days: readonly string[], spans: readonly Span[], rows: readonly number[]): DayCell[] {
  const cells: DayCell[] = days.map((day, column) => ({ day, placed: [], hidden: 0, linkRow: rows[column] ?? 0 }))
  const used = days.map(() => 0)
  const nextRow = (first: number, last: number): number | undefined => {
    const row = Math.max(...used.slice(first, last + 1))
    return row < Math.min(...rows.slice(first, last + 1)) ? row : undefined
  }

  for (const { entry, first, last } of spans)
    for (let column = first; column <= last; column++) {
      const cell = cells[column]
      if (!cell) continue
      let end = last
      let row = nextRow(column, end)
      while (row === undefined && end > column) row = nextRow(column, (end -= 1))
      if (row === undefined) {
        cell.hidden += 1
        continue
      }
      cell.placed.push({ entry, row, days: end - column + 1 })
      used.fill(row + 1, column, end + 1)
      column = end
    }
  return cells
}
