/**
 * The thread of the full-text index. Deriving its key, tokenising a long recording and ranking thousands of matches
 * each take longer than the core's own thread may be held.
 */
import { parentPort, workerData } from 'node:worker_threads'
import { ThreadCalls } from '../../../platform/threads/thread_calls.ts'
import { type CoreSide, NoteIndex } from './note_index.ts'

if (parentPort) {
  const index = new NoteIndex(String(workerData), { call: (name, ...args) => core.call(name, ...args) })
  const core: ThreadCalls<CoreSide> = new ThreadCalls(parentPort, index)
}
