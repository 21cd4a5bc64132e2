import type { NoteChangedEvent } from '../../../../base/model/note_model.ts'
import type { OpenModelNoteIndexDatabase } from './database.ts'
import { JobTable, type OpenModelNoteIndexJob, type TakenJob } from './job_table.ts'

export type JobOutcome = 'done' | 'pending-resources'
export type Warn = (text: string, error: unknown) => void

const DRAIN_INTERVAL_MS = 25
const DATABASE_ERROR_RETRY_DELAYS_MS = [100, 500, 1000, 5000]
const JOB_RETRY_STEP_MS = 1000
const MAX_RETRY_MS = 30_000

/** Keeps one job for each changed note in the database, and works them off one by one. */
export class OpenModelNoteIndexQueue {
  private readonly database: OpenModelNoteIndexDatabase
  private readonly jobs: JobTable
  private readonly process: (job: OpenModelNoteIndexJob) => Promise<JobOutcome>
  private readonly warn: Warn
  private isStopped = true
  private step: Promise<void> | undefined
  /** The next step: `isRetry` while it only waits for a failed job, and a new job need not wait with it. */
  private timer: { readonly handle: NodeJS.Timeout; readonly isRetry: boolean } | undefined
  private databaseRetries = 0
  /** Left "running" by a failure of the database. */
  private interrupted: TakenJob | undefined
  private lastRevision = 0

  constructor(database: OpenModelNoteIndexDatabase, process: OpenModelNoteIndexQueue['process'], warn: Warn) {
    this.database = database
    this.jobs = new JobTable(database)
    this.process = process
    this.warn = warn
  }

  start(): void {
    if (!this.isStopped) return
    this.jobs.resumeInterrupted()
    this.isStopped = false
    this.scheduleDrain()
  }

  /** The current job stays "running" in the table, by which the next start finds and repeats it. */
  stop(): void {
    this.isStopped = true
    clearTimeout(this.timer?.handle)
    this.timer = undefined
  }

  async whenStopped(): Promise<void> {
    await this.step
  }

  /** A document whose name or lock may be out of date leaves the index at once. */
  onNoteChanged(change: NoteChangedEvent): void {
    const { noteId, kind, previousNoteId, updateTime } = change
    this.database.transaction(() => {
      if (kind === 'id-changed' && previousNoteId) {
        for (const id of [previousNoteId, noteId]) this.database.removeDocument(id)
        // The note was made here: it has its files, and never gets the download mark that the sync's jobs wait for.
        return this.enqueue({ noteId, kind: 'created', source: 'local-save', updateTime })
      }
      if (kind === 'metadata-updated' || kind === 'created') this.database.removeDocument(noteId)
      this.enqueue(change)
    })
  }

  enqueue(job: OpenModelNoteIndexJob): void {
    const noteId = job.noteId.trim()
    if (!noteId) return
    const now = Date.now()
    // Also a job whose row was removed and made anew within a millisecond gets a revision of its own.
    this.lastRevision = Math.max(now, this.lastRevision + 1)
    this.jobs.put({ ...job, noteId }, now, this.lastRevision)
    this.scheduleDrain()
  }

  private scheduleDrain(delayMs = 0, isRetry = false): void {
    if (this.isStopped || this.step || this.timer?.isRetry === false) return
    clearTimeout(this.timer?.handle)
    const handle = setTimeout(() => {
      this.timer = undefined
      this.step = this.drain().then((isSound) => {
        this.step = undefined
        if (!this.isStopped) this.scheduleNext(isSound)
      })
    }, delayMs)
    this.timer = { handle, isRetry }
  }

  /** Runs at most one job. False when the database has failed. */
  private async drain(): Promise<boolean> {
    try {
      if (this.interrupted) this.jobs.putBack(this.interrupted, 'database-interrupted')
      this.interrupted = undefined
    } catch (error) {
      this.warn('OpenModel 笔记索引中断任务恢复失败，稍后重试', error)
      return false
    }
    let job: TakenJob | undefined
    try {
      job = this.jobs.next(Date.now())
      if (job) await this.runJob(job)
      return true
    } catch (error) {
      this.interrupted = job
      this.warn('OpenModel 笔记索引队列 drain 失败', error)
      return false
    }
  }

  private async runJob(job: TakenJob): Promise<void> {
    this.jobs.markRunning(job)
    const outcome = await this.process(job).catch((error: unknown) => ({ error }))
    if (this.isStopped) return
    if (outcome === 'done') return this.jobs.finish(job)
    if (outcome === 'pending-resources') return this.jobs.putBack(job, outcome)
    const retryCount = job.retryCount + 1
    this.warn(`OpenModel 笔记索引任务处理失败 noteId=${job.noteId} attempt=${retryCount}`, outcome.error)
    const waitMs = Math.min(JOB_RETRY_STEP_MS * retryCount, MAX_RETRY_MS)
    this.jobs.putBack({ ...job, retryCount }, 'processor-error', Date.now() + waitMs)
  }

  private scheduleNext(isSound: boolean): void {
    if (!isSound) return this.scheduleDatabaseRetry()
    try {
      const earliest = this.jobs.earliestAttempt()
      this.databaseRetries = 0
      if (earliest === undefined) return
      const waitMs = earliest - Date.now()
      this.scheduleDrain(waitMs > 0 ? waitMs : DRAIN_INTERVAL_MS, waitMs > 0)
    } catch (error) {
      this.warn('OpenModel 笔记索引队列状态检查失败，稍后重试', error)
      this.scheduleDatabaseRetry()
    }
  }

  private scheduleDatabaseRetry(): void {
    this.scheduleDrain(DATABASE_ERROR_RETRY_DELAYS_MS[this.databaseRetries++] ?? MAX_RETRY_MS)
  }
}
