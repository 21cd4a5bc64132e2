import type { Event } from '@redizozeza-ai/sdk/v2/client'
import type { RuntimeRef } from '../runtime/runtime_bootstrap.ts'
import { answerOf } from '../server_calls.ts'
import type { Turn } from './turn.ts'

export type AskEvent =
  | Pick<Extract<Event, { type: 'permission.asked' }>, 'type' | 'properties'>
  | Pick<Extract<Event, { type: 'question.asked' }>, 'type' | 'properties'>

/**
 * Decides a permission request or a question of the turn or of one of its sub-agents; each arrives once. The agent
 * waits until it is answered. Nobody can be asked yet, so everything is refused.
 */
export async function handleAsk(
  { type, properties }: AskEvent,
  _turn: Turn,
  { client, cwd }: RuntimeRef,
): Promise<void> {
  const ask = { requestID: properties.id, directory: cwd }
  if (type === 'question.asked') await answerOf(client.question.reject(ask))
  else await answerOf(client.permission.reply({ ...ask, reply: 'reject' }))
}
