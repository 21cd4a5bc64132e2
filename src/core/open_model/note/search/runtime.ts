import type { Worker } from 'node:worker_threads'
import type { NoteChangedEvent, StoredNote } from '../../../../base/model/note_model.ts'
import { loadMentraVidiFeatureConfig } from '../../../../base/node/mentra_vidi_feature_config.ts'
import { isEnabled } from '../../../../base/node/open_model_config.ts'
import type { OpenModelNoteItem, OpenModelNoteTimeRange } from '../../../../base/open_model_routes.ts'
import { subscribeNoteChanged } from '../../../domains/note/events/note_changed.ts'
import { NoteListService } from '../../../domains/note/service/note_list_service.ts'
import { needDataFolder } from '../../../platform/dao/data_folder.ts'
import { LOG_WRN } from '../../../platform/logging/core_log.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { startThread } from '../../../platform/threads/start_thread.ts'
import { ThreadCalls } from '../../../platform/threads/thread_calls.ts'
import { type OpenModelNoteCliAccessContext, toTime } from '../range.ts'
import { OpenModelNoteIndexExtractor } from './extractor.ts'
import type { CoreSide, NoteIndex } from './note_index.ts'

interface IndexThread {
  readonly worker: Worker
  readonly calls: ThreadCalls<Pick<NoteIndex, 'open' | 'noteChanged' | 'search' | 'close'>>
}

interface RunningIndex {
  readonly cachePath: string
  /** Undefined when the index could not be opened. */
  readonly thread: Promise<IndexThread | undefined>
  readonly unsubscribe: () => void
}

/** Runs the account's index while somebody may search in it. No failure of the index reaches a caller. */
export class OpenModelNoteIndexRuntime {
  private static instance?: OpenModelNoteIndexRuntime

  static getInstance(): OpenModelNoteIndexRuntime {
    return (this.instance ??= new OpenModelNoteIndexRuntime())
  }

  private running: RunningIndex | undefined
  /** The end of the last thread, which has the file open until then. */
  private closing = Promise.resolve()

  /** True when the index runs. */
  async syncFeatureState(): Promise<boolean> {
    if (isIndexNeeded()) return this.start()
    void this.stop()
    return false
  }

  /** Changes count from this call on, also while the file is still being opened. */
  async start(): Promise<boolean> {
    const cachePath = UserContext.getInstance().cachePath.trim()
    if (!cachePath) return false
    if (this.running?.cachePath !== cachePath) {
      const onEnd = () => {
        if (this.running?.thread === thread) void this.stop()
      }
      const thread: RunningIndex['thread'] = this.stop().then(() => openThread(cachePath, onEnd))
      this.running = { cachePath, thread, unsubscribe: subscribeNoteChanged((change) => void forward(thread, change)) }
    }
    return (await this.running.thread) !== undefined
  }

  /** The best 20 hits; none when the index is off or fails. */
  async search(
    keyword: string,
    range: OpenModelNoteTimeRange,
    context: OpenModelNoteCliAccessContext,
  ): Promise<OpenModelNoteItem[]> {
    try {
      const thread = (await this.syncFeatureState()) ? await this.running?.thread : undefined
      return (await thread?.calls.call('search', keyword, range, context)) ?? []
    } catch (error) {
      LOG_WRN('OpenModel 笔记全文查询失败，回退标题摘要搜索', { keywordLength: keyword.length }, error)
      return []
    }
  }

  /** Fulfilled when the file is closed, which waits for the job under way. */
  stop(): Promise<void> {
    const { running } = this
    this.running = undefined
    running?.unsubscribe()
    if (running) this.closing = running.thread.then((thread) => thread && closeThread(thread))
    return this.closing
  }
}

/** The assistant searches whatever is closed to outside tools. */
const isIndexNeeded = (): boolean =>
  isEnabled('note') || loadMentraVidiFeatureConfig(UserContext.getInstance().cachePath).enabled

/** `onEnd` hears when the index cannot be opened or its thread dies. */
async function openThread(cachePath: string, onEnd: () => void): Promise<IndexThread | undefined> {
  let thread: IndexThread | undefined
  try {
    needDataFolder(cachePath)
    const worker = startThread(import.meta.dirname, 'index_worker', cachePath)
    const calls: IndexThread['calls'] = new ThreadCalls(worker, coreSide())
    thread = { worker, calls }
    worker.on('error', (error) => LOG_WRN('[note_index] the thread has failed', error))
    worker.once('exit', () => {
      calls.end(new Error('the thread of the index has ended'))
      onEnd()
    })
    await calls.call('open')
    return thread
  } catch (error) {
    LOG_WRN('OpenModel 笔记全文索引启动失败，回退标题摘要搜索', { cachePath }, error)
    if (thread) await closeThread(thread)
    onEnd()
    return undefined
  }
}

async function closeThread({ worker, calls }: IndexThread): Promise<void> {
  await calls.call('close').catch((error: unknown) => LOG_WRN('OpenModel 笔记索引数据库关闭失败', error))
  await worker.terminate()
}

async function forward(opening: RunningIndex['thread'], change: NoteChangedEvent): Promise<void> {
  if (change.isTextUnchanged) return
  const time = Date.now()
  try {
    await (await opening)?.calls.call('noteChanged', change, time)
  } catch (error) {
    LOG_WRN('OpenModel 笔记索引任务入队失败', { noteId: change.noteId, kind: change.kind }, error)
  }
}

function coreSide(notes = NoteListService.getInstance(), extractor = new OpenModelNoteIndexExtractor()): CoreSide {
  return {
    getNote: (noteId) => notes.getNoteByNoteId(noteId),
    getNotesForSearch: (noteIds) => noteIds.map((noteId) => searchedFields(notes.getNoteByNoteId(noteId))),
    extract: (note, job) => extractor.extract(note, job),
    changedSince: (time) =>
      notes
        .getRecentList()
        .filter((note) => Math.max(toTime(note.updateTime), toTime(note.syntime), toTime(note.protime)) > time)
        .map((note) => note.noteId),
    warn: (text) => LOG_WRN(text),
  }
}

/** Thousands of whole records would hold the core while they are copied to the other thread. */
function searchedFields(note: StoredNote | undefined): StoredNote | undefined {
  if (!note) return undefined
  const { noteId, noteName = '', dir = '', createTime, updateTime = 0, isDel = 0, appDel = 0, isEncrypt = 0 } = note
  const fields = { noteId, noteName, dir, updateTime, isDel, appDel, isEncrypt }
  return createTime === undefined ? fields : { ...fields, createTime }
}
