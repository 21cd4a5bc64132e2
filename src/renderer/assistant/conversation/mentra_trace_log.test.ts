import { expect, test } from 'vitest'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { createConversation } from './conversation.ts'
import { shouldTraceMentraFlow } from './mentra_trace_log.ts'
import { abortCurrentReply } from './reply_runner.ts'

test('a stop that comes too late leaves its trace', async () => {
  fakeBridge.reset()
  await abortCurrentReply(createConversation('c1'))
  expect(fakeBridge.sent.map(({ args }) => args)).toEqual([
    ['info', ['[mentra][wechat-remote-flow] stop-click-entry {"chatId":"c1"}']],
    ['info', ['[mentra][wechat-remote-flow] stop-click-skipped {"chatId":"c1","reason":"not-busy"}']],
  ])
})

test('an event is traced only in its own flow', () => {
  const flows = ['thinking-flow', 'wechat-remote-flow', 'ws-question']
  expect(flows.filter((flow) => shouldTraceMentraFlow(flow, 'stop-click-entry'))).toEqual(['wechat-remote-flow'])
})
