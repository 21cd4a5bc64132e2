import type {
  MindNoteHistoryPayload,
  RecordTranscriptHistoryPayload,
} from '../../../../base/model/note_history_model.ts'
import { NoteHistoryError } from '../../../../base/node/note_history/error.ts'
import { summaryOf } from '../../../../base/transcript_summary.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { MindNoteService } from '../service/mind_note_service.ts'
import { NoteListService } from '../service/note_list_service.ts'
import type { NoteService } from '../service/note_service.ts'
import { RecordNoteService } from '../service/record_note_service.ts'
import type { NoteHistoryRestoreContext } from './adapter.ts'

export function assertCurrentAccount(accountId: string): void {
  if (accountId !== UserContext.getInstance().userId)
    throw new NoteHistoryError('RESTORE_FAILED', '恢复账号与当前登录账号不一致')
}

/** The transcript becomes a new file of the note; until the note names it, nothing has changed. */
export async function commitRecordTranscriptHistoryRestore(
  { accountId, noteId }: NoteHistoryRestoreContext,
  { transcript }: RecordTranscriptHistoryPayload,
): Promise<void> {
  assertCurrentAccount(accountId)
  const service = RecordNoteService.getInstance()
  if (!(await isThere(service, noteId))) throw new NoteHistoryError('RESTORE_FAILED', '当前记录笔记已不存在')
  const { code } = await service.updateTransferText(noteId, JSON.stringify(transcript), summaryOf(transcript))
  if (code !== 0) throw new NoteHistoryError('RESTORE_FAILED', '记录转写历史正文写入失败')
}

/** The map becomes a new file of the note; until the note names it, nothing has changed. */
export async function commitMindNoteHistoryRestore(
  { accountId, noteId }: NoteHistoryRestoreContext,
  { title, mindData }: MindNoteHistoryPayload,
): Promise<void> {
  assertCurrentAccount(accountId)
  const service = MindNoteService.getInstance()
  if (!(await isThere(service, noteId))) throw new NoteHistoryError('RESTORE_FAILED', '当前思维导图笔记已不存在')
  const saved = await service.restoreMindNote(noteId, JSON.stringify(mindData), title || '中心主题')
  if (!saved) throw new NoteHistoryError('RESTORE_FAILED', '思维导图历史正文写入失败')
}

const isThere = async (service: NoteService, noteId: string): Promise<boolean> =>
  !!NoteListService.getInstance().getNoteByNoteId(noteId) && !!(await service.getNoteDetailById(noteId))
