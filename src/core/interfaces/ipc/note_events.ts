import { ipcServer } from '../../../base/ipc/ipc_server.ts'
import type { NoteChangedEvent } from '../../../base/model/note_model.ts'
import { subscribeNoteChanged } from '../../domains/note/events/note_changed.ts'
import { NoteListService } from '../../domains/note/service/note_list_service.ts'

let isRegistered = false

/** Pages take the note list once and then follow the notes that change. */
export function registerNoteEvents(): void {
  if (isRegistered) return
  isRegistered = true
  const waiting: NoteChangedEvent[] = []
  const sendSome = () => {
    for (const event of waiting.splice(0, EVENTS_PER_TURN)) {
      const record = NoteListService.getInstance().getNoteByNoteId(event.noteId)
      ipcServer.send('note-changed', { ...event, ...(record ? { record } : {}) })
    }
    if (waiting.length) setImmediate(sendSome)
  }
  subscribeNoteChanged((event) => {
    if (waiting.push(event) === 1) setImmediate(sendSome)
  })
}

/** Emptying a folder changes thousands of notes at once; requests come in between. */
const EVENTS_PER_TURN = 100
