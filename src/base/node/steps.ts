import { setTimeout as delay } from 'node:timers/promises'
import { inspect } from 'node:util'
import { writeLog } from './log.ts'

/**
 * One step of a sequence that has to reach its end. It neither fails nor holds the next one up for more than `limitMs`;
 * what hangs goes on beside it. True when the step is done; `failure` is logged with the reason otherwise.
 */
export async function tryStep(failure: string, work: () => unknown, limitMs: number): Promise<boolean> {
  const fail = (reason: unknown) => {
    writeLog('default', 'error', `${failure} ${typeof reason === 'string' ? reason : inspect(reason)}`)
    return false
  }
  const isOver = new AbortController()
  const done = Promise.resolve()
    .then(work)
    .then(() => true, fail)
  const late = delay(limitMs, undefined, { signal: isOver.signal }).then(
    () => fail(`no end after ${Math.round(limitMs)} ms`),
    () => false, // the step ended in time
  )
  try {
    return await Promise.race([done, late])
  } finally {
    isOver.abort()
  }
}
