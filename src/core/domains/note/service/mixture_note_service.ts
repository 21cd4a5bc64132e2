import { extractMixtureNimblesFromContent } from '../../../../base/model/nimble_model.ts'
import type { NoteJson, ThumbInfo } from '../../../../base/model/note_model.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import { NimbleDao } from '../repo/nimble_dao.ts'
import { type CloudNoteDetail, NoteService, contentOf } from './note_service.ts'

/** Notes of pages that combine text, handwriting and sound. */
export class MixtureNoteService extends NoteService {
  private static instance?: MixtureNoteService

  static getInstance(): MixtureNoteService {
    return (this.instance ??= new MixtureNoteService())
  }

  protected override async beforeDownloadNoteJson(
    detail: CloudNoteDetail,
    noteId: string,
  ): Promise<{ noteJson: NoteJson; thumbInfo: ThumbInfo }> {
    const here = await this.noteDao.getNoteJson(noteId, false).catch(() => null)
    let thumbnail = firstThumbnail(here?.content)
    try {
      const content = contentOf(detail)
      thumbnail = firstThumbnail(content) ?? thumbnail
      await NimbleDao.getInstance().replaceInNote(noteId, extractMixtureNimblesFromContent(content, noteId))
    } catch (error) {
      LOG_ERR('融合笔记关注星解析失败', noteId, error)
    }
    return { noteJson: detail as unknown as NoteJson, thumbInfo: thumbnail ? { thumbnail } : {} }
  }
}

/** The stored name of the first page picture that there is. */
function firstThumbnail(content: unknown): string | undefined {
  const { pages } = (content ?? {}) as { pages?: { src?: Record<string, string> }[] }
  return pages?.map((page) => page.src?.['thumbnail.jpeg']).find(Boolean)
}
