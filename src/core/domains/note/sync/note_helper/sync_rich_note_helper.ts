import { rm } from 'node:fs/promises'
import { NOTE_ACTION_V2, NOTE_TYPE } from '../../../../../base/constants.ts'
import { isRichNoteHistoryEnabled } from '../../../../../base/feature_flags/rich_note_history.ts'
import { ipcServer } from '../../../../../base/ipc/ipc_server.ts'
import type { NoteJson, RichAttachment, StoredNote, ThumbInfo } from '../../../../../base/model/note_model.ts'
import { isBareName } from '../../../../../base/outside_names.ts'
import { type Result, RESULT_CODE, ResultUtils } from '../../../../../base/result.ts'
import { summaryHtml } from '../../../../../base/utils/string_utils.ts'
import { textOf } from '../../../../../base/read_values.ts'
import { flushStores } from '../../../../platform/dao/stored_state.ts'
import { LOG_ERR, LOG_INF, LOG_WRN } from '../../../../platform/logging/core_log.ts'
import { protectRichNoteBeforeRemoteOverwrite } from '../../history/pre_sync_guard.ts'
import { NoteDao } from '../../repo/note_dao.ts'
import type { PushTicket } from '../../repo/note_list_dao.ts'
import { RichNoteService } from '../../service/rich_note_service.ts'
import { removedownloadMarked } from '../../shared/download_mark.ts'
import { noteHooks } from '../../shared/note_hooks.ts'
import { requestStructuredHistoryRendererCapture } from '../../shared/renderer_capture.ts'
import { textPayload, textVersion } from '../../shared/text_version.ts'
import { cloudFields } from '../cloud_fields.ts'
import { type NoteUpload, type NoteUploadAnswer } from '../note_api.ts'
import { pushJournal } from '../push_journal.ts'
import { nameOfCopy } from './conflict_copy.ts'
import { fetchFiles } from './download_plan.ts'
import { fetchProperties, textOnly } from './property_push.ts'
import { NoteUploadHelper } from './note_upload_helper.ts'
import { type DraftLevel, SyncNoteHelper } from './sync_note_helper.ts'
import { isCopy, type StoredUpload, timesOf } from './upload_answer.ts'

/** Text notes: one file with the whole note, and its pictures one by one after it. */
export class SyncRichNoteHelper extends SyncNoteHelper {
  private static instance?: SyncRichNoteHelper

  static getInstance(): SyncRichNoteHelper {
    return (this.instance ??= new SyncRichNoteHelper())
  }

  readonly type = NOTE_TYPE.RICH
  /** The cloud's code for a note that is larger than it accepts. */
  readonly overSizeCode = 610102
  readonly service = RichNoteService.getInstance()
  protected override readonly isKeptByCloud = true
  protected readonly texts = {
    create: '上传笔记失败',
    createBroke: '上传笔记失败2',
    updateRefused: '上传小笔记失败',
    update: '上传小笔记',
    updateBroke: '上传文字笔记失败',
  }

  override async protectBeforeRemoteOverwrite(noteId: string): Promise<boolean> {
    const record = this.notes.getNoteByNoteId(noteId)
    const { capture } = noteHooks
    if (!capture || record?.type !== NOTE_TYPE.RICH) return true
    return protectRichNoteBeforeRemoteOverwrite({
      enabled: isRichNoteHistoryEnabled(),
      requestRendererCapture: () => requestStructuredHistoryRendererCapture(noteId),
      readPersistedPayload: async () => {
        const stored = await this.service.getNoteDetailById(noteId)
        return stored ? textPayload(record, stored) : undefined
      },
      capturePersistedPayload: (payload) => capture(textVersion(this.userId, noteId, 'pre-sync', payload)),
      reportFailure: (error) => LOG_ERR('同步覆盖前建立文字笔记恢复点失败，继续远端覆盖', noteId, error.message),
    })
  }

