import { join } from 'node:path'
import { LOG_INF } from '../../../platform/logging/core_log.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { startThread } from '../../../platform/threads/start_thread.ts'
import { inNoteQueue } from '../shared/note_queue.ts'
import { BaseExportHelper } from './base_export_helper.ts'
import type { WordJob } from './docx_gen/word_document.ts'
import { wordLook } from './printed_pages/editor_style.ts'

/** A note, its AI summary or a report as a Word document. */
export class ExportDocHelper extends BaseExportHelper {
  /** A document that has been begun is finished. */
  cancel(): void {}

  protected async run(isAigc: boolean, modules: string): Promise<void> {
    const thread = await inNoteQueue(this.noteId, async () => {
      const { prop, note } = await this.load(isAigc, modules)
      const { ctxPath } = UserContext.getInstance()
      const { filepath, params, resPath } = this
      const look = await wordLook(note.extContent, this.reportDate !== '')
      const started = startJob({ prop, note, filepath, modules, params, resPath, ctxPath, look })
      // the note's files may be replaced or moved from here on
      await started.hasRead
      return started
    })
    await thread.end
    LOG_INF('Finish to create Word file.', this.filepath)
    this.emitter.emit('success', this.filepath, this.noteId)
  }
}

function startJob(job: WordJob): { hasRead: Promise<unknown>; end: Promise<void> } {
  const worker = startThread(join(import.meta.dirname, 'docx_gen'), 'docx_worker', job)
  const end = new Promise<void>((resolve, reject) => {
    worker.once('error', reject)
    worker.once('exit', (code) => (code ? reject(new Error(`docx thread exit ${code}`)) : resolve()))
  })
  const hasRead = new Promise<void>((resolve) => {
    worker.once('message', () => resolve())
  })
  return { hasRead: Promise.race([hasRead, end]), end }
}
