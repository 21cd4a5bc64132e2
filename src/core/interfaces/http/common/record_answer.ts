import { Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import { setImmediate as nextTurn } from 'node:timers/promises'
import type { Response } from 'express'
import { recordText } from '../../../platform/dao/record_file.ts'

const BLOCK_BYTES = 1 << 20

/**
 * Answers success with stored records, as a rule from the text that their store keeps, and a part of them at a time:
 * 10,000 notes at once would hold up every other request.
 */
export async function answerRecords<T extends object>(
  response: Response,
  records: readonly T[],
  textOf: (record: T) => Uint8Array = recordText,
): Promise<void> {
  response.type('json')
  await pipeline(Readable.from(answerText(records, textOf)), response)
}

async function* answerText<T>(records: readonly T[], textOf: (record: T) => Uint8Array): AsyncGenerator<Buffer> {
  let block: Uint8Array[] = [Buffer.from('{"code":200,"msg":"成功","data":[')]
  let size = 0
  for (const [place, record] of records.entries()) {
    const text = textOf(record)
    if (place) block.push(COMMA)
    block.push(text)
    size += text.length
    if (size < BLOCK_BYTES) continue
    yield Buffer.concat(block)
    block = []
    size = 0
    await nextTurn()
  }
  yield Buffer.concat([...block, Buffer.from(']}')])
}

const COMMA = Buffer.from(',')
