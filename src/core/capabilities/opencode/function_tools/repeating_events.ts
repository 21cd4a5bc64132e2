import { fieldsOf } from '../../../../base/is_record.ts'
import type { ToolCall } from './define_tool.ts'
import { formatTime, startOf } from './fields.ts'
import { recordsOf } from './presentation.ts'

const DAY_MS = 86_400_000
/** Each day is one more call. */
const LONGEST_RANGE_DAYS = 93

/**
 * The overview gives a repeating event with the times of its first occurrence, and does not say that it repeats. This
 * adds `occursOn`, the days of the range on which it takes place, to each event that is listed outside its own times.
 */
export async function withOccurrences(call: ToolCall, listed: unknown, firstDay: string, lastDay: string) {
  const events = recordsOf(listed)
  const count = Math.round((startOf(lastDay) - startOf(firstDay)) / DAY_MS) + 1
  if (!events.length || count > LONGEST_RANGE_DAYS) return events
  const daysByEvent = new Map<string, string[]>()
  for (let step = 0; step < count; step++) {
    // From noon, so that a change of the clocks skips no day.
    const day = dayOf(startOf(firstDay) + (step + 0.5) * DAY_MS)
    const ofDay = count === 1 ? events : fieldsOf(await call.get('/open-model-schedule/overview', { day })).events
    for (const key of recordsOf(ofDay).map(keyOf)) daysByEvent.set(key, [...(daysByEvent.get(key) ?? []), day])
  }
  return events.map((event) => {
    const occursOn = daysByEvent.get(keyOf(event)) ?? []
    const isRepeating = occursOn.some((day) => day < dayOf(event.startTime) || day > dayOf(event.endTime))
    return isRepeating ? { ...event, occursOn } : event
  })
}

const dayOf = (ms: unknown): string => formatTime(Number(ms)).slice(0, 10)
const keyOf = ({ id, uuid }: Record<string, unknown>): string => JSON.stringify([id, uuid])
