import { readFile } from 'node:fs/promises'
import { NOTE_ACTION_V2, type NoteType } from '../../../../../base/constants.ts'
import { ipcServer } from '../../../../../base/ipc/ipc_server.ts'
import { extractNimblesFromContent } from '../../../../../base/model/nimble_model.ts'
import type { StoredNote, ThumbInfo } from '../../../../../base/model/note_model.ts'
import { type Result, ResultUtils } from '../../../../../base/result.ts'
import { isRefused, readAnswer } from '../../../../platform/http/cloud_answer.ts'
import { withRecord } from '../../../../platform/http/only_records.ts'
import { LOG_ERR, LOG_INF, LOG_WRN } from '../../../../platform/logging/core_log.ts'
import { UserContext } from '../../../../platform/runtime/user_context.ts'
import { NimbleDao } from '../../repo/nimble_dao.ts'
import { NoteListDao, type PushTicket } from '../../repo/note_list_dao.ts'
import { NoteListService } from '../../service/note_list_service.ts'
import { type CloudNoteDetail, contentOf, type NoteService } from '../../service/note_service.ts'
import { migrateNoteId } from '../id_migration.ts'
import { cloudTime } from '../cloud_fields.ts'
import { type CloudNoteEntry, type NoteApi, type NoteUpload, type NoteUploadAnswer, noteApi } from '../note_api.ts'
import { pushJournal } from '../push_journal.ts'
import { FailureCounts } from './failure_counts.ts'
import { listDeletedNote, NoteDeletion } from './note_deletion.ts'
import { NotePuller } from './note_puller.ts'
import { NoteUploadHelper } from './note_upload_helper.ts'
import { findNewerInCloud, newConflictCopy, type ConflictCopy } from './conflict_copy.ts'
import { beginPushOf, fetchProperties, moveInCloud, pushProperties, WITH_CONTENT } from './property_push.ts'
import { hasSentWords, requireContent, whoHasWritten } from './overwritten_upload.ts'
import { asRefused } from './push_outcome.ts'
import { afterNoteSync, type PushKind } from './sync_report.ts'
import {
  digestOfUpload,
  isCopy,
  journalTimes,
  responsePreview,
  type StoredUpload,
  storedUpload,
  timesOf,
} from './upload_answer.ts'

/** Which files a download fetches: 0 all, 1 what a pull fetches at once, 2 what a page shows first. */
export type DraftLevel = 0 | 1 | 2

/** What each kind of note writes into the log when an upload fails. */
interface UploadFailureTexts {
  readonly create: string
  readonly createBroke: string
  readonly updateRefused: string
  readonly update: string
  readonly updateBroke: string
}

/**
 * Syncs single notes. What all kinds share is here; a kind says how its content goes up, which files it has and what
 * the list shows of it. One instance per kind, for as long as the core runs.
 */
export abstract class SyncNoteHelper {
  abstract readonly type: NoteType
  abstract readonly service: NoteService
  protected abstract readonly texts: UploadFailureTexts

  protected readonly notes = NoteListService.getInstance()
  protected readonly api: NoteApi = noteApi
  private readonly failures = new FailureCounts()
  private readonly puller = new NotePuller(this, this.failures)
  private readonly deletion = new NoteDeletion()
  /** Of two contents that were written side by side the cloud makes two notes; it replaces those of other kinds. */
  protected readonly isKeptByCloud: boolean = false

  /** One call for the content file and the note's list record. */
  protected abstract uploadContent(note: NoteUpload): Promise<NoteUploadAnswer>
  /** What the list shows of the note, from its stored content. */
  abstract doMakeDraft(noteId: string): Promise<ThumbInfo>
  /** True when every file of the note is here, not only those that the level asks for. */
  abstract downloadAttachments(noteId: string, draft?: DraftLevel): Promise<boolean>
  /** Removes downloaded files that the cloud can give again. */
  abstract cleanAttachments(noteId: string): Promise<boolean>
  /** Keeps the stored state as a version before a pull takes its place; the pull goes on in any case. */
  protectBeforeRemoteOverwrite?(noteId: string): Promise<boolean>

  /** A page could not use the note's files. The next download replaces those that are damaged; the others stay. */
  renewDamagedFiles?(noteId: string): Promise<void>

  /** Fetches the note's recording once more. */
  downloadAudio?(noteId: string): Promise<unknown>

  setForce(force: boolean): void {
    this.failures.force = force
  }

  remoteCreate(record: StoredNote): Promise<Result> {
    return this.pushed('create', record, () => this.doRemoteCreate(record))
  }

  remoteUpdate(record: StoredNote): Promise<Result> {
    return this.pushed('update', record, () => this.doRemoteUpdate(record))
  }

  remoteUpdateProp(record: StoredNote): Promise<Result> {
    return this.pushed('update_prop', record, () => this.doRemoteUpdateProp(record))
  }

