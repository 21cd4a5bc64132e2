import { AsyncLocalStorage } from 'node:async_hooks'
import { fieldsOf } from '../../../base/is_record.ts'
import { textOf } from '../../../base/read_values.ts'
import { LOG_ERR } from '../logging/core_log.ts'

/** How long changes of a bulk run wait for their write, at least. */
const LATE_WRITE_MS = 10_000

const DISK_IS_FULL: readonly string[] = ['ENOSPC', 'EDQUOT', 'EFBIG']

const bulkRun = new AsyncLocalStorage<{ readonly start: number; isOver: boolean }>()
const opened = new Set<StoredState<unknown>>()

/**
 * Changes that `work` makes to stores count at once and are written some seconds later, all in one write; a crash may
 * take them. For runs that can be repeated: call `flushStores` before noting down how far the run has come.
 */
export async function withLateWrites<T>(work: () => Promise<T>): Promise<T> {
  const run = { start: performance.now(), isOver: false }
  try {
    return await bulkRun.run(run, work)
  } finally {
    // Timers and listeners that the run has started inherit its context.
    run.isOver = true
  }
}

/** For changes that make room on a full disk: they count although the stores cannot be written yet. */
export async function evenWhenFull<T>(work: () => Promise<T>): Promise<T> {
  try {
    return await work()
  } catch (error) {
    if (!DISK_IS_FULL.includes(textOf(fieldsOf(error)['code']))) throw error
    return withLateWrites(work)
  }
}

/** Writes what still waits, in every store. Fails when that cannot be done, or changes of a bulk run were lost since the last call. */
export async function flushStores(): Promise<void> {
  await Promise.all(Array.from(opened, (store) => store.flush()))
}

/**
 * A value that is kept consistent between memory and one file. A change counts for the next reader
 * at once, and its promise is fulfilled when it is on disk; changes that wait share one write. When a write fails,
 * memory returns to the state before the first change that somebody waited for, and everybody who waited is told.
 * Late changes up to there stay for the next write: they follow what has happened in the cloud or in other files.
 * Values are never changed in place.
 */
export class StoredState<S> {
  private readonly path: string
  private readonly write: (state: S) => Promise<void>
  private current: S
  private saved: S
  private running: { readonly state: S; readonly done: Promise<void> } | undefined
  private next: PromiseWithResolvers<void> | undefined
  private lateWrite: NodeJS.Timeout | undefined
  private lateChanges = 0
  private lostLateChanges: unknown
  /** The state to roll back to when the next write fails. */
  private rollback: { readonly state: S; readonly lateChanges: number } | undefined

  /** `saved` is what the file holds now; `write` is fulfilled when another state is on disk. */
  constructor(path: string, saved: S, write: (state: S) => Promise<void>) {
    this.path = path
    this.write = write
    this.current = saved
    this.saved = saved
    opened.add(this as StoredState<unknown>)
  }

  get value(): S {
    return this.current
  }

  set(next: S): Promise<void> {
    const before = this.current
    this.current = next
    const run = bulkRun.getStore()
    if (!run || run.isOver) {
      if (next !== before) this.rollback ??= { state: before, lateChanges: this.lateChanges }
      return this.written()
    }
    this.lateChanges += 1
    // Each write costs the whole file. With waits as long as the run so far, all of them cost about twice the last one.
    const wait = Math.max(LATE_WRITE_MS, performance.now() - run.start)
    this.lateWrite ??= setTimeout(() => void this.written().catch(() => undefined), wait)
    return Promise.resolve()
  }

  async flush(): Promise<void> {
    await this.written()
    const lost = this.lostLateChanges
    this.lostLateChanges = undefined
    if (lost) throw new Error(`changes were lost: ${this.path} could not be written`, { cause: lost })
  }

  /** Fulfilled when the present value is on disk. */
  private written(): Promise<void> {
    if (this.running?.state === this.current) return this.running.done
    if (this.saved === this.current && !this.running) return Promise.resolve()
    const next = (this.next ??= Promise.withResolvers())
    if (!this.running) void this.writeInTurn()
    return next.promise
  }

  private async writeInTurn(): Promise<void> {
    for (let turn = this.takeNext(); turn; turn = this.takeNext()) {
      const state = this.current
      this.running = { state, done: turn.promise }
      const rollback = this.takeRollback()
      clearTimeout(this.lateWrite)
      this.lateWrite = undefined
      try {
        await this.write(state)
        this.saved = state
        turn.resolve()
      } catch (error) {
        LOG_ERR(`[store] ${this.path} could not be written`, error)
        const later = this.takeRollback()
        const first = rollback ?? later
        if (first) this.current = first.state
        if (first && first.lateChanges !== this.lateChanges) this.lostLateChanges = error
        turn.reject(error)
        this.takeNext()?.reject(error)
      }
    }
    this.running = undefined
  }

  private takeRollback() {
    const { rollback } = this
    this.rollback = undefined
    return rollback
  }

  private takeNext(): PromiseWithResolvers<void> | undefined {
    const { next } = this
    this.next = undefined
    return next
  }
}
