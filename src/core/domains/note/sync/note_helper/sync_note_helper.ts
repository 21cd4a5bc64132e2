import { createHash } from 'node:crypto'
import { readFile } from 'node:fs/promises'
import { NOTE_ACTION_V2, type NoteType } from '../../../../../base/constants.ts'
import type { NoteSyncResult } from '../../../../../base/core_events.ts'
import { ipcServer } from '../../../../../base/ipc/ipc_server.ts'
import type { NoteListRecord, StoredNote, ThumbInfo } from '../../../../../base/model/note_model.ts'
import { type Result, RESULT_CODE, ResultUtils } from '../../../../../base/result.ts'
import { flushStores } from '../../../../platform/dao/stored_state.ts'
import { readAnswer } from '../../../../platform/http/cloud_answer.ts'
import { LOG_ERR, LOG_INF, LOG_WRN } from '../../../../platform/logging/core_log.ts'
import { UserContext } from '../../../../platform/runtime/user_context.ts'
import { emitNoteChanged } from '../../events/note_changed.ts'
import { NimbleDao } from '../../repo/nimble_dao.ts'
import { NoteListDao, type PushTicket } from '../../repo/note_list_dao.ts'
import { DirService } from '../../service/dir_service.ts'
import { NoteListService } from '../../service/note_list_service.ts'
import type { CloudNoteDetail, NoteService } from '../../service/note_service.ts'
import { downloadMark, removedownloadMarked } from '../../shared/download_mark.ts'
import { inNoteQueue } from '../../shared/note_queue.ts'
import { textMarkOf } from '../../shared/content_revisions.ts'
import { cloudFields, cloudTime } from '../cloud_fields.ts'
import { handOver } from '../id_migration.ts'
import { type CloudNoteEntry, type NoteApi, type NoteUpload, type NoteUploadAnswer, noteApi } from '../note_api.ts'
import { pushJournal } from '../push_journal.ts'
import { NoteUploadHelper } from './note_upload_helper.ts'
import { findNewerInCloud, keepAsOwnNote, newOwnNote, type OwnNote } from './conflict_copy.ts'
import { asRefused, asWaiting } from './push_outcome.ts'

/** Which files a download fetches: 0 all, 1 what a pull fetches at once, 2 what a page shows first. */
export type DraftLevel = 0 | 1 | 2

/** What each kind of note writes into the log when an upload fails. */
export interface UploadFailureTexts {
  readonly create: string
  readonly createBroke: string
  readonly updateRefused: string
  readonly update: string
  readonly updateBroke: string
}

/** The cloud's record of a note that it has just stored. */
export type StoredUpload = Readonly<Record<string, unknown>>

type PushKind = NoteSyncResult['type']

const PREVIEW_LENGTH = 500

/** The pending bits that an upload settles, and those that a change of list fields does. */
const WITHOUT_CONTENT = NOTE_ACTION_V2.UPDATE_PROP | NOTE_ACTION_V2.APP_DEL | NOTE_ACTION_V2.RECYCLE_DEL
const WITH_CONTENT = WITHOUT_CONTENT | NOTE_ACTION_V2.CREATE | NOTE_ACTION_V2.UPDATE

/**
 * Moves single notes between the local store and the cloud. What all kinds share is here; a kind says how its content
 * goes up, which files it has and what the list shows of it. One instance per kind, for as long as the core runs.
 */
export abstract class SyncNoteHelper {
  abstract readonly type: NoteType
  protected abstract readonly service: NoteService
  protected abstract readonly texts: UploadFailureTexts

  /** Notes that failed too often are tried all the same. */
  force = false
  readonly maxError = 5
  protected readonly notes = NoteListService.getInstance()
  protected readonly api: NoteApi = noteApi
  /** Notes about to take another device's content, each with the note that gets what was written here. */
  private readonly ownNotes = new Map<string, OwnNote>()
  /** Notes that this computer has deleted in the cloud, with the time of the text that it knew of each. */
  private readonly deletedTexts = new Map<string, number>()
  private readonly syncUpMaps = new Map<string, number>()
  private readonly syncDownMaps = new Map<string, number>()

