import { fieldsOf } from '../../../../base/is_record.ts'
import type { ToolCall } from './define_tool.ts'
import { formatTime, startOf } from './fields.ts'
import { recordsOf } from './presentation.ts'

const DAY_MS = 86_400_000
/** Each day is one more call. */
const LONGEST_RANGE_DAYS = 93

/**
 * The overview gives a series with the times of its first occurrence, and for a single day the start on that day. This
 * adds `occursOn`, all starts in the range.
 */
export async function withOccurrences(call: ToolCall, listed: unknown, firstDay: string, lastDay: string) {
  const events = recordsOf(listed)
  const count = Math.round((startOf(lastDay) - startOf(firstDay)) / DAY_MS) + 1
  if (!events.length || count > LONGEST_RANGE_DAYS) return events
  const startsByEvent = new Map<string, string[]>()
  for (let step = 0; step < count; step++) {
    // From noon, so that a change of the clocks skips no day.
    const day = dayOf(startOf(firstDay) + (step + 0.5) * DAY_MS)
    const ofDay = count === 1 ? events : fieldsOf(await call.get('/open-model-schedule/overview', { day })).events
    for (const event of recordsOf(ofDay).filter(({ occurrenceTime }) => occurrenceTime)) {
      const start = formatTime(Number(event.occurrenceTime)).slice(0, event.configTime === false ? 10 : undefined)
      startsByEvent.set(keyOf(event), [...(startsByEvent.get(keyOf(event)) ?? []), start])
    }
  }
  return events.map(({ occurrenceTime: _time, ...event }) =>
    event.repeatDays ? { ...event, occursOn: startsByEvent.get(keyOf(event)) } : event,
  )
}

const dayOf = (ms: unknown): string => formatTime(Number(ms)).slice(0, 10)
const keyOf = ({ id, uuid }: Record<string, unknown>): string => JSON.stringify([id, uuid])
