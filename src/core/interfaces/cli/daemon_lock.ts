/**
 * Keeps daemons apart: the system itself frees the lock of a database file when its holder ends, however it ends, so
 * nobody has to judge whether a lock is stale.
 */
import { closeSync, mkdirSync, openSync } from 'node:fs'
import { dirname } from 'node:path'
// oxlint-disable-next-line import/default -- the rule does not understand the `export =` of its types
import Sqlite from 'better-sqlite3-multiple-ciphers'
import { fieldsOf } from '../../../base/is_record.ts'

export interface DaemonLock {
  release(): void
}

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
