import type { Worker } from 'node:worker_threads'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { getRealId } from '../../domains/note/shared/note_id_map.ts'
import { LOG_ERR } from '../../platform/logging/core_log.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'
import { startThread } from '../../platform/threads/start_thread.ts'
import { ThreadCalls } from '../../platform/threads/thread_calls.ts'
import type { ContentSearcher, Findings } from './search_worker.ts'

export const THREADS = 3
const IDLE_MS = 60_000

interface SearchThread {
  readonly worker: Worker
  readonly calls: ThreadCalls<Pick<ContentSearcher, 'find'>>
}

/**
 * The threads that read and search note contents: thousands of files, which the core's own thread would take longer for
 * and meanwhile answer others late. They start with the first search and end when nobody has searched for a minute.
 */
export class SearchThreads {
  private static instance?: SearchThreads

  static getInstance(): SearchThreads {
    return (this.instance ??= new SearchThreads())
  }

  private threads: readonly SearchThread[] = []
  private batches = 0
  private idle: NodeJS.Timeout | undefined

  /** Notes that the thread cannot read are `unread`: all of them when it has failed. */
  async find(notes: readonly StoredNote[], words: readonly string[]): Promise<Findings> {
    clearTimeout(this.idle)
    this.idle = setTimeout(() => this.end(), IDLE_MS).unref()
    if (!this.threads.length) this.threads = Array.from({ length: THREADS }, startSearchThread)
    const searched = notes.map(({ noteId, noteName = '', type = '' }) => ({
      noteId: getRealId(noteId),
      noteName,
      type,
    }))
    const thread = this.threads[this.batches++ % THREADS]
    const findings = thread?.calls.call('find', searched, words).catch(() => undefined)
    return (await findings) ?? { hits: new Map(), unread: [...notes.keys()] }
  }

  private end(): void {
    for (const { worker } of this.threads) void worker.terminate()
    this.threads = []
  }
}

function startSearchThread(): SearchThread {
  const worker = startThread(import.meta.dirname, 'search_worker', UserContext.getInstance().cachePath)
  const calls: SearchThread['calls'] = new ThreadCalls(worker, {})
  worker.on('error', (error) => LOG_ERR('[search] a thread has failed', error))
  worker.once('exit', () => calls.end(new Error('the thread of the search has ended')))
  worker.unref()
  return { worker, calls }
}
