import { ref } from 'vue'
import { coreApi } from '../../shared/clients/core_api.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { listClick } from '../state/note_list_state.ts'
import { openNote } from './detail_views.ts'

export const isMending = ref(false)

/** Opens the note when it has a content again. */
export async function mendDamagedNote(source: 'version' | 'cloud'): Promise<void> {
  const { damagedNoteId: noteId } = openNote
  isMending.value = true
  const { code, msg } = await coreApi.mendNote(noteId, source)
  isMending.value = false
  // the question stays, so that the other way can be tried
  if (code !== 200) return DoneMessage.error(msg)
  openNote.damagedNoteId = ''
  const { data: record } = await coreApi.getNoteById(noteId)
  if (record) await listClick(record, true, true)
}
