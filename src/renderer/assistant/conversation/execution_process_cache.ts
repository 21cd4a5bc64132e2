/** Keeps the steps of finished answers for ten days. Without a working database the answers simply show none. */
import storag from '../../../base/utils/storage_utils.ts'
import type { RuntimePart } from './runtime_parts.ts'

export interface ExecutionProcessCacheRecord {
  readonly assistantId: string
  readonly uid: string
  readonly requestId: string
  /** "running" for good when the page was closed before the answer had ended. */
  readonly status: 'running' | 'completed' | 'failed' | 'stopped'
  readonly thinkingTime: string
  readonly subText: string
  readonly runtimeParts: readonly RuntimePart[]
}

const EXECUTION_PROCESS_CACHE_TTL_MS = 864_000_000
const DATABASE = 'mentra_execution_process_cache_v1'
const STORE = 'execution_process'
const INDEXES = { user_chat: ['userId', 'chatId'], request: 'requestId', updatedAt: 'updatedAt', expireAt: 'expireAt' }

let database: Promise<IDBDatabase> | undefined

export async function saveExecutionProcessCacheRecord(
  chatId: string,
  process: ExecutionProcessCacheRecord,
): Promise<void> {
  const userId = storag.getUserId()
  const updatedAt = Date.now()
  const id = [userId, chatId, process.assistantId].join(':')
  const record = { ...process, id, userId, chatId, updatedAt, expireAt: updatedAt + EXECUTION_PROCESS_CACHE_TTL_MS }
  await withStore('readwrite', (store) => store.put(record))
}

export async function loadExecutionProcessCache(chatId: string): Promise<readonly ExecutionProcessCacheRecord[]> {
  const records = await withStore<(ExecutionProcessCacheRecord & { expireAt: number })[]>('readonly', (store) =>
    store.index('user_chat').getAll([storag.getUserId(), chatId]),
  )
  return (records ?? []).filter(({ expireAt }) => expireAt > Date.now())
}

export const purgeExpiredExecutionProcessCache = (now = Date.now()) => purge('expireAt', IDBKeyRange.upperBound(now))

/** The steps quote notes and answers, so they go with their chat. */
export const deleteExecutionProcessCacheOfChat = (chatId: string) => purge('user_chat', [storag.getUserId(), chatId])

async function purge(index: keyof typeof INDEXES, query: IDBKeyRange | IDBValidKey): Promise<void> {
  const keys = await withStore('readonly', (store) => store.index(index).getAllKeys(query))
  for (const key of keys ?? []) await withStore('readwrite', (store) => store.delete(key))
}

async function withStore<T>(mode: IDBTransactionMode, ask: (store: IDBObjectStore) => IDBRequest<T>) {
  try {
    const opened = await (database ??= openExecutionProcessCacheDb())
    return await resultOf(ask(opened.transaction(STORE, mode).objectStore(STORE)))
  } catch (error) {
    console.warn('[mentra] the cache of steps failed', error)
    return undefined
  }
}

function openExecutionProcessCacheDb(): Promise<IDBDatabase> {
  const request = indexedDB.open(DATABASE, 1)
  request.addEventListener('upgradeneeded', () => {
    const store = request.result.createObjectStore(STORE, { keyPath: 'id' })
    for (const [name, keyPath] of Object.entries(INDEXES)) store.createIndex(name, keyPath)
  })
  return resultOf(request)
}

const resultOf = <T>(request: IDBRequest<T>): Promise<T> =>
  new Promise((resolve, reject) => {
    request.addEventListener('success', () => resolve(request.result))
    request.addEventListener('error', () => reject(request.error))
  })
