import { KeyedQueue } from '../../../../base/async.ts'

/** Never two operations on one note at a time; other notes do not wait. */
export class NoteHistoryOperationQueue {
  private readonly queue = new KeyedQueue()

  run<T>(accountId: string, noteId: string, operation: () => Promise<T>): Promise<T> {
    return this.queue.run(keyOf(accountId, noteId), operation)
  }

  runPair<T>(accountId: string, firstId: string, secondId: string, operation: () => Promise<T>): Promise<T> {
    return this.queue.run([keyOf(accountId, firstId), keyOf(accountId, secondId)], operation)
  }

  drain(): Promise<void> {
    return this.queue.drain()
  }
}

const keyOf = (accountId: string, noteId: string): string => JSON.stringify([accountId, noteId])
