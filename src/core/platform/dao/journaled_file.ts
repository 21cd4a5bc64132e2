import { KeyedQueue } from '../../../base/async.ts'
import { type FilePiece, writeWholeFile } from '../../../base/node/whole_file.ts'
import { LOG_WRN } from '../logging/core_log.ts'
import { type ChangeJournal, FileMark } from './change_journal.ts'

/** Below this a whole file costs no more than a line beside it. */
const SMALL_BYTES = 1 << 16
const LEAST_JOURNAL_BYTES = 1 << 18
/** How long nothing has to change before a journal is merged: each merge writes the whole file. */
const IDLE_MS = 60_000

export interface FileForm<S, C> {
  readonly content: (state: S) => Iterable<FilePiece>
  /** What makes `after` out of `before`; undefined when the file has to be written whole. */
  readonly changes: (before: S, after: S) => C | undefined
  /** What to do with each new file. The next one waits for it. */
  readonly afterWrite?: ((saved: S) => Promise<void>) | undefined
}

/** By path; a file that is opened anew has one owner. */
const opened = new Map<string, { merge(): Promise<void> }>()

/** Brings all files up to date for whoever reads them without their journals. */
export async function mergeJournals(): Promise<void> {
  await Promise.all(Array.from(opened.values(), (file) => file.merge()))
}

/**
 * A file that is replaced whole while it is small. A large one gets its changes into a journal beside it, and is
 * replaced when nothing has changed for a while, when the journal has grown, and when the program ends.
 */
export class JournaledFile<S, C> {
  private readonly path: string
  private readonly form: FileForm<S, C>
  private readonly journal: ChangeJournal<C>
  private readonly queue = new KeyedQueue()
  /** What file and journal hold together. */
  private saved: S
  /** Of the file as it is on disk; undefined when it has to be replaced. */
  private mark: FileMark | undefined
  private follow: Promise<void> | undefined
  private idle: NodeJS.Timeout | undefined

  constructor(path: string, form: FileForm<S, C>, saved: S, journal: ChangeJournal<C>, mark?: FileMark) {
    this.path = path
    this.form = form
    this.saved = saved
    this.journal = journal
    this.mark = mark
    opened.set(path, this)
    if (journal.size) this.mergeWhenIdle()
  }

  /** Runs `afterWrite` on the file as it was opened. */
  beginAsWritten(): void {
    this.follow = this.form.afterWrite?.(this.saved)
  }

  /** The next write replaces the file, however little it changes. */
  replaceNext(): void {
    this.mark = undefined
  }

  /** Fulfilled when the state is on disk. */
  write(state: S): Promise<void> {
    return this.queue.run('', async () => {
      if (!(await this.addToJournal(state))) await this.replace(state)
      this.saved = state
    })
  }

  merge(): Promise<void> {
    return this.queue.run('', async () => {
      if (this.journal.size && opened.get(this.path) === this) await this.replace(this.saved)
    })
  }

  private async addToJournal(state: S): Promise<boolean> {
    const { mark, journal } = this
    if (!mark || mark.bytes < SMALL_BYTES) return false
    if (journal.size > Math.max(LEAST_JOURNAL_BYTES, mark.bytes / 4)) return false
    const changes = this.form.changes(this.saved, state)
    if (!changes) return false
    try {
      await journal.add(changes, mark)
    } catch (error) {
      LOG_WRN(`[store] no journal beside ${this.path}`, error)
      return false
    }
    this.mergeWhenIdle()
    return true
  }

  private async replace(state: S): Promise<void> {
    await this.follow
    const mark = new FileMark()
    this.mark = undefined
    await writeWholeFile(this.path, marked(this.form.content(state), mark), {
      beforeReplacing: () => this.journal.mergedInto(mark),
    })
    this.mark = mark
    await this.journal.clear()
    this.follow = this.form.afterWrite?.(state)
  }

  private mergeWhenIdle(): void {
    this.idle ??= setTimeout(() => {
      this.merge().catch((error: unknown) => LOG_WRN(`[store] ${this.path} still needs its journal`, error))
    }, IDLE_MS).unref()
    this.idle.refresh()
  }
}

function* marked(pieces: Iterable<FilePiece>, mark: FileMark): Generator<FilePiece> {
  for (const piece of pieces) {
    mark.add(piece)
    yield piece
  }
}
