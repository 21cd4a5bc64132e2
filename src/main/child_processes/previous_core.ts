/** The core of a program that has crashed writes its last changes for a moment yet, and the next start may be quicker. */
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { logger } from '../../base/node/logger.ts'
import { isFree } from '../../base/node/free_port.ts'

/** Longer than a core gives itself for its end. */
const WAIT_MS = 15_000
const LOOK_MS = 50

interface PreviousCore {
  readonly userId: string
  readonly pid: number
  readonly port: number
}

const file = (cacheRoot: string) => join(cacheRoot, 'last_core')

export function rememberCore(cacheRoot: string, core: PreviousCore): void {
  try {
    mkdirSync(cacheRoot, { recursive: true })
    writeFileSync(file(cacheRoot), JSON.stringify(core))
  } catch (error) {
    logger.warn('[core_server] the next start will not know of this core', error)
  }
}

/** Fulfilled when the core that was started last no longer holds this user's data. */
export async function previousCoreEnded(cacheRoot: string, userId: string): Promise<void> {
  const last = readPreviousCore(cacheRoot)
  if (last?.userId !== userId) return
  // either alone may belong to another program by now
  const isRunning = async () => isAlive(last.pid) && !(await isFree(last.port))
  for (const end = Date.now() + WAIT_MS; Date.now() < end && (await isRunning());) await delay(LOOK_MS)
}

function readPreviousCore(cacheRoot: string): PreviousCore | undefined {
  try {
    const { userId, pid, port } = JSON.parse(readFileSync(file(cacheRoot), 'utf8')) as Record<string, unknown>
    const isWhole = typeof userId === 'string' && typeof pid === 'number' && typeof port === 'number'
    return isWhole ? { userId, pid, port } : undefined
  } catch {
    return undefined // the first start on this computer
  }
}

function isAlive(pid: number): boolean {
  try {
    return process.kill(pid, 0)
  } catch {
    return false // there is none, or it is somebody else's
  }
}
