import { NoteDao } from '../repo/note_dao.ts'
import { getRealId } from './note_id_map.ts'
import { inNoteQueue } from './note_queue.ts'

/**
 * Optimistic locking between editors and the sync. A content has its revision in its own file, and takes it along into a
 * conflict copy: what somebody writes on belongs to whichever note has the revision that he has read.
 */
export async function revisionOf(noteId: string): Promise<string> {
  return (await NoteDao.getInstance().getReadableNoteJson(getRealId(noteId)))?.revision ?? ''
}

/** Runs `save` in the note's queue, unless the note has got another content since `revision` was read. */
export function unlessStale<T>(
  noteId: string,
  revision: string | undefined,
  save: () => Promise<T>,
): Promise<T | 'stale'> {
  return inNoteQueue(noteId, async () =>
    revision === undefined || revision === (await revisionOf(noteId)) ? save() : 'stale',
  )
}
