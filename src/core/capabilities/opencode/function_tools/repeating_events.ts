import { formatTime } from './fields.ts'
import { recordsOf } from './presentation.ts'

/** More would fill the answer. */
const MAX_STARTS = 93

/**
 * The overview gives a series for each of its days, with the times of its first occurrence and the start on that day.
 * This gives it once, with `occursOn`, all starts in the range.
 */
export function withOccurrences(listed: unknown) {
  return [...Map.groupBy(recordsOf(listed), keyOf).values()].map((days) => {
    const { occurrenceTime: _time, ...event } = days[0] ?? {}
    const starts = [...new Set(days.flatMap(startOf))]
    return starts.length && starts.length <= MAX_STARTS ? { ...event, occursOn: starts } : event
  })
}

const startOf = ({ occurrenceTime, configTime }: Record<string, unknown>): string[] =>
  occurrenceTime ? [formatTime(Number(occurrenceTime)).slice(0, configTime === false ? 10 : undefined)] : []
const keyOf = ({ id, uuid }: Record<string, unknown>): string => JSON.stringify([id, uuid])
