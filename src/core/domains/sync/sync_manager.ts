import type { SyncNotice, SyncRequest } from '../../../base/core_events.ts'
import { type IPCServer, ipcServer } from '../../../base/ipc/ipc_server.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import type { SyncStatus } from '../../../base/model/sync_status.ts'
import type { Result } from '../../../base/result.ts'
import { LOG_ERR, LOG_INF } from '../../platform/logging/core_log.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'
import { noteApi } from '../note/sync/note_api.ts'
import { SyncNotesDomain } from './sync_notes_domain.ts'
import { type SyncTask, SyncTaskRunner } from './sync_task_runner.ts'

const PARTLY_FAILED = '部分同步失败'
const BROKE = '同步任务异常'

/**
 * The core's one way to the cloud sync: one full run at a time, through all domains in a fixed order. Other domains
 * than the notes join with `registerDomain`, before the core listens.
 */
export class SyncManager {
  private static instance?: SyncManager

  static getInstance(): SyncManager {
    return (this.instance ??= new SyncManager())
  }

  private waitingSync: SyncRequest | undefined
  private syncSource = 'silent'
  private lastSyncStartedAt = 0
  private lastSyncCompletedAt = 0
  private lastSyncSucceeded: boolean | undefined
  private lastSyncError = ''
  private startupSyncPending = false
  private running = false
  private readonly tasks = new SyncTaskRunner()
  private readonly notes = new SyncNotesDomain({
    sendSyncDone: (notice) => this.sendSyncDone(notice),
    sendSyncError: (notice) => this.sendSyncError(notice),
    syncThings: () => this.tasks.run('things', []),
  })

  private readonly send: IPCServer['send']

  /** `send` tells the main process and the pages. */
  constructor(send: IPCServer['send'] = ipcServer.send.bind(ipcServer)) {
    this.send = send
    this.registerDomain('notes', (force, autoDownload) => this.syncAllNote(force === true, autoDownload === true))
  }

  /** `sync` gets the domain's own arguments, the force flag first, and tells whether all went well. */
  registerDomain(event: SyncTask['event'], sync: SyncTask['sync']): void {
    this.tasks.register({ event, sync })
  }

  isRunning(): boolean {
    return this.running
  }

  getSyncSource(): string {
    return this.syncSource
  }

  setStartupSyncPending(isPending: boolean): void {
    this.startupSyncPending = isPending
  }

  getStatus(): SyncStatus {
    return {
      running: this.running,
      startupSyncPending: this.startupSyncPending,
      source: this.syncSource,
      lastSyncStartedAt: this.lastSyncStartedAt,
      lastSyncCompletedAt: this.lastSyncCompletedAt,
      lastSyncSucceeded: this.lastSyncSucceeded ?? null,
      lastSyncError: this.lastSyncError,
    }
  }

  sendSyncDone(notice: SyncNotice): void {
    this.send('sync_done', { ...notice, source: this.syncSource })
  }

  sendSyncError(notice: SyncNotice): void {
    this.send('sync_error', { ...notice, source: this.syncSource })
  }

  /**
   * One full run. While one is going, a forced or manual request waits for its end, the last one counts, and a silent
   * one is dropped; the call is then over at once.
   */
  async syncAll(request: SyncRequest): Promise<void> {
    LOG_INF('--start sync all--', request)
    const force = request.args?.[0] === true
    if (this.running) {
      if (force || request.source === 'manual') this.waitingSync = request
      LOG_INF('同步尚未完成')
      return
    }
    this.running = true
    this.syncSource = request.source ?? (force ? 'startup' : 'silent')
    this.lastSyncStartedAt = Date.now()
    this.lastSyncSucceeded = undefined
    this.lastSyncError = ''
    if (this.syncSource === 'startup') this.startupSyncPending = false
    let isDone = false
    try {
      isDone = await this.runTasks(request, force)
      if (!force) this.announce(request, isDone)
    } catch (error) {
      LOG_ERR('同步顶层任务失败：', error)
      this.lastSyncError = BROKE
      throw error
    } finally {
      this.running = false
      this.lastSyncCompletedAt = Date.now()
      this.lastSyncSucceeded = isDone
      if (!isDone) this.lastSyncError ||= PARTLY_FAILED
    }
    const { waitingSync } = this
    if (!waitingSync) return this.endChain(request)
    LOG_INF('同步时存在等待中的同步，此处需再同步一次')
    this.waitingSync = undefined
    this.syncAll(waitingSync).catch((error: unknown) => LOG_ERR('同步顶层任务失败：', error))
  }

  syncAllNote(force = false, autoDownload = false): Promise<boolean> {
    return this.notes.run(force, autoDownload)
  }

  /** True when all files are here; otherwise their download has begun. */
  downloadNote(type: string, noteId: string): Promise<boolean> {
    return this.notes.download(type, noteId)
  }

  /** As `downloadNote`, but every file, and waits for them. */
  downloadNoteAll(type: string, noteId: string): Promise<boolean> {
    return this.notes.downloadAll(type, noteId)
  }

  downloadNote2(type: string, noteId: string): Promise<void> {
    return this.notes.downloadByDraft(type, noteId)
  }

  pushOneNote(record: StoredNote | undefined, inRun = false): Promise<Result> {
    return this.notes.pushOne(record, inRun)
  }

  markNoteResErr(noteId: string): Promise<void> {
    return this.notes.markResourceError(noteId)
  }

  marMixNoteAudioErr(noteId: string): Promise<void> {
    return this.notes.markMixtureAudioError(noteId)
  }

  private async runTasks({ event, args = [], eventsArgs = [] }: SyncRequest, force: boolean): Promise<boolean> {
    let isDone = true
    for (const task of this.tasks.select(event, force)) {
      const own = eventsArgs.find((record) => record[task.event])?.[task.event]
      try {
        // oxlint-disable-next-line no-await-in-loop -- domains in their order
        if ((await task.sync(...(own ?? args))) !== true) isDone = false
      } catch (error) {
        LOG_ERR('同步失败：', task.event, error)
        isDone = false
      }
    }
    return isDone
  }

  private announce(request: SyncRequest, isDone: boolean): void {
    const { syncSource: source } = this
    if (isDone) this.send('sync_done_all', { msg: '同步完成', source })
    else this.send('sync_error', { ...request, msg: PARTLY_FAILED, source })
  }

  private async endChain(request: SyncRequest): Promise<void> {
    try {
      const { data: answer } = await noteApi.getNoteReadPwd(UserContext.getInstance().userId)
      if (answer.code === 200) this.send('sync_note_pwd', answer.data?.readPwd ?? '')
      if (answer.code === 601) this.send('sync_note_pwd', '')
    } catch (error) {
      LOG_ERR('同步笔记密码失败：', error)
    }
    this.send('sync_storage', request)
  }
}
