import type { StoredNote } from '../../../../../base/model/note_model.ts'
import { ComplexNoteService } from '../../service/complex_note_service.ts'
import { NoteListService } from '../../service/note_list_service.ts'
import { getRealId } from '../../shared/note_id_map.ts'
import { inNoteQueue } from '../../shared/note_queue.ts'
import { copyNoteFolder, newConflictCopy } from './conflict_copy.ts'

/**
 * A conflict copy for a page whose edits came too late: the note's files, with the content that the page had read.
 * The original may lie in the recycle bin. When it is gone for good, the copy is a new note with what the page knew of
 * it, and has those of its files that the cloud still has.
 */
export async function copyComplexNote(
  originalId: string,
  content: string,
  known: Pick<StoredNote, 'noteName' | 'isEncrypt'>,
): Promise<StoredNote | undefined> {
  const notes = NoteListService.getInstance()
  const record = notes.getNoteByNoteId(getRealId(originalId))
  const copy = newConflictCopy()
  if (!record)
    return ComplexNoteService.getInstance().addComplexNote({ ...known, ...copy, oldNoteId: originalId }, content)
  await inNoteQueue(record.noteId, () => copyNoteFolder({ ...record, isDel: 0, appDel: 0 }, copy))
  await ComplexNoteService.getInstance().saveComplexNote(copy.noteId, content, record.summary)
  return notes.getNoteByNoteId(copy.noteId)
}