  remoteRecycle(record: StoredNote): Promise<Result> {
    return this.pushed('recycle', record, () => this.doRemoteRecycle(record))
  }

  remoteRecover(record: StoredNote): Promise<Result> {
    return this.pushed('recover', record, () => this.doRemoteRecover(record))
  }

  remoteDelete(record: StoredNote): Promise<Result> {
    return this.pushed('delete', record, () => this.doRemoteDelete(record))
  }

  async createByRemote(entry: CloudNoteEntry): Promise<Result> {
    const result = await this.puller.doCreateByRemote(entry)
    if (ResultUtils.isSuccess(result)) this.deletion.forget(entry.noteId)
    return this.tellCreated(entry.noteId, result)
  }

  async updateByRemote(entry: CloudNoteEntry): Promise<Result> {
    const { noteId } = entry
    try {
      if (this.protectBeforeRemoteOverwrite && !(await this.protectBeforeRemoteOverwrite(noteId)))
        LOG_WRN('同步覆盖前历史保护失败，继续远端覆盖', noteId, this.type)
    } catch (error) {
      LOG_ERR('同步覆盖前历史保护异常，继续远端覆盖', noteId, this.type, error)
    }
    const result = afterNoteSync('pull_note_result', 'update', noteId, await this.puller.doUpdateByRemote(entry))
    this.puller.tellOfCopy(noteId)
    return result
  }

  async deleteByRemote(entry: CloudNoteEntry): Promise<Result> {
    return afterNoteSync('pull_note_result', 'delete', entry.noteId, await this.puller.doDeleteByRemote(entry))
  }

  /** For a note that is listed as deleted: it comes back when its deletion raced with another device's edit. */
  undelete(entry: CloudNoteEntry): Promise<Result> {
    return this.deletion.undelete(entry, () => this.createByRemote(entry))
  }

  /** Stores anew what the list shows of the note. */
  async makeDraft(noteId: string): Promise<ThumbInfo> {
    const thumbInfo = await this.doMakeDraft(noteId)
    await this.notes.updateNote({ noteId, thumbInfo })
    return thumbInfo
  }

  /** Files that the content names go up before it. */
  protected async uploadFilesFirst(noteId: string): Promise<boolean> {
    return ResultUtils.isSuccess(await new NoteUploadHelper().uploadChanges(noteId, this.type))
  }

  /** The first upload is stored, and the note has its cloud id. */
  protected afterFirstUpload(_noteId: string): Promise<void> {
    return Promise.resolve()
  }

  /** The cloud has stored an update; gives what the push answers. */
  protected async onUpdateStored(ticket: PushTicket, data: StoredUpload): Promise<unknown> {
    const { syntime, pulledSyntime = syntime } = this.notes.getNoteByNoteId(ticket.record.noteId) ?? ticket.record
    await this.notes.finishPush(ticket, { ...timesOf(data), pulledSyntime })
    return undefined
  }

  protected genUploadFile(record: StoredNote): Promise<string> {
    return this.service.genContentJson(record)
  }

  /** The list fields of an upload that differ between the kinds. */
  protected uploadFields(_record: StoredNote, _isFirst: boolean): Partial<NoteUpload> {
    return {}
  }

  protected async doRemoteCreate({ noteId }: StoredNote): Promise<Result> {
    const { isExceeded, count } = this.failures.verifyUpNote(noteId)
    if (isExceeded) return this.blockedResult(noteId)
    try {
      const ticket = await beginPushOf(noteId, WITH_CONTENT)
      if (!ticket) return ResultUtils.success()
      if (!(await this.uploadFilesFirst(noteId))) return ResultUtils.error()
      const { answer, body } = await this.send(ticket.record, true)
      const data = storedUpload(body.data)
      if (answer.code !== 0 || !data['noteSN']) {
        if (isRefusal(answer, body.code)) this.failures.setUpNote(noteId, count + 1)
        LOG_ERR(this.texts.create, noteId, { ...answer, response: responsePreview(answer.response) })
        return ResultUtils.error()
      }
      LOG_INF('doRemoteCreate', noteId)
      const newId = await this.takeCloudId(ticket, data)
      this.failures.setUpNote(noteId)
      return ResultUtils.success({ isNew: true, oldId: noteId, newId })
    } catch (error) {
      LOG_ERR(this.texts.createBroke, noteId, error)
      return ResultUtils.error()
    }
  }

