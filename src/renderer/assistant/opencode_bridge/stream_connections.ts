import { holdConnection } from '../../shared/clients/core_client.ts'

/** The browser opens six connections to the core, and the rest of the window needs one. Further answers wait. */
const MOST_STREAMS = 5
let streams = 0
const waitingStreams: (() => void)[] = []

export async function withConnection<T>(signal: AbortSignal, work: () => Promise<T>): Promise<T> {
  if (streams < MOST_STREAMS) streams += 1
  else {
    const { promise, resolve, reject } = Promise.withResolvers<void>()
    waitingStreams.push(resolve)
    signal.addEventListener('abort', () => {
      const place = waitingStreams.indexOf(resolve)
      if (place >= 0) waitingStreams.splice(place, 1)
      reject(signal.reason)
    })
    await promise
  }
  try {
    return await holdConnection(work)
  } finally {
    const next = waitingStreams.shift()
    if (next) next()
    else streams -= 1
  }
}
