import { delay } from '../../../base/async.ts'
import type { QueryFields } from '../../../base/utils/query_text.ts'
import { packFields, type PackedBody } from './pack_fields.ts'

/** Without an answer by then the page does the work itself: a text must be stored, even where no worker starts. */
const LONGEST_MS = 5000
let worker: Worker | undefined

/**
 * Packs fields in a thread of their own. A long note is saved again and again while somebody writes in it, and each time
 * the page would stand still for some letters.
 */
export async function packLongText(fields: QueryFields): Promise<PackedBody> {
  worker ??= new Worker(new URL('./pack_worker.ts', import.meta.url), { type: 'module' })
  const { port1: answers, port2 } = new MessageChannel()
  const packed = new Promise<PackedBody>((resolve) => {
    answers.onmessage = ({ data }: MessageEvent<PackedBody>) => resolve(data)
  })
  worker.postMessage(fields, [port2])
  const answer = await Promise.race([packed, delay(LONGEST_MS)])
  answers.close()
  return answer ?? packFields(fields)
}