  protected async doRemoteUpdate({ noteId }: StoredNote): Promise<Result> {
    const { isExceeded, count } = this.failures.verifyUpNote(noteId)
    if (isExceeded) return this.blockedResult(noteId)
    try {
      const ticket = await beginPushOf(noteId, WITH_CONTENT)
      if (!ticket) return ResultUtils.success()
      if (!(await this.uploadFilesFirst(noteId))) return ResultUtils.error()
      // Checked as late as possible: the upload overwrites whatever another device stores after this.
      if (await this.resolveConflict(ticket)) return await this.doRemoteUpdate(ticket.record)
      // With the properties that have just come in.
      const { answer, body } = await this.send(this.notes.getNoteByNoteId(noteId) ?? ticket.record, false)
      if (answer.code === 0 && body.code === 200) {
        const data = storedUpload(body.data)
        if (!isCopy(data, noteId))
          await pushJournal.answered({ noteId, newId: noteId, ...journalTimes(data, ticket.record) })
        const outcome = await this.onUpdateStored(ticket, data)
        this.failures.setUpNote(noteId)
        return ResultUtils.success(outcome)
      }
      if (isRefusal(answer, body.code)) this.failures.setUpNote(noteId, count + 1)
      const response = responsePreview(answer.response)
      if (answer.code === 0)
        LOG_ERR(`${this.texts.updateRefused}（业务码非200）`, noteId, { code: body.code, response })
      else LOG_ERR(`${this.texts.update}请求失败`, noteId, { ...answer, response })
      return asRefused(this.refusedUpdate(noteId, body.code, answer))
    } catch (error) {
      LOG_ERR(this.texts.updateBroke, noteId, error)
      return ResultUtils.error()
    }
  }

  /**
   * True when another device has written in the note, which this upload would replace: the note takes that content. What
   * was written here, too, becomes a conflict copy.
   */
  private async resolveConflict(ticket: PushTicket): Promise<boolean> {
    const { record } = ticket
    const newer = await findNewerInCloud(record)
    if (!newer) return false
    const written = await whoHasWritten(record.noteId, newer)
    if (written === 'here') await this.takeInUnwritten(record.noteId, newer)
    if (written === 'here' || (written === 'both' && this.isKeptByCloud)) return false
    const conflictCopy = written === 'both' ? newConflictCopy() : undefined
    if (!conflictCopy) {
      // A new name or folder would go with the marks of the note.
      if (!ResultUtils.isSuccess(await this.doRemoteUpdateProp(record))) throw new Error('the properties are not sent')
      await this.notes.finishPush(ticket)
    }
    const result = await this.pullOverConflict(newer, conflictCopy)
    const hasMarks = NimbleDao.getInstance().hasUnsentInNote(record.noteId)
    if (hasMarks) await this.notes.markUpdateContent(record.noteId)
    const kept = conflictCopy && this.notes.getNoteByNoteId(conflictCopy.noteId)
    if (kept) {
      ipcServer.send('sync_clash', { ...kept, oldNoteId: record.noteId })
      await this.remoteCreate(kept)
    }
    if (!ResultUtils.isSuccess(result)) throw new Error('the newer content could not be taken in')
    return true
  }

  /** Nobody has written in the cloud's content: the local one can take its place, with the stars as they are there. */
  private async takeInUnwritten(noteId: string, newer: CloudNoteEntry): Promise<void> {
    const stars = extractNimblesFromContent(contentOf(newer), noteId, this.type, { withDeleted: true })
    if (stars.length) await NimbleDao.getInstance().replaceInNote(noteId, stars)
    const syntime = cloudTime(newer.syntime)
    await this.notes.updateNote({ noteId, syntime, pulledSyntime: syntime })
  }

  /** Pulls another device's content over the note; what is unsent at that moment moves into `conflictCopy`. */
  protected pullOverConflict(newer: CloudNoteEntry, conflictCopy?: ConflictCopy): Promise<Result> {
    return this.puller.withConflictCopy(newer.noteId, conflictCopy, () => this.updateByRemote(newer))
  }

  /** Pages expect a success envelope for a refused update; `isPushAccepted` tells the real outcome. */
  protected refusedUpdate(_noteId: string, _code: number | undefined, _answer: NoteUploadAnswer): Result {
    return ResultUtils.success()
  }

  protected async doRemoteUpdateProp(record: StoredNote): Promise<Result> {
    const { noteId, localActionV2 = 0, syntime = 0 } = record
    const cloud = await fetchProperties(noteId)
    const { isDel } = cloud
    const isRestored = !!(localActionV2 & NOTE_ACTION_V2.RECYCLE_DEL)
    // A text from another device that this deletion did not know of keeps the note out of the recycle bin.
    const isRewritten = !!(localActionV2 & NOTE_ACTION_V2.APP_DEL) && !!syntime && cloudTime(cloud.syntime) > syntime
    if (isRewritten && (await this.isWrittenThere(noteId, cloud))) await this.notes.recoverNote(noteId)
    if (Number(isDel) !== 1 || !isRestored) return pushProperties(noteId)
    // Restored here and deleted for good elsewhere: only a content brings the note back.
    if (await this.service.getNoteDetailById(noteId)) return this.doRemoteUpdate(record)
    ipcServer.send('restoration-failed', { noteId })
    return this.deleteByRemote({ noteId, type: this.type })
  }

