import { setImmediate as nextTurn } from 'node:timers/promises'
import { ipcServer } from '../../../../base/ipc/ipc_server.ts'
import { LOG_ERR, LOG_INF, LOG_WRN } from '../../../platform/logging/core_log.ts'
import { emitNoteChanged } from '../events/note_changed.ts'
import { NoteListService } from '../service/note_list_service.ts'
import { downloadMark, isdownloadMarked } from '../shared/download_mark.ts'
import { getSyncNoteHelper } from './note_helper/get_sync_note_helper.ts'
import { objectStoreBreaker } from './note_helper/circuit_breaker.ts'
import type { DraftLevel, SyncNoteHelper } from './note_helper/sync_note_helper.ts'

interface WaitingNote {
  readonly type: string
  readonly noteId: string
  /** Somebody waits for this note: the pages hear when it is done, or has failed. */
  readonly notify: boolean
  readonly draft?: DraftLevel
}

/** Notes that people wait for are fetched side by side: a long recording does not hold up the next one. */
const MAX_AT_ONCE = 4
const STEP_MS = 20

/** The notes whose resources are still to be fetched. */
export class DownloadNoteList {
  private readonly downloadNoteSet: WaitingNote[] = []
  private worker: Promise<void> | undefined
  private downloadAllRunning = false
  private readonly running = new Set<string>()
  private readonly helperOf: (type: string) => Pick<SyncNoteHelper, 'downloadAttachments'> | undefined
  private readonly announce: Pick<typeof ipcServer, 'send'>
  /** Lets the worker look again for a note to begin with. */
  private wake: () => void = () => undefined

  constructor(
    helperOf: DownloadNoteList['helperOf'] = getSyncNoteHelper,
    announce: DownloadNoteList['announce'] = ipcServer,
  ) {
    this.helperOf = helperOf
    this.announce = announce
  }

  /** Fetches what is missing of every live note, one note after the other. */
  async downloadAllNote(force: boolean): Promise<void> {
    if (this.downloadAllRunning) return this.drainQueue()
    this.downloadAllRunning = true
    try {
      LOG_INF('下载笔记附件', '强制下载：', force)
      const queued = new Set(this.downloadNoteSet.map((one) => one.noteId))
      for (const { noteId, type = '' } of NoteListService.getInstance().getRecentList())
        if (!queued.has(noteId)) this.downloadNoteSet.push({ type, noteId, notify: false })
      await this.drainQueue()
      this.announce.send('sync_done', { msg: '同步完成' })
      LOG_INF('下载笔记附件完成')
    } finally {
      this.downloadAllRunning = false
    }
  }

  /** Puts one note first; fulfilled when the whole list is done. `draft`: 0 for all files, 2 for what a page shows. */
  downloadNote(type: string, noteId: string, draft: DraftLevel): Promise<void> {
    const place = this.downloadNoteSet.findIndex((one) => one.noteId === noteId)
    if (place >= 0) {
      LOG_INF('downloadNote has:', noteId)
      this.downloadNoteSet.splice(place, 1)
    }
    this.downloadNoteSet.unshift({ type, noteId, notify: true, draft })
    this.wake()
    return this.drainQueue()
  }

  /** The one worker; it begins when there is none and a note waits. */
  drainQueue(): Promise<void> {
    if (!this.worker && this.downloadNoteSet.length) this.worker = this.processQueue()
    return this.worker ?? Promise.resolve()
  }

  private async processQueue(): Promise<void> {
    let pauseAt = performance.now() + STEP_MS
    for (;;) {
      const woken = new Promise<void>((resolve) => (this.wake = resolve))
      for (let next = this.takeNext(); next; next = this.takeNext()) void this.process(next).then(() => this.wake())
      if (!this.running.size) {
        this.worker = undefined
        return
      }
      await woken
      if (performance.now() < pauseAt) continue
      // Complete notes need no I/O, so thousands of them in a row would block the event loop.
      await nextTurn()
      pauseAt = performance.now() + STEP_MS
    }
  }

  /** A note that somebody waits for begins at once; one of the others only when nothing else is under way. */
  private takeNext(): WaitingNote | undefined {
    if (this.running.size >= MAX_AT_ONCE) return undefined
    const place = this.downloadNoteSet.findIndex((one) => !one.notify || !this.running.has(one.noteId))
    const next = this.downloadNoteSet[place]
    if (!next || (!next.notify && this.running.size)) return undefined
    this.downloadNoteSet.splice(place, 1)
    this.running.add(next.noteId)
    return next
  }

  private async process(entry: WaitingNote): Promise<void> {
    const { noteId, notify, draft } = entry
    try {
      LOG_INF('开始下载笔记:', noteId, 'draft:', draft)
      await this.doDownload(entry)
      LOG_INF('完成下载笔记:', noteId)
    } catch (error) {
      LOG_ERR('下载笔记附件失败', noteId, error)
    }
    this.running.delete(noteId)
    if (notify) this.announce.send('note_downloaded', { noteId })
  }

  private async doDownload({ type, noteId, notify, draft }: WaitingNote): Promise<void> {
    if (isdownloadMarked(noteId)) return
    const notes = NoteListService.getInstance()
    const syntime = notes.getNoteByNoteId(noteId)?.syntime
    // A user is waiting, so the download is tried although the circuit breaker is open.
    if (notify) objectStoreBreaker.reset()
    const isComplete = await this.helperOf(type)?.downloadAttachments(noteId, draft)
    // A draft download skips files on purpose, so an incomplete note is no failure.
    if (!isComplete && !draft) LOG_WRN('笔记附件下载没有完全下载完成：', noteId)
    // A pull may have brought other files meanwhile, and those are not here yet.
    if (!isComplete || notes.getNoteByNoteId(noteId)?.syntime !== syntime) return
    await downloadMark(noteId)
    // Listeners such as the search index can read the note's files now.
    emitNoteChanged({ noteId, kind: 'synced', source: 'sync' })
  }
}

export const downloadNoteList = new DownloadNoteList()
