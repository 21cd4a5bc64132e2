import type { SyncNotice, SyncRequest } from '../../../base/core_events.ts'
import { appEvent } from '../../../base/event/app_event.ts'
import { type IPCServer, ipcServer } from '../../../base/ipc/ipc_server.ts'
import type { BookRecord } from '../../../base/model/book_model.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import type { SyncStatus } from '../../../base/model/sync_status.ts'
import type { ThingsRecord } from '../../../base/model/things_model.ts'
import { type Result, ResultUtils } from '../../../base/result.ts'
import type { CloudAnswer } from '../../platform/http/cloud_answer.ts'
import { needDataFolder } from '../../platform/dao/data_folder.ts'
import { LOG_ERR, LOG_INF } from '../../platform/logging/core_log.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'
import { BookDirService } from '../book/service/book_dir_service.ts'
import { BookService } from '../book/service/book_service.ts'
import { noteApi } from '../note/sync/note_api.ts'
import { ThingsDirService } from '../things/service/things_dir_service.ts'
import { ThingsService } from '../things/service/things_service.ts'
import { SyncBookDomain } from './sync_book_domain.ts'
import { SyncCalendarDomain } from './sync_calendar_domain.ts'
import { SyncNotesDomain } from './sync_notes_domain.ts'
import { type SyncTask, SyncTaskRunner } from './sync_task_runner.ts'
import { SyncThingsDomain } from './sync_things_domain.ts'

const PARTLY_FAILED = '部分同步失败'
const BROKE = '同步任务异常'

/**
 * The core's one way to the cloud sync: one full run at a time, through all domains in a fixed order. Single items go
 * up and down beside it.
 */
export class SyncManager {
  private static instance?: SyncManager

  static getInstance(): SyncManager {
    return (this.instance ??= new SyncManager())
  }

  /** For whoever starts something with it. Fails after a logout: what waits then stays on this computer. */
  static whileSignedIn(): SyncManager {
    UserContext.getInstance().needSignIn()
    return this.getInstance()
  }

  /** Asked for by the user, or forced, during a run. */
  private waitingSync: SyncRequest | undefined
  /** By domain: what the run may have missed, as it changed elsewhere meanwhile. */
  private readonly missed = new Map<string, SyncRequest>()
  /** The domains that have run since the start. */
  private readonly tried = new Set<string>()
  /** Whether a call was answered since the start; undefined before any. */
  private isCloudThere: boolean | undefined
  /** The domains whose last run has failed. */
  private readonly failed = new Set<string>()
  private syncSource = 'silent'
  private lastSyncStartedAt = 0
  private lastSyncCompletedAt = 0
  private lastSyncSucceeded: boolean | undefined
  private lastSyncError = ''
  private startupSyncPending = false
  private running = false
  /** One of the runs that follow each other now was for the whole account, or for the last part of it that had failed. */
  private isWholeAccount = false
  private readonly tasks = new SyncTaskRunner()
  private readonly context = {
    sendSyncDone: (notice: SyncNotice) => this.sendSyncDone(notice),
    sendSyncError: (notice: SyncNotice) => this.sendSyncError(notice),
  }
  private readonly notes = new SyncNotesDomain({
    ...this.context,
    syncThings: () => this.tasks.run('things', []),
    sendThings: (ids) => this.things.pushAll(ids),
    fetchThings: (things) => this.things.fetch(things),
  })
  private readonly calendar = new SyncCalendarDomain(this.context)
  private readonly things = new SyncThingsDomain({
    ...this.context,
    thingsService: ThingsService.getInstance(),
    thingsDirService: ThingsDirService.getInstance(),
    sendThings: (things) => this.send('sync_things', things),
  })
  private readonly books = new SyncBookDomain({
    ...this.context,
    bookService: BookService.getInstance(),
    bookDirService: BookDirService.getInstance(),
    sendStorage: (what) => this.send('sync_storage', what),
  })

  private readonly send: IPCServer['send']

