import { Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import { setImmediate as nextTurn } from 'node:timers/promises'
import type { Response } from 'express'
import type { CoreAnswer } from '../../../../base/core_routes.ts'
import { isRecord } from '../../../../base/is_record.ts'
import { holdsLongText, jsonParts } from '../../../../base/node/json_parts.ts'

/** The text of a note may be so long that every other request would wait for it: such an answer goes out in parts. */
export async function sendAnswer(response: Response, answer: CoreAnswer): Promise<void> {
  const { data, ...head } = answer
  if (!isRecord(data) || (!holdsLongText(data) && !Object.values(data).some(holdsLongText)))
    return void response.send(answer)
  response.type('json')
  await pipeline(Readable.from(answerText(head, data)), response)
}

async function* answerText(head: object, data: object): AsyncGenerator<string> {
  yield `${JSON.stringify(head).slice(0, -1)},"data":`
  for (const part of jsonParts(data)) {
    yield part
    await nextTurn()
  }
  yield '}'
}
