/**
 * An event as somebody has opened it, and where its occurrence is by now: the series may have been cut since, here or on
 * another computer, and the occurrence may have become an event of its own.
 */
import type { ScheduleRecord } from '../model/schedule_model.ts'
import { shiftDay } from '../utils/local_days.ts'
import { isWholeDays } from './event_clock.ts'
import { firstStartOf, isWeekly, occurrenceOn, occursOn, ruleDay } from './repeat_rule.ts'
import type { SeriesPart } from './series_overlaps.ts'

export interface OpenedEvent {
  /** What was made of one event and is still there. */
  readonly parts: readonly SeriesPart[]
  /** One of them, or one that has been deleted since. */
  readonly opened: ScheduleRecord
  /** The change was made before, on what there was then. */
  readonly isAgain?: boolean
  /** The days of the occurrences that were moved by then. */
  readonly moved?: readonly string[] | undefined
  /** What others have made of occurrences that they have moved and repeated since, each with the day that it had. */
  readonly repeated?: readonly SeriesPart[]
}

export interface Place extends SeriesPart {
  readonly day: string
  /** Of its first occurrence, as whoever made the change knew it. */
  readonly start: number
}

/** The start of an occurrence, its day by the clock of each part, and the part that holds it now. */
export function locate({ parts, opened: old, isAgain, moved }: OpenedEvent, day: string, isWeekMeant = isAgain) {
  const { repeatDays } = old
  const start = repeatDays ? occurrenceOn(old, day).start : firstStartOf(old)
  // Of a weekly series whose weekday was changed since, the one of that week is meant.
  const reach = isWeekMeant && isWeekly(old) ? [0, -1, 1, -2, 2, -3, 3] : [0]
  const places = parts.map((part) => {
    const isSameDay = part.record === old || isWholeDays(old)
    const own = isSameDay ? day : ruleDay(part.record, start)
    const near = isWeekly(part.record) ? reach.map((days) => shiftDay(own, days)) : []
    const { record, cutDay } = part
    const isNews = !!repeatDays && !record.repeatDays && !!moved && !moved.includes(cutDay)
    return {
      ...part,
      day: near.find((one) => occursOn(record, one)) ?? own,
      start: isNews ? occurrenceOn(old, cutDay).start : firstStartOf(record),
    }
  })
  const place = repeatDays ? day : ''
  const isCutHere = (cutDay: string) => cutDay === place || reach.some((days) => cutDay === shiftDay(place, days))
  const holds = ({ record, cutDay, day: own }: Place) => (record.repeatDays ? occursOn(record, own) : isCutHere(cutDay))
  // One that was moved is looked for last: its day may be that of another time zone.
  const rankOf = ({ record }: SeriesPart) => (record.uuid === old.uuid ? 0 : !record.repeatDays === !repeatDays ? 1 : 2)
  const held = places.toSorted((one, other) => rankOf(one) - rankOf(other)).find(holds)
  return { start, places, held, holds }
}
