import { ipcServer } from '../../../base/ipc/ipc_server.ts'
import { subscribeNoteChanged } from '../../domains/note/events/note_changed.ts'
import { NoteListService } from '../../domains/note/service/note_list_service.ts'

let isRegistered = false

/** Pages take the note list once and then follow the notes that change. */
export function registerNoteEvents(): void {
  if (isRegistered) return
  isRegistered = true
  subscribeNoteChanged((event) => {
    const record = NoteListService.getInstance().getNoteByNoteId(event.noteId)
    ipcServer.send('note-changed', { ...event, ...(record ? { record } : {}) })
  })
}
