import { NOTE_ACTION_V2, NOTE_TYPE } from '../../../base/constants.ts'
import type { SyncNotice } from '../../../base/core_events.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { type Result, ResultUtils } from '../../../base/result.ts'
import { flushStores, withLateWrites } from '../../platform/dao/stored_state.ts'
import { LOG_ERR } from '../../platform/logging/core_log.ts'
import { NoteListService } from '../note/service/note_list_service.ts'
import { syncTimeService } from '../note/service/sync_time_service.ts'
import { isdownloadMarked, removedownloadMarked } from '../note/shared/download_mark.ts'
import type { ThingLine } from '../note/shared/thing_lines.ts'
import { downloadNoteList } from '../note/sync/download_note_list.ts'
import { getSyncNoteHelper } from '../note/sync/note_helper/get_sync_note_helper.ts'
import { SyncDirHelper } from '../note/sync/sync_dir_helper.ts'
import { SyncRelationsHelper } from '../note/sync/sync_relations_helper.ts'
import { NotePull } from './note_pull.ts'
import { NotePush, needsPush } from './note_push.ts'
import { refreshNimbles, upgradeNimbles, upgradeNoteList } from '../note/sync/note_maintenance.ts'

/** What a domain gets from the manager; it tells the pages of its outcome only through these two. */
export interface SyncDomainContext {
  readonly sendSyncDone: (notice: SyncNotice) => void
  readonly sendSyncError: (notice: SyncNotice) => void
}

interface SyncNotesContext extends SyncDomainContext {
  readonly syncThings: () => Promise<unknown>
  /** The to-dos with these ids, as far as they wait to be sent. */
  readonly sendThings: (ids: readonly string[]) => Promise<void>
  /** Brings these to-dos, as far as they are not here as a note shows them. */
  readonly fetchThings: (things: ReadonlyMap<string, ThingLine>) => Promise<void>
}

const AUTO_DOWNLOAD_DELAY_MS = 1000
const FOLDERS_NOT_SENT = '同步异常，上传文件夹信息出错'
const FOLDERS_NOT_FETCHED = '同步异常，获取文件夹信息出错'

/** Brings the notes here and in the cloud into line: what has changed here goes up, then the rest comes down. */
export class SyncNotesDomain {
  private readonly context: SyncNotesContext
  private readonly notes = NoteListService.getInstance()
  private readonly folders = SyncDirHelper.getInstance()
  private readonly relations = SyncRelationsHelper.getInstance()
  private readonly push: NotePush
  private readonly pull: NotePull

  constructor(context: SyncNotesContext) {
    this.context = context
    this.push = new NotePush(context.sendThings)
    this.pull = new NotePull(this.push)
  }

  /**
   * True when everything went up and came down. `isFetch`: the cloud has told of a change, and what is being written here
   * waits. Sent in answer, it would be told to the other computer in turn, for as long as both write.
   */
  async run(force = false, autoDownload = false, isFetch = false): Promise<boolean> {
    try {
      const { isDone, hasPulled } = await withLateWrites(() => this.syncAll(force, isFetch))
      if (autoDownload && hasPulled) downloadLater(force)
      return isDone
    } catch (error) {
      LOG_ERR('同步中发生异常', error)
      return this.fail('同步中发生异常')
    }
  }

  pushOne(record: StoredNote | undefined, inRun = false): Promise<Result> {
    return this.push.pushOne(record, inRun)
  }

  async download(type: string, noteId: string): Promise<boolean> {
    if (isdownloadMarked(noteId)) return true
    this.downloadByDraft(type, noteId).catch((error: unknown) => LOG_ERR('下载笔记附件失败', noteId, error))
    return false
  }

  async downloadAll(type: string, noteId: string): Promise<boolean> {
    if (isdownloadMarked(noteId)) return true
    await downloadNoteList.downloadNote(type, noteId, 0)
    return false
  }

  downloadByDraft(type: string, noteId: string): Promise<void> {
    return downloadNoteList.downloadNote(type, noteId, 2)
  }

  /** A page could not use the note's files: what is missing or damaged is fetched again. */
  async markResourceError(noteId: string): Promise<void> {
    if (!isdownloadMarked(noteId)) return
    await removedownloadMarked(noteId)
    await getSyncNoteHelper(this.notes.getNoteByNoteId(noteId)?.type)?.renewDamagedFiles?.(noteId)
  }

  async markMixtureAudioError(noteId: string): Promise<void> {
    const type = this.notes.getNoteByNoteId(noteId)?.type
    if (type === NOTE_TYPE.MIXTURE) await getSyncNoteHelper(type)?.downloadAudio?.(noteId)
  }

