import { join } from 'node:path'
import { NOTE_TYPE } from '../../../../base/constants.ts'
import { fieldsOf } from '../../../../base/is_record.ts'
import type { MissingParts } from '../../../../base/note_export/export_messages.ts'
import { parseMixtureExportModules } from '../../../../base/note_export/mixture_export_modules.ts'
import { LOG_INF } from '../../../platform/logging/core_log.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { startThread } from '../../../platform/threads/start_thread.ts'
import { NoteListService } from '../service/note_list_service.ts'
import { inNoteQueue } from '../shared/note_queue.ts'
import { BaseExportHelper, type ExportedNote } from './base_export_helper.ts'
import { type DrawnPages, drawWrittenPages, NO_DRAWN_PAGES, removeDrawnPages } from './drawn_pages.ts'
import { fetchWebPictures } from './docx_gen/web_pictures.ts'
import type { WordJob } from './docx_gen/word_document.ts'
import { wordLook } from './printed_pages/editor_style.ts'

/** A note, its AI summary or a report as a Word document. */
export class ExportDocHelper extends BaseExportHelper {
  /** A document that has been begun is finished. */
  cancel(): void {}

  protected async run(isAigc: boolean, modules: string): Promise<void> {
    const loadsWebPictures = this.params.loadsWebPictures === true
    // The web may be slow, and whoever draws the pages reads the note too: it is not held meanwhile.
    const isReadBefore = loadsWebPictures || this.isOfPages()
    const before = isReadBefore ? await this.load(isAigc, modules) : undefined
    const fetched = before && (await fetchWebPictures(before.note.html, loadsWebPictures))
    const drawnPages = before ? await this.drawPages(before, modules) : NO_DRAWN_PAGES
    try {
      const thread = await inNoteQueue(this.noteId, async () => {
        const { prop, note } = await this.load(isAigc, modules)
        const webPictures = fetched ?? (await fetchWebPictures(note.html, false))
        const { ctxPath } = UserContext.getInstance()
        const { filepath, params, resPath, tempDirectory } = this
        const look = await wordLook(note.extContent, this.reportDate !== '')
        const started = startJob({
          prop,
          note,
          filepath,
          modules,
          params,
          resPath,
          ctxPath,
          tempDirectory,
          look,
          drawnPages,
          webPictures,
        })
        // the note's files may be replaced or moved from here on
        return { ...(await started.hasRead), end: started.end }
      })
      await thread.end
      const { missingPictures = 0, missingTexts } = thread
      this.emitter.emit('success', this.filepath, this.noteId, {
        missingPictures: Math.max(missingPictures, drawnPages.missingPictures),
        missingTexts,
      })
    } finally {
      await removeDrawnPages(drawnPages)
    }
    LOG_INF('Finish to create Word file.', this.filepath)
  }

  private isOfPages(): boolean {
    return NoteListService.getInstance().getNoteByNoteId(this.noteId)?.type === NOTE_TYPE.MIXTURE
  }

  private async drawPages({ note }: ExportedNote, modules: string): Promise<DrawnPages> {
    const isWanted = note.type === NOTE_TYPE.MIXTURE && parseMixtureExportModules(modules).includes('page')
    return isWanted ? drawWrittenPages(this.noteId, fieldsOf(note.content)) : NO_DRAWN_PAGES
  }
}

function startJob(job: WordJob): { hasRead: Promise<MissingParts>; end: Promise<void> } {
  const worker = startThread(join(import.meta.dirname, 'docx_gen'), 'docx_worker', job)
  const end = new Promise<void>((resolve, reject) => {
    worker.once('error', reject)
    worker.once('exit', (code) => (code ? reject(new Error(`docx thread exit ${code}`)) : resolve()))
  })
  const hasRead = new Promise<MissingParts>((resolve) => {
    worker.once('message', resolve)
  })
  return { hasRead: Promise.race([hasRead, end.then(() => ({}))]), end }
}
