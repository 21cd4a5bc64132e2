import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { Constants } from '../../../../base/constants.ts'
import { appEvent } from '../../../../base/event/app_event.ts'
import { setFileAside } from '../../../../base/node/whole_file.ts'
import { once } from '../../../../base/once.ts'
import { LOG_ERR, LOG_WRN } from '../../../platform/logging/core_log.ts'
import { DamagedNote, NOTE_JSON_NOT_FOUND, NoteDao } from '../repo/note_dao.ts'
import { NoteListService } from '../service/note_list_service.ts'
import { syncTimeService } from '../service/sync_time_service.ts'
import { inNoteQueue } from '../shared/note_queue.ts'

/** Watches for notes whose content is gone or damaged. */
export const registerNoteExceptionEvents = once(() => {
  appEvent.on(NOTE_JSON_NOT_FOUND, (noteId) => {
    LOG_WRN('de_exceptions', NOTE_JSON_NOT_FOUND, noteId)
    recoverLostNote(String(noteId)).catch((error: unknown) => LOG_ERR('[note] lost note not recovered', noteId, error))
  })
})

/**
 * A note whose content is lost comes back with the next sync once the list has let go of it. One that the cloud does
 * not have in its present state stays, and so do all when the data folder itself is away.
 */
async function recoverLostNote(noteId: string): Promise<void> {
  const notes = NoteListService.getInstance()
  const noteDao = NoteDao.getInstance()
  await inNoteQueue(noteId, async () => {
    const record = notes.getNoteByNoteId(noteId)
    if (!record || record.localActionV2 !== 0) return
    if (!existsSync(join(noteDao.basePath, Constants.DB_NAME))) return
    try {
      if (await noteDao.getNoteJson(noteId, false)) return
    } catch (error) {
      if (!(error instanceof DamagedNote)) throw error
      // with its pictures: the cloud may still lack some of them
      await setFileAside(join(noteDao.basePath, noteId))
    }
    // The time first: a run that starts, or a crash that comes, between the two would never fetch the note again.
    await syncTimeService.setNoteSyncTime(0)
    await notes.forgetNote(noteId)
  })
}