  private async syncAll(force: boolean, isFetch: boolean): Promise<{ isDone: boolean; hasPulled: boolean }> {
    const folders = await this.syncFolders()
    if (!folders) return { isDone: false, hasPulled: false }
    const waiting = new Set(this.notes.getMatchingList(needsPush).map(({ noteId }) => noteId))
    const hasSent = isFetch || (await this.pushAll(force))
    const relations = this.relations.askEarly(syncTimeService.getNoterelationsSyncTime())
    const isPulled = await this.pullAll(force)
    // What push and pull have kept of a conflict.
    const isKept = ({ oldNoteId, localActionV2 = 0 }: StoredNote) =>
      localActionV2 === NOTE_ACTION_V2.UPDATE_PROP || !!(oldNoteId && localActionV2 & NOTE_ACTION_V2.CREATE)
    const kept = this.notes.getMatchingList((note) => needsPush(note) && isKept(note) && !waiting.has(note.noteId))
    const isPushed = (await this.push.pushEach(kept, force)) && hasSent
    if (isPulled === undefined) return { isDone: this.fail('同步失败'), hasPulled: false }
    const hasRelations = await this.syncRelations(relations)
    // A note that was restored in the meantime has gone up with its folder still deleted.
    if (!folders.refusal && this.folders.getPendingFolders().length) await this.folders.updateRemoteDirList()
    await flushStores()
    if (!isPushed) this.fail('笔记上传失败')
    else if (!isPulled) this.fail('部分笔记获取超时，请重试')
    else if (folders.refusal) this.fail(folders.refusal)
    else if (hasRelations) this.context.sendSyncDone({ msg: '同步完成', event: 'notes' })
    return { isDone: isPushed && isPulled && hasRelations && !folders.refusal, hasPulled: true }
  }

  /**
   * Undefined when the cloud cannot be asked. One that only refuses the folders does not keep the notes waiting; that is
   * told after them, since pages look at the open note when they hear how the notes ended.
   */
  private async syncFolders(): Promise<{ refusal: string } | undefined> {
    const pushed = await this.folders.updateRemoteDirList()
    if (!ResultUtils.isSuccess(pushed)) this.fail(FOLDERS_NOT_SENT)
    const pulled = await this.folders.updateLocalDirList()
    if (!ResultUtils.isSuccess(pulled)) this.fail(FOLDERS_NOT_FETCHED)
    if (!ResultUtils.isSuccess(pushed) || !ResultUtils.isSuccess(pulled)) return undefined
    return { refusal: pushed.data ? (pulled.data ? '' : FOLDERS_NOT_FETCHED) : FOLDERS_NOT_SENT }
  }

  private async pushAll(force: boolean): Promise<boolean> {
    const isComplete = await this.push.pushEach(this.notes.getMatchingList(needsPush), force)
    await this.push.settleFirstUploads()
    return isComplete
  }

  /** Undefined when the cloud refuses its list. */
  private async pullAll(force: boolean): Promise<boolean | undefined> {
    const stored = syncTimeService.getNoteSyncTime()
    // What the push has changed is written while the cloud is asked.
    const pushed = flushStores()
    pushed.catch(() => undefined) // thrown below
    const outcome = await this.pull.run(force ? 0 : stored, force)
    await pushed
    if (!outcome) return undefined
    const latest = Math.max(stored, outcome.latest)
    // A note whose content was lost meanwhile has set the time back, for everything to come again.
    if (latest > stored && syncTimeService.getNoteSyncTime() === stored) await syncTimeService.setNoteSyncTime(latest)
    await this.notes.forgetReplaced(latest)
    if (!stored) await refreshNimbles()
    await upgradeNimbles(this.context.syncThings)
    await this.context.fetchThings(outcome.things)
    await upgradeNoteList()
    return outcome.isComplete
  }

  private async syncRelations(early: ReturnType<SyncRelationsHelper['askEarly']>): Promise<boolean> {
    const sent = await this.relations.updateRemoteList()
    const isPushed = ResultUtils.isSuccess(sent) && sent.data
    if (!isPushed) this.fail('同步异常，上传笔记关系信息出错')
    const since = syncTimeService.getNoterelationsSyncTime()
    const pulled = await this.relations.updateLocalList(since, early)
    const isPulled = ResultUtils.isSuccess(pulled)
    if (!isPulled) this.fail('同步异常，获取笔记关系信息出错')
    else if (pulled.data !== since) await syncTimeService.setNoterelationsSyncTime(pulled.data ?? 0)
    return isPushed && isPulled
  }

  private fail(msg: string): false {
    this.context.sendSyncError({ msg, event: 'notes' })
    return false
  }
}

function downloadLater(force: boolean): void {
  setTimeout(() => {
    downloadNoteList.downloadAllNote(force).catch((error: unknown) => LOG_ERR('后台下载笔记附件失败', error))
  }, AUTO_DOWNLOAD_DELAY_MS)
}
