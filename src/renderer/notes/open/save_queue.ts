import type { CoreAnswer } from '../../../base/core_routes.ts'
import { errorMessage } from '../../../base/error_message.ts'

/** The last one holds for every further try. */
const RETRY_MS = [1000, 2000, 5000, 10_000, 30_000]
/** A save takes some milliseconds. One that takes longer may hang, and its words are to be safe by then. */
const OVERDUE_MS = 1000

interface Entry<T> {
  noteId: string
  /** The newest state; it stays here until the core has stored it. */
  content: T
  sending: Promise<Answer> | undefined
  /** What was sent last, until an answer says that it is stored: the core may have it. */
  sent: T | undefined
  /** When the core took the content before this one, in ms. */
  storedAt: number
  next: Promise<Answer> | undefined
  retry: ReturnType<typeof setTimeout> | undefined
  failures: number
  /** Runs until the newest content counts as overdue. */
  patience: ReturnType<typeof setTimeout> | undefined
  isOverdue: boolean
}

type Answer = CoreAnswer<unknown>

/**
 * Unsaved contents by note. A failed save is retried until it succeeds or a newer content replaces it, also after the
 * note was left. Each note has one request in flight, so that an older content never arrives after a newer one.
 */
export class SaveQueue<T> {
  private readonly entries = new Map<string, Entry<T>>()
  private readonly send: (noteId: string, content: T) => Promise<Answer>
  private readonly follow: (content: T, sent: T) => Promise<Answer>
  private readonly currentId: (noteId: string) => string
  private readonly onChange: () => void

  /**
   * `send` answers code 200 once the state is stored. `follow` comes before it when the core may have stored `sent`
   * without an answer: with code 200 `content` is ready for either. `currentId` gives the id by which a note goes now.
   * `onChange` is called when a save has ended or a content is overdue.
   */
  constructor(
    send: (noteId: string, content: T) => Promise<Answer>,
    follow: (content: T, sent: T) => Promise<Answer>,
    currentId: (noteId: string) => string,
    onChange: () => void,
  ) {
    this.send = send
    this.follow = follow
    this.currentId = currentId
    this.onChange = onChange
  }

  /**
   * Stores the note's newest state. The answer is about this state, or a newer one that took its place. `sent` is what an
   * earlier run has sent without an answer.
   */
  put(formerId: string, content: T, sent?: T): Promise<Answer> {
    const noteId = this.currentId(formerId)
    const entry = this.entries.get(noteId) ?? {
      noteId,
      content,
      sending: undefined,
      sent,
      storedAt: 0,
      next: undefined,
      retry: undefined,
      failures: 0,
      patience: undefined,
      isOverdue: false,
    }
    entry.content = content
    entry.patience ??= setTimeout(() => this.markOverdue(entry), OVERDUE_MS)
    this.entries.set(noteId, entry)
    return this.enqueue(entry)
  }

  /** The state that the core does not have yet. */
  unsaved(noteId: string): T | undefined {
    return this.entries.get(this.currentId(noteId))?.content
  }

  /** Everything that the core has not said to have; `sent` is what it may have. */
  all(): Readonly<Pick<Entry<T>, 'noteId' | 'content' | 'sent' | 'storedAt' | 'isOverdue'>>[] {
    return [...this.entries.values()]
  }

  /** The core has refused the note's state, or has not stored it within a second. */
  isOverdue(noteId: string): boolean {
    return this.entries.get(this.currentId(noteId))?.isOverdue ?? false
  }

  /** Fulfilled when no save of the note is in flight, whether it succeeded or not. */
  async settled(noteId: string): Promise<void> {
    const { next, sending } = this.entries.get(this.currentId(noteId)) ?? {}
    await (next ?? sending)
  }

  /** Does not try a refused state again. A newer one that is on its way stays. */
  drop(noteId: string): void {
    const entry = this.entries.get(this.currentId(noteId))
    if (entry?.retry === undefined) return
    clearTimeout(entry.retry)
    clearTimeout(entry.patience)
    this.entries.delete(entry.noteId)
    this.onChange()
  }

  /** The note has another id. */
  rename(oldId: string, newId: string): void {
    const entry = this.entries.get(oldId)
    if (!entry || oldId === newId) return
    entry.noteId = newId
    this.entries.delete(oldId)
    this.entries.set(newId, entry)
  }

  /** Skips the waiting time of all scheduled retries. */
  private retryNow(): void {
    for (const entry of this.entries.values()) if (entry.retry !== undefined) void this.enqueue(entry)
  }

  /** Retries at once; fulfilled when no save is in flight. */
  async flush(): Promise<void> {
    this.retryNow()
    await Promise.all([...this.entries.keys()].map((noteId) => this.settled(noteId)))
  }

  private enqueue(entry: Entry<T>): Promise<Answer> {
    clearTimeout(entry.retry)
    entry.retry = undefined
    entry.next ??= (async () => {
      await entry.sending
      entry.next = undefined
      entry.sending = this.attempt(entry)
      return entry.sending
    })()
    return entry.next
  }

  private markOverdue(entry: Entry<T>): void {
    entry.patience = undefined
    entry.isOverdue = true
    this.onChange()
  }

  private async attempt(entry: Entry<T>): Promise<Answer> {
    const { content } = entry
    const answer = await this.sendAfter(entry, content).catch((error: unknown) => ({
      code: 500,
      msg: errorMessage(error),
    }))
    entry.sending = undefined
    if (answer.code === 200) {
      entry.sent = undefined
      entry.failures = 0
      entry.storedAt = Date.now()
      entry.isOverdue = false
      clearTimeout(entry.patience)
      if (entry.content === content && !entry.next) this.entries.delete(entry.noteId)
      // what came meanwhile has a second of its own
      else entry.patience = setTimeout(() => this.markOverdue(entry), OVERDUE_MS)
    } else {
      entry.failures += 1
      entry.isOverdue = true
      const wait = RETRY_MS[Math.min(entry.failures, RETRY_MS.length) - 1]
      if (!entry.next) entry.retry = setTimeout(() => void this.enqueue(entry), wait)
      shell.logger.error(`[note_save] not stored noteId=${entry.noteId} attempt=${entry.failures}`, answer.msg)
    }
    this.onChange()
    return answer
  }

  private async sendAfter(entry: Entry<T>, content: T): Promise<Answer> {
    const { noteId, sent } = entry
    if (sent !== undefined && sent !== content) {
      const answer = await this.follow(content, sent)
      if (answer.code !== 200) return answer
    }
    entry.sent = content
    return this.send(noteId, content)
  }
}
