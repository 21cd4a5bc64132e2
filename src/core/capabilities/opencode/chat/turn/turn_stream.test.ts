import { expect, test } from 'vitest'
import type { ChatStreamEvent } from '../../../../../base/assistant/chat_stream.ts'
import { normalizeOpencodeToolStepActivity } from '../../../../../base/assistant/opencode_chat_step_activity.ts'
import { TurnStream } from './turn_stream.ts'

test.each([
  ['a failure, and what begins after it', ['a', 'b', 'b failed', 'a', 'c', 'c'], ['a', 'b failed', 'c']],
  ['one that has succeeded beside a failure', ['a', 'b', 'a failed', 'b', 'b'], ['a', 'a failed', 'b']],
])('of calls with one name the first is told, and %s', (_case, calls, expected) => {
  const events: ChatStreamEvent[] = []
  const ids = { requestId: 'r', sessionId: 's', chatId: 'c' }
  const stream = new TurnStream({ ids, startedAt: 0 }, { emit: (event) => void events.push(event) })
  const step = normalizeOpencodeToolStepActivity({
    toolName: 'strivo_schedule_delete',
    text: '',
    input: {},
    output: '',
  })
  for (const call of calls) {
    const [partId = '', failure] = call.split(' ')
    stream.emitToolActivity(step.text, { partId, view: { ...step, ...(failure && { failure }) } })
  }
  const told = events.flatMap(({ event, data }) =>
    event === 'toolActivity'
      ? [data.toolActivityEventKey?.slice(-1), data.toolActivityView?.failure].filter(Boolean).join(' ')
      : [],
  )
  expect(told).toEqual(expected)
})
