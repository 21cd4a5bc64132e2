/**
 * Locks between processes. The system itself frees the lock of a database file when its holder ends, however it ends, so
 * nobody has to judge whether a lock is stale; and in a private folder no other user can take it.
 */
import { closeSync, mkdirSync, openSync } from 'node:fs'
import { dirname } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { delay } from '../async.ts'
import { fieldsOf } from '../is_record.ts'

export interface FileLock {
  release(): void
}

const LOOK_MS = 20
const SQLITE_BUSY = 5

/** A database that nothing refers to would be closed, and its lock freed. */
const held = new Set<DatabaseSync>()

/** Undefined while another process holds it; fails where the file system knows no locks. */
export function takeLock(path: string): FileLock | undefined {
  const file = open(path)
  const lock = lockFile(file)
  if (!lock) file.close()
  return lock
}

export async function waitForLock(path: string): Promise<FileLock> {
  const file = open(path)
  for (;;) {
    const lock = lockFile(file)
    if (lock) return lock
    await delay(LOOK_MS)
  }
}

export function isLocked(path: string): boolean {
  const lock = takeLock(path)
  lock?.release()
  return !lock
}

function open(path: string): DatabaseSync {
  mkdirSync(dirname(path), { recursive: true })
  try {
    // closed to other users, who could hold it for ever
    closeSync(openSync(path, 'wx', 0o600))
  } catch (error) {
    if (fieldsOf(error)['code'] !== 'EEXIST') throw error
  }
  return new DatabaseSync(path)
}

function lockFile(file: DatabaseSync): FileLock | undefined {
  try {
    file.exec('PRAGMA journal_mode = MEMORY') // no second file beside it
    file.exec('BEGIN EXCLUSIVE')
  } catch (error) {
    if (fieldsOf(error)['errcode'] === SQLITE_BUSY) return undefined
    file.close()
    throw error
  }
  held.add(file)
  return {
    release() {
      held.delete(file)
      file.close()
    },
  }
}
