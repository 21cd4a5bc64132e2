import { existsSync } from 'node:fs'
import { readFile, rm } from 'node:fs/promises'
import { NOTE_TYPE } from '../../../../../base/constants.ts'
import {
  MIND_NOTE_HISTORY_ADAPTER_ID,
  MIND_NOTE_HISTORY_PAYLOAD_SCHEMA_VERSION,
} from '../../../../../base/model/note_history_model.ts'
import type { MindNoteContent, ThumbInfo } from '../../../../../base/model/note_model.ts'
import { isBareName } from '../../../../../base/outside_names.ts'
import { LOG_ERR, LOG_INF, LOG_WRN } from '../../../../platform/logging/core_log.ts'
import { NoteDao } from '../../repo/note_dao.ts'
import { MindNoteService } from '../../service/mind_note_service.ts'
import { removedownloadMarked } from '../../shared/download_mark.ts'
import { noteHooks } from '../../shared/note_hooks.ts'
import { requestStructuredHistoryRendererCapture } from '../../shared/renderer_capture.ts'
import type { NoteUpload, NoteUploadAnswer } from '../note_api.ts'
import { fetchFiles } from './download_plan.ts'
import { SyncNoteHelper } from './sync_note_helper.ts'

const MAP = 'mind_map.json'
const THUMBNAIL = 'thumbnail.jpeg'

/** Mind map notes: the map and its thumbnail are files, the content names them. */
export class SyncMindNoteHelper extends SyncNoteHelper {
  private static instance?: SyncMindNoteHelper

  static getInstance(): SyncMindNoteHelper {
    return (this.instance ??= new SyncMindNoteHelper())
  }

  readonly type = NOTE_TYPE.MIND
  readonly service = MindNoteService.getInstance()
  protected readonly texts = {
    create: '上传思维导图笔记失败',
    createBroke: '上传思维导图笔记失败2',
    updateRefused: '上传思维导图笔记失败',
    update: '上传思维导图笔记',
    updateBroke: '上传更新思维导图笔记失败',
  }

  override async protectBeforeRemoteOverwrite(noteId: string): Promise<boolean> {
    const record = this.notes.getNoteByNoteId(noteId)
    const { capture } = noteHooks
    if (!capture || record?.type !== NOTE_TYPE.MIND) return true
    try {
      const { active, captured } = await requestStructuredHistoryRendererCapture(noteId)
      if (active) {
        if (!captured) LOG_WRN('同步覆盖前思维导图历史保护失败，继续远端覆盖', noteId)
        return true
      }
      const path = this.pathOf(noteId, (await this.filesOf(noteId))[MAP])
      if (!path || !existsSync(path)) {
        LOG_WRN('同步覆盖前无法读取思维导图持久化内容，继续远端覆盖', noteId)
        return true
      }
      const payload = { title: record.noteName ?? '', mindData: JSON.parse(await readFile(path, 'utf8')) as unknown }
      await capture({
        accountId: this.userId,
        noteId,
        noteType: this.type,
        adapterId: MIND_NOTE_HISTORY_ADAPTER_ID,
        payloadSchemaVersion: MIND_NOTE_HISTORY_PAYLOAD_SCHEMA_VERSION,
        reason: 'pre-sync',
        payload,
      })
    } catch (error) {
      LOG_ERR('同步覆盖前建立思维导图恢复点失败，继续远端覆盖', noteId, error)
    }
    return true
  }

  async doMakeDraft(noteId: string): Promise<ThumbInfo> {
    const mindThumbnail = (await this.filesOf(noteId))[THUMBNAIL]
    return mindThumbnail ? { mindThumbnail } : {}
  }

  async downloadAttachments(noteId: string): Promise<boolean> {
    try {
      if (!(await this.service.getNoteDetailById(noteId))) throw new Error('the note has no content')
      const files = await this.filesOf(noteId)
      return await fetchFiles(noteId, [
        { directory: 'attachment', name: files[MAP] },
        { directory: 'image', name: files[THUMBNAIL] },
      ])
    } catch (error) {
      LOG_ERR('思维导图笔记下载异常', noteId, error)
      return false
    }
  }

  /** A map that the cloud does not have yet stays, and so does the thumbnail, which the list shows. */
  async cleanAttachments(noteId: string): Promise<boolean> {
    const map = (await this.filesOf(noteId))[MAP]
    const path = this.pathOf(noteId, map)
    if (!path) return false
    const waiting = await this.service.getAllAttachChanges(noteId)
    if (!waiting.some((change) => change.fid === map)) await rm(path, { force: true })
    LOG_INF('清除思维导图缓存', noteId)
    await removedownloadMarked(noteId)
    return noteId !== ''
  }

  protected uploadContent(note: NoteUpload): Promise<NoteUploadAnswer> {
    return this.api.uploadMindNoteFile(note)
  }

  private async filesOf(noteId: string): Promise<Record<string, string | undefined>> {
    const content = (await this.service.getNoteDetailById(noteId))?.content as Partial<MindNoteContent> | undefined
    return content?.src ?? {}
  }

  private pathOf(noteId: string, name: string | undefined): string | undefined {
    return isBareName(name) ? NoteDao.getInstance().resourcePath(noteId, name) : undefined
  }
}