  /** `send` tells the main process and the pages. */
  constructor(send: IPCServer['send'] = ipcServer.send.bind(ipcServer)) {
    this.send = send
    appEvent.on('cloud-answered', () => void (this.isCloudThere = true))
    appEvent.on('cloud-unreachable', () => void (this.isCloudThere ??= false))
    this.registerDomain('notes', (force, autoDownload, isAnnounced) =>
      // What has failed to go up is tried again with every run.
      this.notes.run(force === true, autoDownload === true, isAnnounced === true && !this.failed.has('notes')),
    )
    this.registerDomain('calendar', () => this.syncCalendar())
    this.registerDomain('things', async (force) => ResultUtils.isSuccess(await this.things.run(force === true)))
    this.registerDomain('book', async (force) => ResultUtils.isSuccess(await this.books.run(force === true)))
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
      triedParts: this.isCloudThere === false ? this.tasks.select().map(({ event }) => event) : [...this.tried],
    }
  }

  sendSyncDone(notice: SyncNotice): void {
    this.send('sync_done', { ...notice, source: this.syncSource })
  }

  sendSyncError(notice: SyncNotice): void {
    this.send('sync_error', { ...notice, source: this.syncSource })
  }

  /**
   * One full run. While one is going, a forced or manual request waits for its end, the last one counts. What is
   * announced meanwhile is fetched once after it; other silent requests are dropped. The call is then over at once.
   */
  async syncAll(request: SyncRequest): Promise<void> {
    LOG_INF('--start sync all--', request)
    const force = request.args?.[0] === true
    if (this.running) {
      if (force || request.source === 'manual') this.waitingSync = request
      else if (request.isAnnounced) this.missed.set(request.event, request)
      LOG_INF('同步尚未完成')
      return
    }
    this.running = true
    this.isWholeAccount ||= request.event === 'all'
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
    if (UserContext.getInstance().isSignedOut()) return
    const next = this.takeWaiting()
    if (!next) return this.endChain(this.isWholeAccount ? { ...request, event: 'all' } : request)
    LOG_INF('同步时存在等待中的同步，此处需再同步一次')
    this.syncAll(next).catch((error: unknown) => LOG_ERR('同步顶层任务失败：', error))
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

  syncCalendar(): Promise<boolean> {
    return this.calendar.run()
  }

  /** Events and series, one after the other: pages read them again when the last has reported. */
  syncEvents(): Promise<boolean> {
    return this.calendar.syncEvents()
  }

  syncScheduleReport(): Promise<boolean> {
    return this.calendar.syncScheduleReport()
  }

  /** What waits of the day, "YYYY-MM-DD". */
  pushOneSchedule(day: string): Promise<boolean> {
    return this.calendar.pushOneSchedule(day).finally(() => this.send('sync_events', undefined))
  }

  /** `full` asks for every to-do. */
  syncAllThings(full = false): Promise<Result> {
    return this.things.run(full)
  }

  pushOneThings(thing: ThingsRecord): Promise<Result | CloudAnswer> {
    return this.things.pushOne(thing)
  }

  pushOneThingsDir(): Promise<Result> {
    return this.things.pushDir()
  }

  /** `announce`: the pages read the shelf again afterwards. */
  syncAllBook(force = false, announce = false): Promise<Result> {
    return this.books.run(force, announce)
  }

  pushOneBook(book: BookRecord): Promise<Result | CloudAnswer> {
    return this.books.pushOne(book)
  }

  pushOneBookDir(): Promise<Result> {
    return this.books.pushDir()
  }

  pushBookNote(bookCloudId?: string): Promise<void> {
    return this.books.pushNote(bookCloudId)
  }

  syncBookNote(bookCloudId: string, localId: string): Promise<boolean> {
    return this.books.syncNote(bookCloudId, localId)
  }

  downloadBookNote(localId: string): Promise<void> {
    return this.books.downloadNote(localId)
  }

  private takeWaiting(): SyncRequest | undefined {
    const next = this.waitingSync ?? this.missed.values().next().value
    if (!next) return undefined
    this.waitingSync = undefined
    this.missed.delete(next.event)
    for (const { event } of this.tasks.select(next.event, next.args?.[0] === true)) this.missed.delete(event)
    return next
  }

  private async runTasks({ event, args = [], eventsArgs = [] }: SyncRequest, force: boolean): Promise<boolean> {
    let areAllDone = true
    for (const task of this.tasks.select(event, force)) {
      const own = eventsArgs.find((record) => record[task.event])?.[task.event]
      let isDone = false
      try {
        needDataFolder()
        UserContext.getInstance().needSignIn()
        isDone = (await task.sync(...(own ?? args))) === true
      } catch (error) {
        LOG_ERR('同步失败：', task.event, error)
      }
      this.tried.add(task.event)
      if (!isDone) this.failed.add(task.event)
      else if (this.failed.delete(task.event) && !this.failed.size) this.isWholeAccount = true
      areAllDone &&= isDone
    }
    return areAllDone
  }

  private announce(request: SyncRequest, isDone: boolean): void {
    const { syncSource: source } = this
    if (isDone) this.send('sync_done_all', { msg: '同步完成', source })
    else this.send('sync_error', { ...request, msg: PARTLY_FAILED, source })
  }

  private async endChain(request: SyncRequest): Promise<void> {
    this.isWholeAccount = false
    try {
      const { data: answer } = await noteApi.getNoteReadPwd(UserContext.getInstance().userId)
      // Without a password the pages unlock every note.
      if (answer.code === 200 && answer.data?.readPwd) this.send('sync_note_pwd', answer.data.readPwd)
      if (answer.code === 601) this.send('sync_note_pwd', '')
    } catch (error) {
      LOG_ERR('同步笔记密码失败：', error)
    }
    this.send('sync_storage', request)
  }
}