  /** Whether somebody has written in the cloud's content since the note here had the same. */
  private async isWrittenThere(noteId: string, cloud: CloudNoteDetail): Promise<boolean> {
    requireContent(cloud)
    return !hasSentWords(cloud, this.type, await this.notes.sentWordsOf(noteId))
  }

  protected doRemoteRecycle({ noteId }: StoredNote): Promise<Result> {
    return moveInCloud(noteId, (userId, noteIds) => this.api.removeToRecycle(userId, noteIds))
  }

  protected doRemoteRecover({ noteId }: StoredNote): Promise<Result> {
    return moveInCloud(noteId, (userId, noteIds) => this.api.recoverNoteList(userId, noteIds))
  }

  protected doRemoteDelete(record: StoredNote): Promise<Result> {
    return this.deletion.push(record)
  }

  protected get userId(): string {
    return UserContext.getInstance().userId
  }

  protected blockedResult(noteId: string): Result {
    return asRefused(ResultUtils.success({ noteId, blocked: true }))
  }

  protected tellCreated(noteId: string, result: Result): Result {
    return afterNoteSync('pull_note_result', 'create', noteId, result)
  }

  private async pushed(type: PushKind, { noteId }: StoredNote, push: () => Promise<Result>): Promise<Result> {
    return afterNoteSync('push_note_result', type, noteId, await push())
  }

  /** Makes the note's upload file for as long as `use` needs it. */
  async withUploadFile<T>(record: StoredNote, use: (file: string) => Promise<T>): Promise<T> {
    const file = await this.genUploadFile(record)
    if (!file) throw new Error(`没有可上传的笔记内容 ${record.noteId}`)
    try {
      return await use(file)
    } finally {
      await this.service.removeContentJson(record.noteId)
    }
  }

  /** An upload without a definite answer stays open in the push journal. */
  private async send(record: StoredNote, isFirst: boolean) {
    const { noteId } = record
    const sent = await this.service.getNoteDetailById(noteId)
    const stars = NimbleDao.getInstance().getAllInNote(noteId)
    return this.withUploadFile(record, async (file) => {
      if (isFirst) await this.api.getNoteDetail(noteId)
      await pushJournal.sending(noteId, { digest: digestOfUpload(await readFile(file)), base: record.syntime })
      const answer = await this.uploadContent({
        file,
        noteName: record.noteName ?? '',
        noteSN: noteId,
        userId: this.userId,
        version: record.version ?? '',
        isNew: isFirst ? 0 : 1,
        tagIds: record.tagIds ?? '',
        summary: record.summary ?? '',
        syntime: record.syntime ?? 0,
        dir: record.dir ?? '0',
        dirName: record.dirName ?? '默认',
        isTop: record.isTop ?? 0,
        topTime: record.topTime ?? 0,
        appDel: record.appDel ?? 0,
        ...(record.createTime ? { createTime: record.createTime } : {}),
        ...(record.updateTime ? { updateTime: record.updateTime } : {}),
        isEncrypt: record.isEncrypt ?? 0,
        ...this.uploadFields(record, isFirst),
      })
      const body = answer.code === 0 ? withRecord(readAnswer(answer.response), 'noteSN', 'syntime') : {}
      if (body.code !== undefined && body.code !== 200) await pushJournal.settled(noteId)
      if (body.code === 200 && sent)
        await this.service
          .markSent(noteId, sent, stars)
          .catch((error: unknown) => LOG_WRN('[note_sync] edit stays marked as unsent', noteId, error))
      return { answer, body }
    })
  }

  /** The id migration after a first upload. A note that the user deleted meanwhile is deleted in the cloud too. */
  private async takeCloudId(ticket: PushTicket, data: StoredUpload): Promise<string> {
    const oldId = ticket.record.noteId
    const newId = data['noteSN']
    if (typeof newId !== 'string' || !newId) throw new Error('the cloud gave no id')
    const times = journalTimes(data, ticket.record)
    await pushJournal.answered({ noteId: oldId, newId, ...times })
    if (!NoteListDao.getInstance().selectOne(oldId)) {
      if (pushJournal.wasDeleted(oldId)) await this.doRemoteDelete(await listDeletedNote(newId, this.type, times))
      return newId
    }
    await migrateNoteId(oldId, newId)
    await this.afterFirstUpload(newId)
    await this.notes.finishPush(ticket, { ...timesOf(data), pulledSyntime: undefined })
    return newId
  }
}

/** Only what the cloud turns down can fail for ever, and is held back. */
const isRefusal = (answer: NoteUploadAnswer, code?: number): boolean =>
  isRefused(answer.code === 0 ? code : answer.statusCode)
