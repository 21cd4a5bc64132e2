/**
 * Keeps daemons apart: the system itself frees the lock of a database file when its holder ends, however it ends, so
 * nobody has to judge whether a lock is stale.
 */
import { closeSync, mkdirSync, openSync } from 'node:fs'
import { dirname, join } from 'node:path'
// oxlint-disable-next-line import/default -- the rule does not understand the `export =` of its types
import Sqlite from 'better-sqlite3-multiple-ciphers'
import { delay } from '../../../base/async.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { getSessionFilePath } from '../../../base/node/session_store.ts'

export interface DaemonLock {
  release(): void
}

const LOOK_MS = 20

const inToolFolder = (name: string) => join(dirname(getSessionFilePath('cli')), name)

/** Its holder runs the core on the tool's data. */
export const dataLockPath = (): string => inToolFolder('daemon.lock')
/** Its holder is about to replace the running daemon. */
export const successorLockPath = (): string => inToolFolder('successor.lock')
/** Its holder is a client that starts a daemon. */
export const startLockPath = (): string => inToolFolder('start.lock')

/** Undefined while another process holds it. */
export function takeLock(path: string): DaemonLock | undefined {
  mkdirSync(dirname(path), { recursive: true })
  // closed to other users, who could hold it for ever
  closeSync(openSync(path, 'a', 0o600))
  const file = new Sqlite(path, { timeout: 0 })
  try {
    file.pragma('journal_mode = MEMORY') // no second file beside it
    file.exec('BEGIN EXCLUSIVE')
    return { release: () => void file.close() }
  } catch (error) {
    file.close()
    if (fieldsOf(error)['code'] === 'SQLITE_BUSY') return undefined
    throw error
  }
}

/** Whether a daemon runs that may not answer yet, or no more, or a successor is about to. */
export const isDaemonAbout = (): boolean => isLocked(dataLockPath()) || isLocked(successorLockPath())

export async function waitForLock(path: string): Promise<DaemonLock> {
  for (;;) {
    const lock = takeLock(path)
    if (lock) return lock
    await delay(LOOK_MS)
  }
}

export function isLocked(path: string): boolean {
  const lock = takeLock(path)
  lock?.release()
  return !lock
}
