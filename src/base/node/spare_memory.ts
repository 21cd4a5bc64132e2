import { setFlagsFromString } from 'node:v8'
import { runInNewContext } from 'node:vm'

/** How much of a stream may lie around as used buffers. */
const UNUSED_BYTES = 16 << 20

type Collect = (options: { type: 'minor'; execution: 'sync' } | { flavor: 'last-resort' }) => void
let collector: Collect | undefined

/**
 * Passes a long stream on and has its used buffers freed on the way. Left alone, the engine keeps some 70 MB of them
 * at any time; freeing 16 MB takes about a millisecond.
 */
export async function* spareMemory(pieces: AsyncIterable<Uint8Array>): AsyncGenerator<Uint8Array> {
  let unused = 0
  for await (const piece of pieces) {
    yield piece
    unused += piece.length
    if (unused < UNUSED_BYTES) continue
    unused = 0
    freeMemory({ type: 'minor', execution: 'sync' })
  }
}

/** Frees at once what nothing uses any more. */
export const freeMemory: Collect = (options) => (collector ??= findCollector())(options)

function findCollector(): Collect {
  setFlagsFromString('--expose-gc')
  return runInNewContext('gc') as Collect
}
