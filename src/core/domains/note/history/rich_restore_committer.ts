import { setImmediate as nextTurn } from 'node:timers/promises'
import type { RichNoteHistoryPayload } from '../../../../base/model/note_history_model.ts'
import type { NoteJson, ThumbInfo } from '../../../../base/model/note_model.ts'
import { NoteHistoryError } from '../../../../base/node/note_history/error.ts'
import { textOf } from '../../../../base/read_values.ts'
import { withoutTicks } from '../../../../base/stored_html.ts'
import { cutText, summaryHtml } from '../../../../base/utils/string_utils.ts'
import { removeHtml } from '../../../../note_format/text/html_text.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import { NoteListService } from '../service/note_list_service.ts'
import { RichNoteService } from '../service/rich_note_service.ts'
import { inNoteQueue } from '../shared/note_queue.ts'
import type { NoteHistoryRestoreContext, NoteHistoryRestoreResource } from './adapter.ts'
import { attachmentsOf, removePictures, withNotePictures, writePictures } from './restored_pictures.ts'
import { assertCurrentAccount } from './structured_restore_committers.ts'

const SUMMARY_LENGTH = 100

/** Writes a version into its text note, and undoes that when a step fails. */
export async function commitRichNoteHistoryRestore(
  { accountId, noteId, resources }: NoteHistoryRestoreContext,
  payload: RichNoteHistoryPayload,
): Promise<void> {
  assertCurrentAccount(accountId)
  const service = RichNoteService.getInstance()
  const notes = NoteListService.getInstance()
  await inNoteQueue(noteId, async () => {
    const content = await service.getNoteDetailById(noteId)
    const record = notes.getNoteByNoteId(noteId)
    if (!content || !record) throw new NoteHistoryError('RESTORE_FAILED', '当前笔记已不存在')
    const written: string[] = []
    try {
      await writePictures(noteId, resources, written)
      if (!(await storeRichVersion(noteId, payload, resources)))
        throw new NoteHistoryError('RESTORE_FAILED', '历史正文提交校验失败')
    } catch (error) {
      await service.editNote(noteId, () => content).catch(reportRollback)
      await notes.updateNote(record).catch(reportRollback)
      await removePictures(written)
      throw error
    }
  })
}

/** Makes a version the note's text, in content and list; false when the note then holds something else. */
export async function storeRichVersion(
  noteId: string,
  payload: RichNoteHistoryPayload,
  resources: readonly NoteHistoryRestoreResource[],
): Promise<boolean> {
  const service = RichNoteService.getInstance()
  const { title, html, extContent } = withNotePictures(payload, noteId, resources)
  await nextTurn()
  const contentText = removeHtml(html)
  const thumbInfo: ThumbInfo = { summaryHtml: service.replaceImg(summaryHtml(html), noteId) }
  await service.saveContent(
    noteId,
    (stored) => {
      const attachments = attachmentsOf(resources, stored?.attachments)
      return { ...stored, html, contentText, extContent, attachments } as NoteJson
    },
    () => ({ noteName: title || '无标题', summary: cutText(contentText, SUMMARY_LENGTH), thumbInfo }),
  )
  const stored = await service.getNoteDetailById(noteId)
  return withoutTicks(textOf(stored?.html)) === withoutTicks(html) && stored?.extContent === extContent
}

const reportRollback = (error: unknown): void =>
  LOG_ERR('[note-history] note not put back after a failed restore', error)