  /** Sends the upload file with the note's list fields. */
  protected abstract uploadContent(note: NoteUpload): Promise<NoteUploadAnswer>
  /** What the list shows of the note, from its stored content. */
  abstract doMakeDraft(noteId: string): Promise<ThumbInfo>
  /** True when every file of the note is here, not only those that the level asks for. */
  abstract downloadAttachments(noteId: string, draft?: DraftLevel): Promise<boolean>
  /** Removes downloaded files that the cloud can give again. */
  abstract cleanAttachments(noteId: string): Promise<boolean>
  /** Keeps the stored state as a version before a pull takes its place; the pull goes on in any case. */
  protectBeforeRemoteOverwrite?(noteId: string): Promise<boolean>

  /** Fetches the note's recording once more. */
  downloadAudio?(noteId: string): Promise<unknown>

  setForce(force: boolean): void {
    this.force = force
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
    return this.tellCreated(entry.noteId, await this.doCreateByRemote(entry))
  }

  async updateByRemote(entry: CloudNoteEntry): Promise<Result> {
    const { noteId } = entry
    try {
      if (this.protectBeforeRemoteOverwrite && !(await this.protectBeforeRemoteOverwrite(noteId)))
        LOG_WRN('同步覆盖前历史保护失败，继续远端覆盖', noteId, this.type)
    } catch (error) {
      LOG_ERR('同步覆盖前历史保护异常，继续远端覆盖', noteId, this.type, error)
    }
    return this.afterNoteSync('pull_note_result', 'update', noteId, await this.doUpdateByRemote(entry))
  }

  async deleteByRemote(noteId: string): Promise<Result> {
    return this.afterNoteSync('pull_note_result', 'delete', noteId, await this.doDeleteByRemote(noteId))
  }

  /** Another device's text reached the cloud just before a deletion that did not know of it: the note comes back. */
  async undelete(entry: CloudNoteEntry): Promise<Result> {
    const { noteId } = entry
    const known = this.deletedTexts.get(noteId)
    if (!known || Number(entry.isDel) !== 1 || cloudTime(entry.syntime) <= known) return ResultUtils.success()
    LOG_WRN('[note_sync] deletion taken back, the cloud had a newer text', noteId)
    const result = await this.createByRemote(entry)
    if (!ResultUtils.isSuccess(result)) return result
    this.deletedTexts.delete(noteId)
    const localActionV2 = NOTE_ACTION_V2.UPDATE | NOTE_ACTION_V2.UPDATE_PROP
    await this.notes.updateNote({ noteId, isDel: 0, appDel: 0, localActionV2 })
    return result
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
    await this.notes.finishPush(ticket, timesOf(data))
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
    const { isExceeded, count } = this.verifyUpNote(noteId)
    if (isExceeded) return this.blockedResult(noteId)
    try {
      const ticket = await this.takeUp(noteId, WITH_CONTENT)
      if (!ticket) return ResultUtils.success()
      if (!(await this.uploadFilesFirst(noteId))) return ResultUtils.error()
      const { answer, body } = await this.send(ticket.record, true)
      if (answer.code !== 0) {
        this.setUpNote(noteId, count + 1)
        LOG_ERR(this.texts.create, noteId, { ...answer, response: this.responsePreview(answer.response) })
        return ResultUtils.error()
      }
      LOG_INF('doRemoteCreate', noteId)
      const newId = await this.takeCloudId(ticket, storedUpload(body.data))
      this.setUpNote(noteId)
      return ResultUtils.success({ isNew: true, oldId: noteId, newId })
    } catch (error) {
      LOG_ERR(this.texts.createBroke, noteId, error)
      return ResultUtils.error()
    }
  }

