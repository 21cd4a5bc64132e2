import { existsSync } from 'node:fs'
import { readFile, rm } from 'node:fs/promises'
import { extname } from 'node:path'
import { NOTE_TYPE } from '../../../../../base/constants.ts'
import { formatRecordNote } from '../../../../../base/format-record-note.ts'
import { fieldsOf } from '../../../../../base/is_record.ts'
import {
  RECORD_TRANSCRIPT_HISTORY_ADAPTER_ID,
  RECORD_TRANSCRIPT_HISTORY_PAYLOAD_SCHEMA_VERSION,
} from '../../../../../base/model/note_history_model.ts'
import type { StoredNote, ThumbInfo } from '../../../../../base/model/note_model.ts'
import { removeLeftover, renameWhenFree, writeWholeFile } from '../../../../../base/node/whole_file.ts'
import { isBareName } from '../../../../../base/outside_names.ts'
import { parseJson } from '../../../../../base/read_values.ts'
import type { Result } from '../../../../../base/result.ts'
import { getUrlParamsString } from '../../../../../base/utils/string_utils.ts'
import { LOG_ERR, LOG_INF, LOG_WRN } from '../../../../platform/logging/core_log.ts'
import { emitNoteChanged } from '../../events/note_changed.ts'
import { NoteDao } from '../../repo/note_dao.ts'
import { RecordNoteService } from '../../service/record_note_service.ts'
import { isdownloadMarked, removedownloadMarked } from '../../shared/download_mark.ts'
import { noteHooks } from '../../shared/note_hooks.ts'
import { isLocalId } from '../../shared/note_id_map.ts'
import { inNoteQueue } from '../../shared/note_queue.ts'
import { requestStructuredHistoryRendererCapture } from '../../shared/renderer_capture.ts'
import type { NoteUpload, NoteUploadAnswer } from '../note_api.ts'
import { type PlannedDownload, fetchFiles, makeResourceFolder } from './download_plan.ts'
import { NoteDownloadHelper } from './note_download_helper.ts'
import { removeRecording, renewRecording } from './part_list.ts'
import { type DraftLevel, SyncNoteHelper } from './sync_note_helper.ts'
import { hasSameWords, lacksBlanks, movePunctuation } from './transcript_punctuation.ts'

/** What this sync reads of a recording; any of it may be missing. */
interface RecordContent {
  readonly reqId?: string
  readonly text?: { readonly onlineTransferTextPath?: string }
  readonly audio?: { readonly audioPath?: string }
  readonly record?: { readonly pageList?: readonly RecordPage[] }
  readonly summaryContent?: { readonly aiMapData?: readonly { readonly content?: unknown }[] }
}

interface RecordPage {
  readonly pngPath?: string
  readonly imageList?: readonly { readonly imagePath?: string }[]
}

/** A transcript that stands in the content itself, as a file for the pages. */
const INLINE_TRANSCRIPT = 'transfer.txt'

/** Recordings: the notebook makes them, the desktop edits transcript and list fields. */
export class SyncRecordNoteHelper extends SyncNoteHelper {
  private static instance?: SyncRecordNoteHelper

  static getInstance(): SyncRecordNoteHelper {
    return (this.instance ??= new SyncRecordNoteHelper())
  }

  readonly type = NOTE_TYPE.RECORD
  readonly service = RecordNoteService.getInstance()
  protected readonly texts = {
    create: '写作笔记不支持创建',
    createBroke: '写作笔记不支持创建',
    updateRefused: '上传记录笔记失败',
    update: '上传记录笔记',
    updateBroke: '上传记录笔记失败',
  }