  /** Sends the pictures that the cloud does not have yet; while one fails, the note's record says so. */
  async uploadImageToServer(noteId: string): Promise<void> {
    const attachments = (await this.service.getNoteDetailById(noteId))?.attachments
    if (!attachments) LOG_WRN(`笔记详情不存在或无附件，跳过上传: ${noteId}`)
    const files = new NoteUploadHelper()
    let hasFailed = false
    for (const { objectName, fileSize, uploaded } of attachments ?? []) {
      if (uploaded) continue
      const result = await files.uploadAttach(noteId, 'image', objectName, fileSize)
      if (ResultUtils.isSuccess(result)) await this.service.updateImageStatus(noteId, objectName, true)
      // A file that is gone can never go up.
      else if (result.code !== RESULT_CODE.FILE_ERROR) hasFailed = true
    }
    const record = this.notes.getNoteByNoteId(noteId)
    if (record && hasFailed !== !!record.hasUnsentPictures)
      await this.notes.updateNote({ noteId: record.noteId, hasUnsentPictures: hasFailed || undefined })
  }

  async doMakeDraft(noteId: string): Promise<ThumbInfo> {
    const html = textOf((await this.service.getNoteDetailById(noteId))?.html)
    return { summaryHtml: this.service.replaceImg(summaryHtml(html), noteId) }
  }

  /** Pictures come with a full download only. */
  async downloadAttachments(noteId: string, draft: DraftLevel = 0): Promise<boolean> {
    if (draft) return false
    try {
      const note = await this.service.getNoteDetailById(noteId)
      return await this.downloadImageFromServer(note?.attachments, noteId, pagesOf(note))
    } catch (error) {
      LOG_ERR('文字笔记下载异常', noteId, error)
      return false
    }
  }

  downloadImageFromServer(
    attachments: readonly RichAttachment[] | undefined,
    noteId: string,
    pages: readonly RichPage[] | undefined,
  ): Promise<boolean> {
    const names = [...(attachments ?? []).map((one) => one.objectName), ...(pages ?? []).map((page) => page.path)]
    return fetchFiles(
      noteId,
      names.map((name) => ({ directory: 'image', name })),
    )
  }

  /** Pictures that the cloud does not have stay. */
  async cleanAttachments(noteId: string): Promise<boolean> {
    const note = await this.service.getNoteDetailById(noteId)
    const pages = pagesOf(note)
    if (!note?.attachments && !pages) return false
    const uploaded = (note?.attachments ?? []).filter((one) => one.uploaded).map((one) => one.objectName)
    const waiting = new Set((await this.service.getAllAttachChanges(noteId)).map((change) => change.fid))
    const names = [...uploaded, ...(pages ?? []).map((page) => page.path)]
    const unneeded = names.filter((name): name is string => isBareName(name) && !waiting.has(name))
    await Promise.all(unneeded.map((name) => rm(NoteDao.getInstance().resourcePath(noteId, name), { force: true })))
    LOG_INF('清除小笔记缓存', noteId)
    await removedownloadMarked(noteId)
    return noteId !== ''
  }

  protected uploadContent(note: NoteUpload): Promise<NoteUploadAnswer> {
    return this.api.uploadSmallNote(note)
  }

  protected override uploadFilesFirst(): Promise<boolean> {
    return Promise.resolve(true)
  }

  protected override genUploadFile(record: StoredNote): Promise<string> {
    return this.service.genRichContentJson(record)
  }

  protected override uploadFields({ oldNoteId }: StoredNote, isFirst: boolean): Partial<NoteUpload> {
    return isFirst && oldNoteId ? { oldNoteId } : {}
  }

  protected override afterFirstUpload(noteId: string): Promise<void> {
    return this.uploadImageToServer(noteId)
  }

  /** Every push is another chance for pictures that are not in the cloud yet. */
  protected override async doRemoteUpdateProp(record: StoredNote): Promise<Result> {
    await this.uploadImageToServer(record.noteId).catch((error: unknown) =>
      LOG_ERR('[note_sync] pictures not sent', record.noteId, error),
    )
    return super.doRemoteUpdateProp(record)
  }