  protected async doRemoteUpdate({ noteId }: StoredNote): Promise<Result> {
    const { isExceeded, count } = this.verifyUpNote(noteId)
    if (isExceeded) return this.blockedResult(noteId)
    try {
      const ticket = await this.takeUp(noteId, WITH_CONTENT)
      if (!ticket) return ResultUtils.success()
      if (!(await this.uploadFilesFirst(noteId))) return ResultUtils.error()
      // As late as can be: what another device stores from here on would be replaced.
      if (await this.giveWay(ticket)) return await this.doRemoteUpdate(ticket.record)
      const { answer, body } = await this.send(ticket.record, false)
      if (answer.code === 0 && body.code === 200) {
        const data = storedUpload(body.data)
        if (!isCopy(data, noteId))
          await pushJournal.answered({ noteId, newId: noteId, ...journalTimes(data, ticket.record) })
        const outcome = await this.onUpdateStored(ticket, data)
        this.setUpNote(noteId)
        return ResultUtils.success(outcome)
      }
      this.setUpNote(noteId, count + 1)
      const response = this.responsePreview(answer.response)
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
   * True when another device has stored a newer content, which this upload would replace: the note takes that one, and
   * what the user has written here becomes a note of its own.
   */
  protected async giveWay(ticket: PushTicket): Promise<boolean> {
    const { record } = ticket
    const newer = await findNewerInCloud(this.api, record)
    if (newer === 'unknown') {
      const count = this.syncUpMaps.get(record.noteId) ?? 0
      // A note that the cloud never shows must not wait for ever: past the limit, a forced run sends it unseen.
      if (count >= this.maxError) return false
      this.setUpNote(record.noteId, count + 1)
      throw new Error('the cloud does not say what this upload would replace')
    }
    if (!newer) return false
    const own = (await this.hasOwnContent(record.noteId)) ? newOwnNote() : undefined
    if (!own) await this.notes.finishPush(ticket)
    const result = await this.giveUpFor(newer, own)
    const hasMarks = NimbleDao.getInstance().hasUnsentInNote(record.noteId)
    if (hasMarks) await this.notes.markUpdateContent(record.noteId)
    const kept = own && this.notes.getNoteByNoteId(own.noteId)
    if (kept) {
      ipcServer.send('sync_clash', { ...kept, oldNoteId: record.noteId })
      await this.remoteCreate(kept)
    }
    if (!ResultUtils.isSuccess(result)) throw new Error('the newer content could not be taken in')
    return true
  }

  /** Pulls another device's content over the note; what is unsent at that moment moves into `own`. */
  protected async giveUpFor(newer: CloudNoteEntry, own?: OwnNote): Promise<Result> {
    if (own) this.ownNotes.set(newer.noteId, own)
    try {
      return await this.updateByRemote(newer)
    } finally {
      this.ownNotes.delete(newer.noteId)
    }
  }

  /** Whether a pending change may be more than marks, which are laid over any content. */
  protected hasOwnContent(_noteId: string): Promise<boolean> {
    return Promise.resolve(true)
  }

  /** Pages take a refused update for a success; what became of the note is kept beside the envelope. */
  protected refusedUpdate(_noteId: string, _code: number | undefined, _answer: NoteUploadAnswer): Result {
    return ResultUtils.success()
  }

  protected async doRemoteUpdateProp({ noteId }: StoredNote): Promise<Result> {
    const ticket = await this.takeUp(noteId, WITHOUT_CONTENT)
    if (!ticket) return ResultUtils.success({ noteId })
    const {
      noteName,
      userId,
      tagIds,
      updateTime,
      dir,
      dirName,
      syntime,
      isTop,
      topTime,
      appDel,
      isEncrypt = 0,
    } = ticket.record
    const { data: answer } = await this.api.updateJmqNoteNew({
      noteName,
      noteSN: noteId,
      userId,
      tag: tagIds || '-1',
      updateTime,
      dir,
      dirName: dir === '0' ? '' : dirName,
      syntime,
      isTop,
      topTime,
      appDel,
      isEncrypt,
    })
    if (answer.code !== 200) return ResultUtils.error(RESULT_CODE.NETWORK_ERROR, { noteId })
    const { updateTime: time, protime } = cloudFields({ ...answer.data })
    await this.notes.finishPush(ticket, { updateTime: time || Date.now(), ...(protime ? { protime } : {}) })
    return ResultUtils.success({ noteId })
  }

  protected doRemoteRecycle({ noteId }: StoredNote): Promise<Result> {
    return this.moveInCloud(noteId, (userId, noteIds) => this.api.removeToRecycle(userId, noteIds))
  }

  protected doRemoteRecover({ noteId }: StoredNote): Promise<Result> {
    return this.moveInCloud(noteId, (userId, noteIds) => this.api.recoverNoteList(userId, noteIds))
  }

  /** A text that another device has changed since this one last saw it was never meant: then the note comes back. */
  protected async doRemoteDelete({ noteId, syntime }: StoredNote): Promise<Result> {
    const { data: found } = await this.api.getNoteDetail(noteId)
    // A forced run deletes what the cloud cannot show.
    if (found.code !== 200 && !this.force) return ResultUtils.error(RESULT_CODE.NETWORK_ERROR, { noteId })
    const { isDel, syntime: stored } = cloudFields(found.data ?? {})
    if (found.code === 200 && isDel !== 1 && syntime && (stored ?? 0) > syntime) {
      LOG_WRN('[note_sync] deletion withdrawn, the cloud has a newer text', noteId)
      await this.notes.forgetNote(noteId)
      return ResultUtils.success({ noteId })
    }
    const { data: answer } = await this.api.deleteNote(this.userId, noteId)
    if (answer.code !== 200) return ResultUtils.error(RESULT_CODE.NETWORK_ERROR, { noteId })
    if (syntime && isDel !== 1) this.deletedTexts.set(noteId, syntime)
    await this.notes.deleteNoteForce(noteId, 'sync')
    return ResultUtils.success({ noteId })
  }

  protected async doDeleteByRemote(noteId: string): Promise<Result> {
    await this.notes.deleteNoteForce(noteId, 'sync')
    return ResultUtils.success({ noteId })
  }

  protected async doCreateByRemote(entry: CloudNoteEntry): Promise<Result> {
    const { noteId } = entry
    const fetched = await this.fetchDetail(noteId)
    if (!fetched) return ResultUtils.error()
    const fields = { dir: '0', ...cloudFields(entry), ...fetched.fields }
    try {
      return await inNoteQueue(noteId, async () => {
        // A push may have made the note meanwhile.
        if (!this.canReplace(noteId, fields)) return asWaiting(ResultUtils.error())
        const thumbInfo = await this.service.downloadJson(fetched.detail, noteId)
        const resourcesReady = await this.downloadAttachments(noteId, 1)
        if (resourcesReady) await downloadMark(noteId)
        await this.notes.createNote({ ...fields, noteId, thumbInfo, localActionV2: NOTE_ACTION_V2.DEFAULT })
        this.setDownNote(noteId)
        return ResultUtils.success({ ...this.notes.getNoteByNoteId(noteId), resourcesReady })
      })
    } catch (error) {
      return this.pullBroke(noteId, error)
    }
  }

  protected async doUpdateByRemote(entry: CloudNoteEntry): Promise<Result> {
    const { noteId } = entry
    const fetched = await this.fetchDetail(noteId)
    if (!fetched) return ResultUtils.error()
    const fields = { ...cloudFields(entry), ...fetched.fields }
    try {
      if (!(await this.replaceStored(noteId, fetched.detail, fields))) return asWaiting(ResultUtils.error())
      const resourcesReady = await this.downloadAttachments(noteId, 1)
      if (resourcesReady) await downloadMark(noteId)
      else await removedownloadMarked(noteId)
      this.setDownNote(noteId)
      return ResultUtils.success({
        noteId,
        updateTime: fields.updateTime,
        resourcesReady,
        textMark: textMarkOf(noteId),
      })
    } catch (error) {
      return this.pullBroke(noteId, error)
    }
  }

  /** What is about to be sent. The user may have saved a text or deleted the note since the push was chosen. */
  private async takeUp(noteId: string, bits: number): Promise<PushTicket | undefined> {
    const ticket = await this.notes.beginPush(noteId)
    const { record } = ticket ?? {}
    return ticket && record && { ...ticket, record: { ...record, localActionV2: (record.localActionV2 ?? 0) & bits } }
  }

  protected get userId(): string {
    return UserContext.getInstance().userId
  }

  protected blockedResult(noteId: string): Result {
    return asRefused(ResultUtils.success({ noteId, blocked: true }))
  }

  /** What of a cloud answer goes into the log. */
  protected responsePreview(answer: unknown): string {
    try {
      const text = typeof answer === 'string' ? answer : (JSON.stringify(answer) ?? '')
      return text.length > PREVIEW_LENGTH ? `${text.slice(0, PREVIEW_LENGTH)}...` : text
    } catch {
      return '无法预览响应内容'
    }
  }

  private verifyUpNote(noteId: string) {
    return this.verify(this.syncUpMaps, noteId, '同步上传笔记超出失败限制次数')
  }

  private setUpNote(noteId: string, count?: number): void {
    setCount(this.syncUpMaps, noteId, count)
  }

  private verifyDownNote(noteId: string) {
    return this.verify(this.syncDownMaps, noteId, '同步下载笔记超出失败限制次数')
  }

  private setDownNote(noteId: string, count?: number): void {
    setCount(this.syncDownMaps, noteId, count)
  }

  private verify(counts: Map<string, number>, noteId: string, text: string): { isExceeded: boolean; count: number } {
    const count = counts.get(noteId) ?? 0
    const isExceeded = !this.force && count >= this.maxError
    if (isExceeded) LOG_ERR(text, noteId, count)
    return { isExceeded, count }
  }

  protected tellCreated(noteId: string, result: Result): Result {
    return this.afterNoteSync('pull_note_result', 'create', noteId, result)
  }

  private async pushed(type: PushKind, { noteId }: StoredNote, push: () => Promise<Result>): Promise<Result> {
    return this.afterNoteSync('push_note_result', type, noteId, await push())
  }

  private afterNoteSync(
    event: 'push_note_result' | 'pull_note_result',
    type: PushKind,
    noteId: string,
    result: Result,
  ): Result {
    ipcServer.send(event, { type, noteId, data: JSON.stringify(result) })
    LOG_INF(event, type, noteId)
    if (event !== 'pull_note_result' || !ResultUtils.isSuccess(result)) return result
    const { updateTime, resourcesReady } = (result.data ?? {}) as { updateTime?: number; resourcesReady?: boolean }
    emitNoteChanged({
      noteId,
      kind: type === 'delete' ? 'deleted' : resourcesReady === false ? 'metadata-updated' : 'synced',
      ...(updateTime ? { updateTime: Number(updateTime) } : {}),
      source: 'sync',
    })
    return result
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

  /** An upload whose answer says nothing stays open in the journal. */
  private async send(record: StoredNote, isFirst: boolean) {
    const { noteId } = record
    const edit = (await this.service.getNoteDetailById(noteId))?.unsentEdit
    return this.withUploadFile(record, async (file) => {
      if (isFirst) await this.api.getNoteDetail(noteId)
      await pushJournal.sending(noteId, digestOfUpload(await readFile(file)))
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
      const body = answer.code === 0 ? readAnswer(answer.response) : {}
      if (body.code !== undefined && body.code !== 200) await pushJournal.settled(noteId)
      if (body.code === 200 && edit) await this.service.markEditSent(noteId, edit)
      return { answer, body }
    })
  }

  /** The id hand-over after a first upload. A note that the user deleted meanwhile is deleted in the cloud too. */
  private async takeCloudId(ticket: PushTicket, data: StoredUpload): Promise<string> {
    const oldId = ticket.record.noteId
    const newId = data['noteSN']
    if (typeof newId !== 'string' || !newId) throw new Error('the cloud gave no id')
    const times = journalTimes(data, ticket.record)
    await pushJournal.answered({ noteId: oldId, newId, ...times })
    if (!NoteListDao.getInstance().selectOne(oldId)) {
      await this.doRemoteDelete(await listDeletedNote(newId, this.type, times))
      return newId
    }
    await handOver(oldId, newId)
    await this.afterFirstUpload(newId)
    await this.notes.finishPush(ticket, timesOf(data))
    return newId
  }

  private async moveInCloud(
    noteId: string,
    move: (userId: string, noteIds: string) => Promise<{ data: { code?: number } }>,
  ) {
    const ticket = await this.takeUp(noteId, WITHOUT_CONTENT)
    const { data: answer } = await move(this.userId, JSON.stringify([noteId]))
    if (answer.code !== 200) return ResultUtils.error(RESULT_CODE.NETWORK_ERROR, { noteId })
    if (ticket) await this.notes.finishPush(ticket, { updateTime: Date.now() })
    return ResultUtils.success({ noteId })
  }

  /** The cloud's note, or undefined when it cannot be had now; the failure is counted and logged. */
  private async fetchDetail(noteId: string) {
    const { isExceeded, count } = this.verifyDownNote(noteId)
    if (isExceeded) return undefined
    try {
      const { data: answer } = await this.api.getNoteDetail(noteId)
      const detail: CloudNoteDetail | undefined = answer.data
      if (answer.code === 200 && detail) {
        const fields = cloudFields(detail)
        const folder = DirService.getInstance()
          .getDirMap()
          .get(fields.dir ?? '0')
        return { detail, fields: folder === undefined ? fields : { ...fields, dirName: folder } }
      }
      this.setDownNote(noteId, count + 1)
      LOG_ERR('获取笔记详情失败', noteId, answer.code)
    } catch (error) {
      this.pullBroke(noteId, error)
    }
    return undefined
  }

  /** The content of a note that is about to be replaced goes where `giveUpFor` says. */
  private async moveApart(noteId: string): Promise<void> {
    const own = this.ownNotes.get(noteId)
    const record = this.notes.getNoteByNoteId(noteId)
    const bits = record?.localActionV2 ?? 0
    if (!own || !record || bits & NOTE_ACTION_V2.DELETE) return
    if (!bits && this.notes.getNoteByNoteId(own.noteId)) return
    await keepAsOwnNote(record, this.service, bits ? own : { ...own, localActionV2: NOTE_ACTION_V2.DEFAULT })
    await this.notes.updateNote({ noteId, localActionV2: NOTE_ACTION_V2.DEFAULT })
    // Before the other content is written: after a crash it must not pass for what was written here.
    await flushStores()
  }

  private pullBroke(noteId: string, error: unknown): Result {
    LOG_ERR('获取笔记详情失败', noteId, error)
    return ResultUtils.error()
  }

  /** What nobody else has seen is never replaced, nor what has gone up since the cloud's note was fetched. */
  private canReplace(noteId: string, fetched: Partial<NoteListRecord>): boolean {
    const { localActionV2, syntime, protime } = this.notes.getNoteByNoteId(noteId) ?? {}
    const isOlder = (time: unknown, known: unknown) => cloudTime(time) > 0 && cloudTime(time) < cloudTime(known)
    return !localActionV2 && !isOlder(fetched.syntime, syntime) && !isOlder(fetched.protime, protime)
  }

  /** False when the note has been changed here meanwhile. */
  private replaceStored(noteId: string, detail: CloudNoteDetail, fields: Partial<NoteListRecord>): Promise<boolean> {
    return inNoteQueue(noteId, async () => {
      const pending = () => this.notes.getNoteByNoteId(noteId)?.localActionV2
      await this.moveApart(noteId)
      if (!this.canReplace(noteId, fields)) return false
      const thumbInfo = await this.service.downloadJson(detail, noteId)
      const { syntime, summary, version } = fields
      // A name or folder may have been set while the content was written: those stay, and wait for their push.
      const accepted = pending()
        ? {
            ...(syntime ? { syntime } : {}),
            ...(summary === undefined ? {} : { summary }),
            ...(version ? { version } : {}),
          }
        : { ...fields, localActionV2: NOTE_ACTION_V2.DEFAULT }
      await this.notes.updateNote({ ...accepted, noteId, thumbInfo })
      return true
    })
  }
}

/** Lists a note as deleted, so that its deletion reaches the cloud however often that fails. */
export async function listDeletedNote(
  noteId: string,
  type: string,
  times: { syntime: number; protime: number },
): Promise<StoredNote> {
  const record = { noteId, type, ...times, isDel: 1, appDel: 1, localActionV2: NOTE_ACTION_V2.DELETE }
  await NoteListDao.getInstance().insertNoteList(record)
  return record
}

export const digestOfUpload = (content: Uint8Array | string): string =>
  createHash('sha256').update(content).digest('hex')

const storedUpload = (data: unknown): StoredUpload => (typeof data === 'object' && data !== null ? { ...data } : {})

/** The cloud kept another text under the note's id and stored this one as a note of its own. */
export const isCopy = (data: StoredUpload, sentId: string): boolean =>
  data['oldNoteSN'] === sentId && !!data['noteSN'] && data['noteSN'] !== sentId

/** The cloud times of an answer that are worth storing. */
export function timesOf(data: StoredUpload): { syntime?: number; protime?: number } {
  const [syntime, protime] = [cloudTime(data['syntime']), cloudTime(data['protime'])]
  return { ...(syntime ? { syntime } : {}), ...(protime > 0 ? { protime } : {}) }
}

const journalTimes = (data: StoredUpload, { syntime = 0, protime = 0 }: StoredNote) => ({
  syntime,
  protime,
  ...timesOf(data),
})

function setCount(counts: Map<string, number>, noteId: string, count = 0): void {
  if (count) counts.set(noteId, count)
  else counts.delete(noteId)
}
