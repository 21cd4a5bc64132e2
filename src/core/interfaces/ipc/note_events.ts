import { ipcServer } from '../../../base/ipc/ipc_server.ts'
import type { NoteChangedEvent } from '../../../base/model/note_model.ts'
import { once } from '../../../base/once.ts'
import { subscribeNoteChanged } from '../../domains/note/events/note_changed.ts'
import { NoteListService } from '../../domains/note/service/note_list_service.ts'
import { getRealId } from '../../domains/note/shared/note_id_map.ts'

/** Pages take the note list once and then follow the notes that change. */
export const registerNoteEvents = once(() => {
  const waiting: NoteChangedEvent[] = []
  const sendSome = () => {
    for (const event of waiting.splice(0, EVENTS_PER_TURN)) {
      // a page that still knows the note by its first id must not make the list show it twice
      const noteId = getRealId(event.noteId)
      const record = NoteListService.getInstance().getNoteByNoteId(noteId)
      ipcServer.send('note-changed', { ...event, noteId, ...(record ? { record } : {}) })
    }
    if (waiting.length) setImmediate(sendSome)
  }
  subscribeNoteChanged((event) => {
    if (waiting.push(event) === 1) setImmediate(sendSome)
  })
})

/** Emptying a folder changes thousands of notes at once; requests come in between. */
const EVENTS_PER_TURN = 100