  /** A pull replaces the transcript, which the user may have edited. */
  override async protectBeforeRemoteOverwrite(noteId: string): Promise<boolean> {
    const { capture } = noteHooks
    if (!capture || this.notes.getNoteByNoteId(noteId)?.type !== NOTE_TYPE.RECORD) return true
    try {
      const { active, captured } = await requestStructuredHistoryRendererCapture(noteId)
      if (active) {
        if (!captured) LOG_WRN('同步覆盖前记录转写历史保护失败，继续远端覆盖', noteId)
        return true
      }
      const name = (await this.contentOf(noteId))?.text?.onlineTransferTextPath
      const path = isBareName(name) ? pathOf(noteId, name) : ''
      const transcript: unknown = existsSync(path) ? JSON.parse(await readFile(path, 'utf8')) : undefined
      if (!Array.isArray(transcript) || !transcript.length) return true
      await capture({
        accountId: this.userId,
        noteId,
        noteType: this.type,
        adapterId: RECORD_TRANSCRIPT_HISTORY_ADAPTER_ID,
        payloadSchemaVersion: RECORD_TRANSCRIPT_HISTORY_PAYLOAD_SCHEMA_VERSION,
        reason: 'pre-sync',
        payload: { transcript: transcript as unknown[] },
      })
    } catch (error) {
      LOG_ERR('同步覆盖前建立记录转写恢复点失败，继续远端覆盖', noteId, error)
    }
    return true
  }

  async doMakeDraft(noteId: string): Promise<ThumbInfo> {
    return { audioDuration: formatRecordNote(await this.contentOf(noteId)).audioDuration }
  }

  async downloadAttachments(noteId: string, draft: DraftLevel = 0): Promise<boolean> {
    try {
      const content = await this.contentOf(noteId)
      if (!content) return true
      await makeResourceFolder(noteId)
      // Pages show the quick look when it comes; the note is complete without it.
      if (content.reqId) void new NoteDownloadHelper(noteId).downloadAiModule(noteId, content.reqId, 'quickLook')
      const [hasFiles, hasTranscript] = await Promise.all([
        fetchFiles(noteId, filesOf(noteId, content, draft)),
        this.fetchTranscript(noteId, content.text?.onlineTransferTextPath),
      ])
      return hasFiles && hasTranscript && draft !== 1
    } catch (error) {
      LOG_ERR('记录笔记下载异常', noteId, error)
      return false
    }
  }

  /** Fetches a transcript anew that an earlier version has stored without its blanks. False: to be tried again. */
  async restoreBlanks(noteId: string): Promise<boolean> {
    const name = (await this.contentOf(noteId))?.text?.onlineTransferTextPath
    if (!isBareName(name) || extname(name) !== '.txt') return true
    const path = pathOf(noteId, name)
    const isWanted = async () =>
      lacksBlanks(await readSegments(path)) && !(await this.service.getUnsentFiles(noteId)).has(name)
    if (!(await isWanted())) return true
    // Its page would save the words that it has read before.
    if ((await requestStructuredHistoryRendererCapture(noteId)).active) return false
    const files = new NoteDownloadHelper(noteId)
    const raw = `${path}.anew`
    if (!(await files.downloadAttach('attachment', name, raw))) return files.gone.has(name)
    await inNoteQueue(noteId, async () => {
      const segments = movePunctuation(await readSegments(raw))
      const isSame = hasSameWords(segments, await readSegments(path))
      if (isSame && (await isWanted())) await writeWholeFile(path, JSON.stringify(segments))
      await removeLeftover(raw)
    })
    emitNoteChanged({ noteId, kind: 'synced', source: 'sync' })
    return true
  }

  /** Sound and pictures go, as far as the cloud has them. */
  async cleanAttachments(noteId: string): Promise<boolean> {
    if (!isdownloadMarked(noteId)) return false
    const content = await this.contentOf(noteId)
    const recording = content?.audio?.audioPath
    if (!recording) return false
    const unsent = await this.service.getUnsentFiles(noteId)
    const pictures = picturesOf(noteId, content).filter(isBareName)
    const unneeded = pictures.filter((name) => !unsent.has(name))
    await Promise.all([
      isBareName(recording) && !unsent.has(recording) && removeRecording(pathOf(noteId, recording)),
      ...unneeded.map((name) => rm(pathOf(noteId, name), { force: true })),
    ])
    LOG_INF('清除记录缓存', noteId)
    await removedownloadMarked(noteId)
    return true
  }

  /** Whether the sound can be played, only the page knows; it says so of nothing else. */
  override async renewDamagedFiles(noteId: string): Promise<void> {
    const { audio, text } = (await this.contentOf(noteId)) ?? {}
    const unsent = await this.service.getUnsentFiles(noteId)
    const [sound, transcript] = [audio?.audioPath, text?.onlineTransferTextPath].map((name) =>
      isBareName(name) && !unsent.has(name) ? pathOf(noteId, name) : '',
    )
    if (sound && existsSync(sound)) await renewRecording(sound)
    if (transcript && !(await readSegments(transcript)).length) await rm(transcript, { force: true })
  }

