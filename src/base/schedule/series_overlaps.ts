/**
 * Two computers that cut one series without knowing of each other leave a rest each, and both would stand in the
 * calendar from then on.
 */
import type { ScheduleRecord } from '../model/schedule_model.ts'
import { type EventPlan, cutBefore } from './event_changes.ts'
import { firstDayOf, startOfRuleDay } from './repeat_rule.ts'

export interface SeriesPart {
  readonly record: ScheduleRecord
  /** The day on which it was cut off the part before it; empty for the first one. */
  readonly cutDay: string
}

export interface PartChange {
  readonly record: ScheduleRecord
  /** Without it the part goes. */
  readonly update: EventPlan['update']
}

/** Ends every part where the next one was cut off. All computers come to the same, whichever of them is first. */
export function planOverlaps(parts: readonly SeriesPart[]): PartChange[] {
  const ordered = parts.toSorted((one, other) => (orderOf(one) < orderOf(other) ? -1 : 1))
  const changes = new Map<ScheduleRecord, EventPlan['update']>()
  for (const [place, { cutDay }] of ordered.entries()) {
    const before = ordered[place - 1]?.record
    const earlier = before && { ...before, ...changes.get(before) }
    if (!earlier || !reaches(earlier, cutDay)) continue
    const end = cutBefore(earlier, cutDay)
    changes.set(before, end && { ...changes.get(before), ...end })
  }
  return [...changes].map(([record, update]) => ({ record, update }))
}

/**
 * Of parts that were cut on the same day the one that begins later stays: an occurrence before it was cancelled. Nothing
 * counts that others may change.
 */
const orderOf = ({ record, cutDay }: SeriesPart): string => `${cutDay} ${firstDayOf(record)} ${record.uuid}`

export const reaches = (series: ScheduleRecord, day: string): boolean =>
  !series.repeatEndTime || series.repeatEndTime >= startOfRuleDay(series, day)
