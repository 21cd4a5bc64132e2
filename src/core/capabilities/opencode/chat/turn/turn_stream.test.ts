import { expect, test } from 'vitest'
import type { ChatStreamEvent } from '../../../../../base/assistant/chat_stream.ts'
import { normalizeOpencodeToolStepActivity } from '../../../../../base/assistant/opencode_chat_step_activity.ts'
import { TurnStream } from './turn_stream.ts'

test('a step is told once, but after a failure each further call is', () => {
  const events: ChatStreamEvent[] = []
  const ids = { requestId: 'r', sessionId: 's', chatId: 'c' }
  const stream = new TurnStream({ ids, startedAt: 0 }, { emit: (event) => void events.push(event) })
  const step = normalizeOpencodeToolStepActivity({
    toolName: 'strivo_schedule_delete',
    text: '',
    input: {},
    output: '',
  })
  const call = (partId: string, failure?: string) =>
    stream.emitToolActivity(step.text, { partId, view: { ...step, ...(failure && { failure }) } })
  call('a')
  call('b')
  call('b', '未成功')
  call('c')
  const told = events.flatMap(({ event, data }) => (event === 'toolActivity' ? data.toolActivityEventKey : []))
  expect(told).toEqual(['tool:r:a', 'tool:r:b', 'tool:r:c'])
})