  protected uploadContent(note: NoteUpload): Promise<NoteUploadAnswer> {
    return this.api.uploadRecordFile(note)
  }

  protected override uploadFields({ wavTime = 0 }: StoredNote): Partial<NoteUpload> {
    return { wavTime }
  }

  protected override async uploadFilesFirst(noteId: string): Promise<boolean> {
    const isUploaded = await super.uploadFilesFirst(noteId)
    if (!isUploaded) LOG_WRN('记录笔记上传中止于附件阶段', noteId, { stage: 'uploadChanges' })
    return isUploaded
  }

  /** Only a conflict copy is uploaded as a new note. */
  protected override doRemoteCreate(record: StoredNote): Promise<Result> {
    if (record.oldNoteId && isLocalId(record.noteId)) return super.doRemoteCreate(record)
    return Promise.reject(new Error(`写作笔记不支持创建${record.noteId}`))
  }

  private async contentOf(noteId: string): Promise<RecordContent | undefined> {
    return ((await this.service.getNoteDetailById(noteId))?.content ?? undefined) as RecordContent | undefined
  }

  /** The transcript's file, or the transcript itself. */
  private async fetchTranscript(noteId: string, transcript: unknown): Promise<boolean> {
    if (typeof transcript !== 'string' || !transcript) return true
    if (extname(transcript) !== '.txt') {
      await writeWholeFile(pathOf(noteId, INLINE_TRANSCRIPT), transcript)
      return true
    }
    if (!isBareName(transcript)) return true
    const path = pathOf(noteId, transcript)
    if (existsSync(path)) return true
    const raw = `${path}.raw`
    if (!(await new NoteDownloadHelper(noteId).downloadAttach('attachment', transcript, raw))) return false
    return this.textPunctuation(raw, path)
  }

  /** Stores a downloaded transcript with its punctuation corrected. One that cannot be read stays as it is. */
  private async textPunctuation(raw: string, target: string): Promise<boolean> {
    try {
      const segments = JSON.parse(await readFile(raw, 'utf8')) as { content: string }[]
      await writeWholeFile(target, JSON.stringify(movePunctuation(segments)))
      await removeLeftover(raw)
      return true
    } catch (error) {
      // A pull and an opened note may fetch the transcript at the same time: then the other one has stored it.
      if (!existsSync(raw)) return existsSync(target)
      LOG_ERR('记录笔记下载异常', target, error)
      await renameWhenFree(raw, target)
      return false
    }
  }
}

function filesOf(noteId: string, content: RecordContent, draft: DraftLevel): PlannedDownload[] {
  const { audio, summaryContent } = content
  const recording = audio?.audioPath?.includes('http') ? '' : audio?.audioPath
  return [
    ...(summaryContent?.aiMapData ?? []).map((entry) => ({ directory: 'attachment' as const, name: entry.content })),
    ...(draft === 1 ? [] : [{ directory: 'shorthand' as const, name: recording, how: 'grow' as const }]),
    ...picturesOf(noteId, content).map((name) => ({
      directory: 'image' as const,
      name,
      how: draft ? ('look' as const) : ('fetch' as const),
    })),
  ]
}

/** The stored names of the pages and of the pictures taken during the recording. */
function picturesOf(noteId: string, { record }: RecordContent): (string | undefined)[] {
  return (record?.pageList ?? []).flatMap(({ pngPath, imageList = [] }) => {
    if (!pngPath) LOG_INF('记录笔记图片', pngPath, '不存在', noteId)
    const page = pngPath?.includes('http') ? getUrlParamsString(pngPath, 'fileid') : pngPath
    return [page, ...imageList.map((picture) => picture.imagePath)]
  })
}

/** No segments for a file that is missing or holds none. */
async function readSegments(path: string): Promise<{ readonly content: string }[]> {
  const segments = parseJson(await readFile(path, 'utf8').catch(() => ''))
  return Array.isArray(segments) && segments.every((one) => typeof fieldsOf(one)['content'] === 'string')
    ? segments
    : []
}

const pathOf = (noteId: string, name: string): string => NoteDao.getInstance().resourcePath(noteId, name)
