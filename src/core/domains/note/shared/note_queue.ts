import { AsyncLocalStorage } from 'node:async_hooks'
import { KeyedQueue } from '../../../../base/async.ts'
import { getRealId } from './note_id_map.ts'

interface RunningTask {
  readonly noteId: string
  isOver: boolean
}

const queue = new KeyedQueue()
const running = new AsyncLocalStorage<RunningTask | undefined>()

/**
 * Runs `work` when all earlier work on the note is done. Every read-modify-write of a note's content runs in here,
 * whatever the route; otherwise one of two concurrent changes is lost.
 *
 * Reentrant: calls from within `work` for the same note run at once, and `work` must await them. A note's old and new
 * id share one queue.
 */
export function inNoteQueue<T>(noteId: string, work: () => Promise<T>): Promise<T> {
  const key = getRealId(noteId)
  const current = running.getStore()
  if (current && !current.isOver && getRealId(current.noteId) === key) return work()
  return queue.run(key, async () => {
    const task: RunningTask = { noteId: key, isOver: false }
    try {
      return await running.run(task, work)
    } finally {
      task.isOver = true
    }
  })
}

/** For emitting events from within the queue: their listeners must not count as reentrant calls. */
export const outsideNoteQueue = <T>(emit: () => T): T => running.run(undefined, emit)

/** The note has a new id: work under the new one waits for what was queued under the old one. */
export function joinNoteQueues(oldId: string, newId: string): void {
  void queue.run([oldId, newId], () => Promise.resolve())
}
