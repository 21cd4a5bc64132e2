/** Turns records into the entries of the days on screen. */
import type { StoredNote } from '../../../base/model/note_model.ts'
import type { ScheduleRecord } from '../../../base/model/schedule_model.ts'
import type { ThingsRecord } from '../../../base/model/things_model.ts'
import { subjectOf } from '../../../base/schedule/event_changes.ts'
import { isRuleDay, occurrenceOn, weekdaysOf } from '../../../base/schedule/repeat_rule.ts'
import { isBetween, lastDayOf, ownDaysOn, startDayOf } from '../../../base/schedule/schedule_days.ts'
import { daysBetween, localDay, localMinute, shiftDay, timeOn } from '../../../base/utils/local_days.ts'
import { decodeName } from '../../../base/note_name.ts'

const MINUTE_MS = 60_000
const SHORTEST_MS = 30 * MINUTE_MS
const collator = new Intl.Collator('zh')

export type CalendarEntry = {
  readonly title: string
  /** The day on which this occurrence begins. */
  readonly day: string
  /** The same day by the clock of a series that was made elsewhere. */
  readonly ruleDay?: string
  readonly allDay: boolean
  readonly hasTime: boolean
  readonly start: number
  readonly end: number
  /** Short entries are drawn longer than they are. */
  readonly drawnEnd: number
} & (
  | { readonly dataType: 'calendar'; readonly record: ScheduleRecord }
  | { readonly dataType: 'thing'; readonly record: ThingsRecord }
  | { readonly dataType: 'note'; readonly record: StoredNote }
)

/** A link to entries that have found no place. */
export interface Overflow {
  readonly day: string
  readonly link: DOMRect
  readonly contains: (entry: CalendarEntry) => boolean
}

interface CalendarRecords {
  readonly events: readonly ScheduleRecord[]
  readonly todos: readonly ThingsRecord[]
  readonly notes: readonly StoredNote[]
}

/** The entries from the first to the last day, in the order in which a day lists them. */
export function entriesBetween(first: string, last: string, records: CalendarRecords, now: number): CalendarEntry[] {
  const [from, to] = [timeOn(first), timeOn(shiftDay(last, 1))]
  const isShown = (time = 0) => from <= time && time < to
  // An occurrence of the day before may last past midnight.
  const eve = shiftDay(first, -1)
  const events = records.events.filter(isBetween(eve, last))
  const series = events.filter(({ repeatDays }) => repeatDays)
  const days = Array.from({ length: daysBetween(eve, last) + 1 }, (_, place) => shiftDay(eve, place))
  const entries = [
    ...events.filter(({ repeatDays }) => !repeatDays).map(singleEntry),
    ...days.flatMap((day) => {
      const ownDays = ownDaysOn(day)
      return series.flatMap((one) =>
        ownDays(one)
          .filter((ruleDay) => isDrawnOn(one, ruleDay, now))
          .map((ruleDay) => seriesEntry(one, day, ruleDay)),
      )
    }),
    ...records.todos.filter(({ expireTime }) => isShown(expireTime)).map(todoEntry),
    ...records.notes.filter(({ createTime }) => isShown(createTime)).map(noteEntry),
  ]
  return entries
    .filter(({ drawnEnd }) => drawnEnd > from)
    .toSorted(
      (a, b) =>
        Number(isOver(a, now)) - Number(isOver(b, now)) ||
        Number(isOfWholeDays(b)) - Number(isOfWholeDays(a)) ||
        a.start - b.start ||
        a.end - b.end ||
        collator.compare(a.title, b.title),
    )
}

export const isOver = (entry: CalendarEntry, now: number): boolean => entry.dataType !== 'note' && entry.end < now

export function touchesDay(day: string): (entry: CalendarEntry) => boolean {
  const [from, to] = [timeOn(day), timeOn(shiftDay(day, 1))]
  return ({ start, drawnEnd }) => start < to && drawnEnd > from
}

/** What some days say of an entry's time: when it begins. Where it only goes on, they say when it ends, if it does. */
export function timeWithin({ day, hasTime, start, end }: CalendarEntry, firstDay: string, days = 1): string {
  if (!hasTime) return ''
  if (day >= firstDay) return localMinute(start)
  return end < timeOn(shiftDay(firstDay, days)) ? `至${localMinute(end)}` : ''
}

/** Tells the entries of a view apart. A series of another time zone may have two on one day. */
export function keyOf({ dataType, record, day, ruleDay = day }: CalendarEntry): string {
  return `${dataType} ${ruleDay} ${dataType === 'note' ? record.noteId : dataType === 'thing' ? record.id : record.uuid}`
}

const isOfWholeDays = ({ dataType, hasTime }: CalendarEntry): boolean => dataType !== 'note' && !hasTime

/** A first day outside the rule is drawn from that day on, until the series ends. Without weekdays there is no other. */
function isDrawnOn({ repeatDays, repeatEndTime }: ScheduleRecord, day: string, now: number): boolean {
  if (isRuleDay(repeatDays, day) || !weekdaysOf(repeatDays).length) return true
  return timeOn(day) <= now && (!repeatEndTime || repeatEndTime > now)
}

function singleEntry(record: ScheduleRecord): CalendarEntry {
  const [day, lastDay] = [startDayOf(record), lastDayOf(record)]
  const hasTime = !!record.configTime
  const start = timeOn(day, localMinute(record.startTime))
  const end = hasTime ? timeOn(lastDay, localMinute(record.endTime)) : timeOn(shiftDay(lastDay, 1))
  const drawnEnd = lengthened(day, start, end, SHORTEST_MS)
  return {
    dataType: 'calendar',
    record,
    title: subjectOf(record),
    day,
    allDay: !hasTime,
    hasTime,
    start,
    end,
    drawnEnd,
  }
}

function seriesEntry(record: ScheduleRecord, day: string, ruleDay: string): CalendarEntry {
  const hasTime = !!record.configTime
  const { start, end } = hasTime ? occurrenceOn(record, ruleDay) : { start: timeOn(day), end: timeOn(day, '23:59') }
  const drawnEnd = lengthened(day, start, end, 15 * MINUTE_MS)
  const title = subjectOf(record)
  return { dataType: 'calendar', record, title, day, ruleDay, allDay: false, hasTime, start, end, drawnEnd }
}

function todoEntry(record: ThingsRecord): CalendarEntry {
  const start = record.expireTime ?? 0
  const day = localDay(start)
  const hasTime = !!record.configTime
  const end = hasTime ? start : timeOn(shiftDay(day, 1))
  const drawnEnd = lengthened(day, start, end, SHORTEST_MS)
  return { dataType: 'thing', record, title: record.title, day, allDay: !hasTime, hasTime, start, end, drawnEnd }
}

function noteEntry(record: StoredNote): CalendarEntry {
  const start = record.createTime ?? 0
  const day = localDay(start)
  const end = lengthened(day, start, start, SHORTEST_MS)
  const title = decodeName(record.noteName)
  return { dataType: 'note', record, title, day, allDay: false, hasTime: false, start, end, drawnEnd: end }
}

/** Never into the next day, where the entry would be shown a second time. */
const lengthened = (day: string, start: number, end: number, least: number): number =>
  end - start >= least ? end : Math.max(end, Math.min(start + least, timeOn(day, '24:00')))
