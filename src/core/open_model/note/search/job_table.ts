import type { NoteChangedEvent } from '../../../../base/model/note_model.ts'
import type { OpenModelNoteIndexDatabase } from './database.ts'

export interface OpenModelNoteIndexJob {
  readonly noteId: string
  readonly kind: NoteChangedEvent['kind']
  readonly source: NoteChangedEvent['source'] | 'open-model'
  readonly updateTime?: number | undefined
}

/** A job as a step took it. A notice that comes meanwhile raises the revision, and the step's outcome misses the row. */
export interface TakenJob extends OpenModelNoteIndexJob {
  readonly retryCount: number
  readonly revision: number
}

const TAKEN = "note_id = ? AND state = 'running' AND updated_at = ?"

/** The notes that wait to be indexed, one row for each. */
export class JobTable {
  private readonly database: OpenModelNoteIndexDatabase

  constructor(database: OpenModelNoteIndexDatabase) {
    this.database = database
  }

  put({ noteId, kind, source, updateTime = 0 }: OpenModelNoteIndexJob, now: number, revision: number): void {
    this.database.run(
      `INSERT INTO open_model_note_jobs (note_id, kind, source, source_update_time, created_at, updated_at)
       VALUES (?, ?, ?, ?, ?, ?)
       ON CONFLICT (note_id) DO UPDATE SET kind = excluded.kind, source = excluded.source,
         source_update_time = max(source_update_time, excluded.source_update_time), state = 'pending',
         next_attempt_at = 0, error_code = '', updated_at = max(excluded.updated_at, updated_at + 1)`,
      [noteId, kind, source, updateTime, now, revision],
    )
  }

  has(noteId: string): boolean {
    return !!this.database.get('SELECT 1 FROM open_model_note_jobs WHERE note_id = ?', [noteId])
  }

  /** The oldest job that may run. What the user has saved goes before the thousands that a first sync brings. */
  next(now: number): TakenJob | undefined {
    return this.database.get<TakenJob>(
      `SELECT note_id AS noteId, kind, source, source_update_time AS updateTime, retry_count AS retryCount,
         updated_at AS revision
       FROM open_model_note_jobs WHERE state = 'pending' AND next_attempt_at <= ?
       ORDER BY source <> 'local-save', updated_at LIMIT 1`,
      [now],
    )
  }

  /** When the first pending job may run; undefined when none is pending. */
  earliestAttempt(): number | undefined {
    const sql = "SELECT min(next_attempt_at) AS time FROM open_model_note_jobs WHERE state = 'pending'"
    return this.database.get<{ time: number | null }>(sql)?.time ?? undefined
  }

  markRunning({ noteId, revision }: TakenJob): void {
    const sql = "UPDATE open_model_note_jobs SET state = 'running' WHERE note_id = ? AND updated_at = ?"
    this.database.run(sql, [noteId, revision])
  }

  finish({ noteId, revision }: TakenJob): void {
    this.database.run(`DELETE FROM open_model_note_jobs WHERE ${TAKEN}`, [noteId, revision])
  }

  putBack(
    { noteId, revision, retryCount }: TakenJob,
    reason: 'pending-resources' | 'processor-error' | 'database-interrupted',
    nextAttemptAt = 0,
  ): void {
    this.database.run(
      `UPDATE open_model_note_jobs SET state = ?, error_code = ?, retry_count = ?, next_attempt_at = ? WHERE ${TAKEN}`,
      [reason === 'pending-resources' ? reason : 'pending', reason, retryCount, nextAttemptAt, noteId, revision],
    )
  }

  /** Jobs that were running when the last core ended, or waited for files: those may have come with a page since. */
  resumeInterrupted(): void {
    this.database.run(
      `UPDATE open_model_note_jobs SET state = 'pending', next_attempt_at = 0, error_code = 'interrupted'
       WHERE state <> 'pending'`,
    )
  }
}
