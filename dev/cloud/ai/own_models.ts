/** A model provider of one's own, as the OpenAI protocol has it: the development model behind a key. */
import type { IncomingMessage, ServerResponse } from 'node:http'
import { json } from 'node:stream/consumers'
import { delay } from '../../../src/base/async.ts'
import type { ChatRequest } from '../../model/scripted_model.ts'
import type { Fault } from '../server/faults.ts'
import { answerQuestion } from './model_service.ts'

export const OWN_MODELS_PATH = '/own-models/v1'
export const OWN_MODELS_KEY = 'press-models-key'
export const OWN_MODELS = ['editor-32b', 'proofread-7b']

const JSON_TYPE = { 'content-type': 'application/json' }

/**
 * Faults are played before the key is checked, so they show even with a wrong key. A delay may
 * come before any other outcome; silence wins over a body, and a body over a bare status.
 */
export async function serveOwnModels(
  request: IncomingMessage,
  response: ServerResponse,
  path: string,
  fault?: Fault,
): Promise<void> {
  const answer = (status: number, body: object) => void response.writeHead(status, JSON_TYPE).end(JSON.stringify(body))
  if (fault?.delay) await delay(fault.delay)
  if (fault?.silent) return
  // A body without a status goes out with 200, as HTML where the client expects JSON.
  if (fault?.body) return void response.writeHead(fault.status ?? 200, { 'content-type': 'text/html' }).end(fault.body)
  if (fault?.status) return answer(fault.status, {})
  // The whole header is compared, so the key has to follow "Bearer " exactly.
  if (request.headers.authorization !== `Bearer ${OWN_MODELS_KEY}`)
    return answer(401, { error: { message: 'invalid api key' } })
  if (path === `${OWN_MODELS_PATH}/models`)
    return answer(200, { object: 'list', data: OWN_MODELS.map((id) => ({ id, object: 'model' })) })
  // The request body is read only on this path; the list of models needs none.
  if (path === `${OWN_MODELS_PATH}/chat/completions`)
    return answerQuestion((await json(request)) as ChatRequest, response)
  answer(404, { error: { message: 'not found' } })
}
