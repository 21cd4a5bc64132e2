import { errorMessage } from '../../../../base/error_message.ts'
import type { StoredNote } from '../../../../base/model/note_model.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { NoteListService } from '../service/note_list_service.ts'
import { isLocalId, noteIdMap } from '../shared/note_id_map.ts'
import { NoteApi } from './note_api.ts'

/**
 * Also by the local id under which another computer made the note, or this one before its last start: an answer of the
 * assistant still names it so, and only the cloud knows what became of it.
 */
export async function findNoteByAnyId(id: string): Promise<StoredNote | undefined> {
  const notes = NoteListService.getInstance()
  const known = notes.getNoteByNoteId(id)
  if (known || !isLocalId(id)) return known
  const note = notes.getNoteByNoteId(await askCloudForNoteId(id))
  if (note) noteIdMap.set(id, note.noteId)
  return note
}

/** The empty text when the cloud does not know the local id, or cannot be asked. */
export async function askCloudForNoteId(localId: string): Promise<string> {
  const { userId } = UserContext.getInstance()
  if (!userId) return ''
  try {
    const { code, data } = (await new NoteApi().getNoteIdByLocalId(userId, localId)).data
    return code === 200 ? String(data ?? '').trim() : ''
  } catch (error) {
    LOG_ERR('[note_sync] the cloud did not tell the id of a note', localId, errorMessage(error))
    return ''
  }
}
