/** From the events of a note that streams inside an answer to the commands of the editor that shows it. */
import { fieldsOf } from '../is_record.ts'
import { textOf } from '../read_values.ts'

export type MentraNoteEvent = 'note-item-start' | 'note-item-delta' | 'note-item-end'
type JmqMdRenderCommand = 'JmqMdRenderStart' | 'JmqMdRenderMiddle' | 'JmqMdRenderEnd'

const COMMANDS: Readonly<Record<MentraNoteEvent, JmqMdRenderCommand>> = {
  'note-item-start': 'JmqMdRenderStart',
  'note-item-delta': 'JmqMdRenderMiddle',
  'note-item-end': 'JmqMdRenderEnd',
}

/** "idle" at first; a note that has ended may be followed by another. */
export type MentraNoteLifecycleState = 'idle' | 'started' | 'completed'

export const isValidMentraNoteLifecycleTransition = (state: MentraNoteLifecycleState, event: MentraNoteEvent) =>
  (state === 'started') !== (event === 'note-item-start')

export function nextMentraNoteLifecycleState(
  state: MentraNoteLifecycleState,
  event: MentraNoteEvent,
): MentraNoteLifecycleState {
  if (!isValidMentraNoteLifecycleTransition(state, event)) return state
  return event === 'note-item-end' ? 'completed' : 'started'
}

/** A payload may repeat the whole body so far in `content`; only what is new becomes the `delta`. */
export function normalizeMentraNoteDeltaPayload(payload: unknown, emittedLength = 0) {
  const fields = fieldsOf(payload)
  const content = textOf(fields['content'])
  const delta = content ? content.slice(emittedLength) : textOf(fields['delta'])
  return {
    shouldApply: delta !== '',
    emittedContentLength: emittedLength + delta.length,
    payload: { ...fields, delta },
  }
}

export const normalizeJmqMdRenderPayload = (event: MentraNoteEvent, payload: unknown): { md: string } => ({
  md: event === 'note-item-delta' ? textOf(fieldsOf(payload)['delta']) : '',
})

export const mapMentraNoteEventToJmqCommand = (event: MentraNoteEvent, payload: unknown) => ({
  command: COMMANDS[event],
  payload: normalizeJmqMdRenderPayload(event, payload),
})
