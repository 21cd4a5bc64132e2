import { NOTE_TYPE } from '../../../../../base/constants.ts'
import type { StoredNote, ThumbInfo } from '../../../../../base/model/note_model.ts'
import { isBareName } from '../../../../../base/outside_names.ts'
import { LOG_ERR } from '../../../../platform/logging/core_log.ts'
import { NoteDao } from '../../repo/note_dao.ts'
import { MixtureNoteService } from '../../service/mixture_note_service.ts'
import { removedownloadMarked } from '../../shared/download_mark.ts'
import { isPictureName } from '../../shared/image_files.ts'
import type { NoteUpload, NoteUploadAnswer } from '../note_api.ts'
import { type PlannedDownload, fetchFiles } from './download_plan.ts'
import { NoteDownloadHelper } from './note_download_helper.ts'
import { type DraftLevel, SyncNoteHelper } from './sync_note_helper.ts'

/** Stored names by their roles. */
type Files = Readonly<Record<string, string | undefined>>

interface MixtureContent {
  readonly pages: readonly { readonly hwSrc?: Files; readonly src?: Files; readonly attachmentSrc?: Files }[]
  readonly audioSrc?: Files
  readonly noteSrc?: Files
}

/** Page notes that combine text, handwriting and sound, in files of their own. */
export class SyncMixtureNoteHelper extends SyncNoteHelper {
  private static instance?: SyncMixtureNoteHelper

  static getInstance(): SyncMixtureNoteHelper {
    return (this.instance ??= new SyncMixtureNoteHelper())
  }

  readonly type = NOTE_TYPE.MIXTURE
  readonly service = MixtureNoteService.getInstance()
  protected readonly texts = {
    create: '上传融合笔记失败',
    createBroke: '上传融合笔记失败2',
    updateRefused: '上传融合笔记失败',
    update: '上传融合笔记',
    updateBroke: '上传融合笔记失败',
  }

  async doMakeDraft(noteId: string): Promise<ThumbInfo> {
    const thumbnail = (await this.contentOf(noteId))?.pages[0]?.src?.['thumbnail.jpeg']
    return thumbnail ? { thumbnail } : {}
  }

  async downloadAttachments(noteId: string, draft: DraftLevel = 0): Promise<boolean> {
    let content: MixtureContent | undefined
    try {
      content = await this.contentOf(noteId)
      if (!content) return true
      return (await fetchFiles(noteId, filesOf(content, draft))) && draft !== 1
    } catch (error) {
      LOG_ERR('融合笔记下载异常', noteId, error)
      return false
    }
  }

  /** Every file stays; the next download only looks whether all are there. */
  async cleanAttachments(noteId: string): Promise<boolean> {
    await removedownloadMarked(noteId).catch(() => undefined) // a mark that stays does no harm
    return noteId !== ''
  }

  /** A page cannot play the recording. */
  override async downloadAudio(noteId: string): Promise<boolean> {
    try {
      const name = recordingOf(await this.contentOf(noteId))
      if (isBareName(name)) {
        const target = NoteDao.getInstance().resourcePath(noteId, name)
        return await new NoteDownloadHelper(noteId).downloadAttachAgain('shorthand', name, target)
      }
    } catch (error) {
      LOG_ERR('融合笔记下载异常', noteId, error)
    }
    return noteId !== ''
  }

  protected uploadContent(note: NoteUpload): Promise<NoteUploadAnswer> {
    return this.api.uploadMixNote(note)
  }

  protected override uploadFields({ wavTime = 0 }: StoredNote): Partial<NoteUpload> {
    return { wavTime, contentFlag: 1 }
  }

  private async contentOf(noteId: string): Promise<MixtureContent | undefined> {
    return ((await this.service.getNoteDetailById(noteId))?.content ?? undefined) as MixtureContent | undefined
  }
}

/** The recording may also be an address, which names no file. */
function recordingOf(content: MixtureContent | undefined): string | undefined {
  const name = content?.audioSrc?.['audio.opus']
  return name?.includes('http') ? undefined : name
}

const TILE = /_hw\.png$/

function filesOf(content: MixtureContent, draft: DraftLevel): PlannedDownload[] {
  const { pages, audioSrc, noteSrc } = content
  const text = (name: unknown): PlannedDownload => ({ directory: 'attachment', name })
  const image = (name: unknown): PlannedDownload => ({ directory: 'image', name })
  const first = pages.flatMap(({ hwSrc, src }) =>
    hwSrc ? [image(hwSrc['0_hw.png']), text(hwSrc['hw_total_trans.json']), text(src?.['page.bin'])] : [],
  )
  const small = [...first, text(audioSrc?.['audio.json']), text(audioSrc?.['contextId.txt'])]
  if (draft === 1) return small
  // Pages fetch these when they show them; without a connection they need them here.
  const shown = pages.flatMap(({ hwSrc = {}, src = {}, attachmentSrc = {} }) => [
    ...Object.keys(hwSrc)
      .filter((role) => TILE.test(role))
      .map((role) => hwSrc[role]),
    src['template.jpg'],
    src['thumbnail.jpeg'],
    ...Object.values(attachmentSrc),
  ])
  const extra = shown.map((name) => ({ ...(isPictureName(name ?? '') ? image(name) : text(name)), isExtra: true }))
  const recording: PlannedDownload = { directory: 'shorthand', name: recordingOf(content), how: 'grow' }
  return [...extra, ...small, text(noteSrc?.['note_ocr_regular.json']), recording]
}
