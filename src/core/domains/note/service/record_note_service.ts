import { extname } from 'node:path'
import { formatRecordNote } from '../../../../base/format-record-note.ts'
import { type NimbleRecord, nimbleRecord2Local } from '../../../../base/model/nimble_model.ts'
import type { NoteJson, ThumbInfo } from '../../../../base/model/note_model.ts'
import { isBareName } from '../../../../base/outside_names.ts'
import { LOG_INF, LOG_WRN } from '../../../platform/logging/core_log.ts'
import { NimbleDao } from '../repo/nimble_dao.ts'
import { getRealId } from '../shared/note_id_map.ts'
import { type CloudNoteDetail, NoteService, type StoredResource, contentOf } from './note_service.ts'

interface RecordContent {
  readonly text?: { readonly onlineTransferTextPath?: string }
  readonly reqId?: string
}

/** Recordings of the notebook, with their transcripts and pages. */
export class RecordNoteService extends NoteService {
  private static instance?: RecordNoteService

  static getInstance(): RecordNoteService {
    return (this.instance ??= new RecordNoteService())
  }

  /** Keeps the overview that the assistant's task `reqId` has made of the recording. */
  async updateNoteQuickLook(noteId: string, reqId: string, quickLook: unknown): Promise<unknown> {
    const id = getRealId(noteId)
    if (!(await this.getNoteDetailById(id))) throw new Error(`笔记内容不存在 ${id}`)
    await this.noteDao.saveNoteQuickLook(id, quickLook)
    await this.editNote(id, (stored) => {
      if (!stored) throw new Error(`笔记内容不存在 ${id}`)
      return { ...stored, content: { ...(stored.content as RecordContent), reqId } }
    })
    LOG_INF('保存章节速览成功', id, reqId)
    return quickLook
  }

  getNoteQuickLookById(noteId: string): Promise<unknown> {
    return this.noteDao.getNoteQuickLook(getRealId(noteId))
  }

  async getNimblesInNote(noteId: string): Promise<NimbleRecord[]> {
    const id = getRealId(noteId)
    const content = (await this.noteDao.getNoteJson(id, false))?.content
    if (!content) {
      LOG_WRN('[note] no content to find marks in', id)
      return []
    }
    return (formatRecordNote(content, true).nimbles ?? []).map((item) => nimbleRecord2Local(item, id))
  }

  /** Stores a new version of the transcript, and with it what the list says of the note. */
  async updateTransferText(noteId: string, text: string, summary?: string): Promise<StoredResource> {
    let file: StoredResource = { code: 1 }
    const updateTime = await this.saveFiles(
      noteId,
      async (stored, replace) => {
        const content = stored.content as RecordContent
        // Short transcripts may stand in the content itself.
        const path = content.text?.onlineTransferTextPath
        const former = isBareName(path) && extname(path) === '.txt' ? path : ''
        const created = this.notes.getNoteByNoteId(noteId)?.createTime
        file = await this.addChange(noteId, former, text, created)
        if (file.code !== 0) return undefined
        replace(former, file.name)
        return { ...stored, content: { ...content, text: { ...content.text, onlineTransferTextPath: file.name } } }
      },
      () => (summary === undefined ? undefined : { summary }),
    )
    return updateTime === undefined ? { code: 1 } : file
  }

  protected override async beforeDownloadNoteJson(
    detail: CloudNoteDetail,
    noteId: string,
  ): Promise<{ noteJson: NoteJson; thumbInfo: ThumbInfo }> {
    const { audioDuration, nimbles = [] } = formatRecordNote(contentOf(detail), true)
    await NimbleDao.getInstance().replaceInNote(
      noteId,
      nimbles.map((item) => nimbleRecord2Local(item, noteId)),
    )
    return { noteJson: detail as unknown as NoteJson, thumbInfo: { audioDuration } }
  }
}
