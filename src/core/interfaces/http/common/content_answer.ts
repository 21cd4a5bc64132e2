import { Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import { setImmediate as nextTurn } from 'node:timers/promises'
import type { Response } from 'express'
import { holdsLongText, jsonParts } from '../../../../base/node/json_parts.ts'
import { ResponseUtils } from './response_utils.ts'

/** Answers success with a note's content, whose text may be so long that every other request would wait for it. */
export async function answerContent(response: Response, data: object): Promise<void> {
  if (!holdsLongText(data) && !Object.values(data).some(holdsLongText)) {
    response.send(ResponseUtils.success(data))
    return
  }
  response.type('json')
  await pipeline(Readable.from(answerText(data)), response)
}

async function* answerText(data: object): AsyncGenerator<string> {
  yield '{"code":200,"msg":"成功","data":'
  for (const part of jsonParts(data)) {
    yield part
    await nextTurn()
  }
  yield '}'
}
