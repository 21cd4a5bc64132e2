/** Where the assistant's memory lies, and the lock that every writer takes, in whichever process it runs. */
import { mkdir, stat } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import type { MemorySource } from '../../../../base/assistant/assistant_settings.ts'
import { delay } from '../../../../base/async.ts'
import { fieldsOf } from '../../../../base/is_record.ts'
import { readWholeFile, removeLeftover } from '../../../../base/node/whole_file.ts'

interface MemoryFile {
  readonly source: MemorySource
  readonly name: string
  readonly label: string
}

/** Whoever needs both locks takes them in this order. */
export const MEMORY_FILES: readonly [MemoryFile, MemoryFile] = [
  { source: 'general', name: 'MEMORY.md', label: '长期记忆' },
  { source: 'user', name: 'USER.md', label: '用户画像' },
]

export const LOCAL_MEMORY_DIRECTORY_NAME = 'memories'
const MEMORY_LOCK_STALE_MS = 30_000
const MEMORY_LOCK_RETRY_MS = 25
const MEMORY_LOCK_TIMEOUT_MS = 10_000

export const memoryPathOf = (root: string, file: MemoryFile): string =>
  join(root, LOCAL_MEMORY_DIRECTORY_NAME, file.name)

export const ownerMarkOf = (root: string): string => join(root, LOCAL_MEMORY_DIRECTORY_NAME, 'owner')

/** The id of the user whose memory it is. */
export const readMemoryOwner = async (root: string): Promise<string | undefined> =>
  (await readWholeFile(ownerMarkOf(root)))?.toString('utf8')

export async function withMemoryFileLock<T>(path: string, work: () => Promise<T>): Promise<T> {
  const lock = `${path}.lock`
  await acquireMemoryFileLock(lock)
  try {
    return await work()
  } finally {
    // one that stays goes stale, and the next writer tries again
    await removeLeftover(lock)
  }
}

async function acquireMemoryFileLock(lock: string): Promise<void> {
  const start = Date.now()
  await mkdir(dirname(lock), { recursive: true })
  for (;;) {
    try {
      return await mkdir(lock)
    } catch (error) {
      if (fieldsOf(error).code !== 'EEXIST') throw error
    }
    const held = await stat(lock, { throwIfNoEntry: false })
    if (held && Date.now() - held.mtimeMs > MEMORY_LOCK_STALE_MS) await removeLeftover(lock)
    if (Date.now() - start > MEMORY_LOCK_TIMEOUT_MS) throw new Error('本地记忆正在被使用，请稍后重试')
    await delay(MEMORY_LOCK_RETRY_MS)
  }
}
