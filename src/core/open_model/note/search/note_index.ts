import { existsSync, rmSync } from 'node:fs'
import { errorMessage } from '../../../../base/error_message.ts'
import type { NoteChangedEvent, StoredNote } from '../../../../base/model/note_model.ts'
import { renameWhenFreeSync } from '../../../../base/node/whole_file.ts'
import type { OpenModelNoteItem, OpenModelNoteTimeRange } from '../../../../base/open_model_routes.ts'
import type { ThreadCalls } from '../../../platform/threads/thread_calls.ts'
import type { OpenModelNoteCliAccessContext } from '../range.ts'
import { OpenModelNoteIndexDatabase, indexPath, isDamage } from './database.ts'
import type { Extraction } from './extractor.ts'
import { JobTable, type OpenModelNoteIndexJob } from './job_table.ts'
import { OpenModelNoteIndexQueue } from './queue.ts'
import { OpenModelNoteIndexReconciler } from './reconciler.ts'
import { OpenModelNoteIndexSearch } from './search.ts'

/** What the index needs of the core's thread, which alone reads the stores and writes the log. */
export interface CoreSide {
  getNote(noteId: string): StoredNote | undefined
  /** Only the fields that a search reads. */
  getNotesForSearch(noteIds: readonly string[]): (StoredNote | undefined)[]
  extract(note: StoredNote, job: OpenModelNoteIndexJob): Promise<Extraction>
  changedSince(time: number): string[]
  warn(text: string): void
}

const HIT_LIMIT = 20
/** A note has its time before it is written, and its notice comes after that. */
const NOTICE_DELAY_MS = 10_000

/** One account's index with its queue and its search, as it runs in the thread of the index. */
export class NoteIndex {
  private readonly cachePath: string
  private readonly core: Pick<ThreadCalls<CoreSide>, 'call'>
  private opened: { database: OpenModelNoteIndexDatabase; queue: OpenModelNoteIndexQueue } | undefined

  constructor(cachePath: string, core: NoteIndex['core']) {
    this.cachePath = cachePath
    this.core = core
  }

  /** A damaged file is set aside and the index begun anew; with any other failure the file stays as it is. */
  async open(): Promise<void> {
    try {
      this.openFile()
    } catch (error) {
      if (!isDamage(error)) throw error
      this.beginAnew()
    }
    await this.catchUp().catch((error: unknown) => this.warn('[note_index] missed changes are not indexed', error))
  }

  /** `time` is when the core's thread sent the notice. */
  noteChanged(change: NoteChangedEvent, time: number): void {
    const { database, queue } = this.running()
    database.transaction(() => {
      queue.onNoteChanged(change)
      database.run("INSERT OR REPLACE INTO open_model_note_meta VALUES ('last_notice_at', ?)", [String(time)])
    })
  }

  search(
    keyword: string,
    range: OpenModelNoteTimeRange,
    context: OpenModelNoteCliAccessContext,
  ): Promise<OpenModelNoteItem[]> {
    const getNotes = (noteIds: readonly string[]) => this.core.call('getNotesForSearch', noteIds)
    return new OpenModelNoteIndexSearch(this.running().database, getNotes).search(keyword, range, HIT_LIMIT, context)
  }

  async close(): Promise<void> {
    const { opened } = this
    this.opened = undefined
    opened?.queue.stop()
    await opened?.queue.whenStopped()
    opened?.database.close()
  }

  private running(): NonNullable<NoteIndex['opened']> {
    if (!this.opened) throw new Error('OpenModel 笔记索引数据库已关闭')
    return this.opened
  }

  private openFile(): void {
    // Not inside the statement that failed: its transaction has to end first.
    const database = OpenModelNoteIndexDatabase.open(this.cachePath, () => setImmediate(() => this.recover(database)))
    const reconciler = new OpenModelNoteIndexReconciler(database, {
      getNote: (noteId) => this.core.call('getNote', noteId),
      extract: (note, job) => this.core.call('extract', note, job),
    })
    const queue = new OpenModelNoteIndexQueue(database, (job) => reconciler.process(job), this.warn)
    this.opened = { database, queue }
    queue.start()
  }

  /** A failure in here ends the thread, and the next request starts another. */
  private recover(damaged: OpenModelNoteIndexDatabase): void {
    if (this.opened?.database === damaged) this.beginAnew()
  }

  private beginAnew(): void {
    this.opened?.queue.stop()
    this.opened?.database.close()
    const path = indexPath(this.cachePath)
    // The write-ahead log first: a new file must never meet the old one's.
    for (const beside of ['-wal', '-shm', '-journal']) rmSync(path + beside, { force: true })
    if (existsSync(path)) renameWhenFreeSync(path, `${path}.damaged`)
    this.warn('[note_index] the index is damaged and begins anew', `${path}.damaged`)
    this.openFile()
  }

  /**
   * Notes change unnoticed while the feature is off, and a kill can come between a save and its job. Their old text
   * must not stay in the index.
   */
  private async catchUp(): Promise<void> {
    const { database, queue } = this.running()
    const timeOf = (key: string) =>
      Number(database.get<{ value: string }>('SELECT value FROM open_model_note_meta WHERE key = ?', [key])?.value) || 0
    const since = Math.max(timeOf('schema_migration_1_at'), timeOf('last_notice_at') - NOTICE_DELAY_MS)
    const noteIds = await this.core.call('changedSince', since)
    const jobs = new JobTable(database)
    database.transaction(() => {
      for (const noteId of noteIds)
        if (!jobs.has(noteId)) queue.enqueue({ noteId, kind: 'content-saved', source: 'open-model' })
    })
  }

  private readonly warn = (text: string, error: unknown): void => {
    void this.core.call('warn', `${text} ${errorMessage(error)}`)
  }
}
