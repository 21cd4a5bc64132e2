import { join } from 'node:path'
import { delay } from '../../../base/async.ts'
import { takeLock } from '../../../base/node/file_lock.ts'
import { LOG_ERR } from '../logging/core_log.ts'

const WAIT_MS = 10_000
const LOOK_MS = 20

/**
 * Holds the user's data folder until this process ends. When a program was killed, its core still needs a moment to
 * end, and sends and stores notes meanwhile. A core that opened the lists before that would show notes twice, and write
 * over what the other one has stored: false when that one does not end.
 */
export async function holdDataFolder(folder: string): Promise<boolean> {
  for (const end = Date.now() + WAIT_MS; Date.now() < end; await delay(LOOK_MS)) if (isTaken(folder)) return true
  LOG_ERR('[core] another core holds the data folder')
  return false
}

/** False while another process has it. A file system without locks keeps nobody from his notes. */
function isTaken(folder: string): boolean {
  try {
    return takeLock(join(folder, 'core.lock')) !== undefined
  } catch (error) {
    LOG_ERR('[core] the data folder cannot be held', error)
    return true
  }
}