  protected override async onUpdateStored(ticket: PushTicket, data: StoredUpload): Promise<number> {
    const { noteId } = ticket.record
    await this.uploadImageToServer(noteId)
    if (isCopy(data, noteId)) {
      await this.notes.finishPush(textOnly(ticket))
      await this.keepBoth(noteId, textOf(data['noteSN']), data)
    } else await this.notes.finishPush(ticket, timesOf(data))
    return 200
  }

  protected override refusedUpdate(noteId: string, code: number | undefined, answer: NoteUploadAnswer): Result {
    if (code === this.overSizeCode) LOG_ERR('笔记大小超出限制', noteId, answer.response)
    return ResultUtils.success(code)
  }

  /**
   * Another device has changed the note since this one last saw it, and the cloud stored the upload as a note of its
   * own: the note takes the other text, the new note holds this one and what has been written on since.
   */
  async keepBoth(noteId: string, newId: string, data: StoredUpload): Promise<void> {
    // It may have got another name while it went up.
    const record = this.notes.getNoteByNoteId(noteId)
    const { dir = '0', dirName = '默认', isTop = 0, topTime = 0, syntime = 0, isDel = 0 } = record ?? {}
    LOG_INF('冲突笔记更新', noteId, newId)
    // Flushed before the pulled text is written, or after a crash it would be mistaken for the uploaded one.
    await flushStores()
    await pushJournal.settled(noteId)
    const entry = { noteId, type: this.type, dir, dirName, isTop, topTime, syntime, isDel }
    const isChanged = () => !!this.notes.getNoteByNoteId(newId)?.localActionV2
    const conflictCopy = { noteId: newId, syntime: 0, protime: 0, ...timesOf(data), localActionV2: WRITTEN_ON }
    await this.pullOverConflict(entry, isChanged() ? undefined : conflictCopy)
    const copy = { ...data, type: this.type, noteId: newId, oldNoteId: noteId }
    const kept = this.notes.getNoteByNoteId(newId)
    // A page with a draft waits for the conflict copy; fetching what is here already would take too long.
    if (kept) this.tellCreated(newId, ResultUtils.success({ ...kept, resourcesReady: false }))
    else await this.createByRemote(copy)
    // What it was called while the other text came has gone into the copy, too.
    const original = kept?.noteName ?? record?.noteName
    const noteName = (await nameGivenElsewhere(newId, record?.noteName)) || nameOfCopy(newId, original)
    await this.notes.updateNoteProp({ noteId: newId, noteName })
    ipcServer.send('sync_clash', { ...copy, noteName })
    const changed = this.notes.getNoteByNoteId(newId)
    if (!changed) return
    const isWrittenOn = (changed.localActionV2 ?? 0) & NOTE_ACTION_V2.UPDATE
    await (isWrittenOn ? this.remoteUpdate(changed) : this.remoteUpdateProp(changed))
  }
}

/** Other devices can see and rename a copy before the computer that has caused it gives it a name. */
async function nameGivenElsewhere(copyId: string, original: string | undefined): Promise<string | undefined> {
  const detail = await fetchProperties(copyId).catch((error: unknown) => LOG_WRN('[note_sync] name of copy', error))
  const { noteName, protime = 0, syntime = 0 } = cloudFields(detail ?? {})
  return protime > syntime && noteName !== original ? noteName : undefined
}

const WRITTEN_ON = NOTE_ACTION_V2.UPDATE | NOTE_ACTION_V2.UPDATE_PROP

interface RichPage {
  /** The picture's name in the note's `res`. */
  readonly path?: unknown
}

const pagesOf = (note: NoteJson | null): RichPage[] | undefined =>
  Array.isArray(note?.pages) ? (note.pages as RichPage[]) : undefined
