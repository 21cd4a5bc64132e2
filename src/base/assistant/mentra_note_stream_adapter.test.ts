import { expect, test } from 'vitest'
import {
  type MentraNoteEvent,
  type MentraNoteLifecycleState,
  isValidMentraNoteLifecycleTransition,
  mapMentraNoteEventToJmqCommand,
  nextMentraNoteLifecycleState,
  normalizeMentraNoteDeltaPayload,
} from './mentra_note_stream_adapter.ts'

test('a streamed note reaches the editor once, whatever is repeated or comes at the wrong time', () => {
  const events: [MentraNoteEvent, object?][] = [
    ['note-item-delta', { delta: '早' }],
    ['note-item-start', { content: 'x' }],
    ['note-item-start'],
    ['note-item-delta', { content: 'abc' }],
    ['note-item-delta', { content: 'abc', delta: 'c' }],
    ['note-item-delta', { content: 'abcd' }],
    ['note-item-delta', { delta: 'ef' }],
    ['note-item-end', { delta: 'x' }],
    ['note-item-end'],
    ['note-item-start'],
  ]
  let state: MentraNoteLifecycleState = 'idle'
  let sent = 0
  const commands = []
  for (const [event, given] of events) {
    if (!isValidMentraNoteLifecycleTransition(state, event)) continue
    state = nextMentraNoteLifecycleState(state, event)
    const { shouldApply, emittedContentLength, payload } = normalizeMentraNoteDeltaPayload(given, sent)
    if (event === 'note-item-delta' && !shouldApply) continue
    sent = event === 'note-item-start' ? 0 : emittedContentLength
    const { command, payload: render } = mapMentraNoteEventToJmqCommand(event, payload)
    commands.push(`${command} ${render.md}`)
  }
  expect(commands).toEqual([
    'JmqMdRenderStart ',
    'JmqMdRenderMiddle abc',
    'JmqMdRenderMiddle d',
    'JmqMdRenderMiddle ef',
    'JmqMdRenderEnd ',
    'JmqMdRenderStart ',
  ])
})
