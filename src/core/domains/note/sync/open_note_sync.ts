import { registerNoteHooks } from '../shared/note_hooks.ts'
import { syncTimeService } from '../service/sync_time_service.ts'
import { finishIdMigrations } from './id_migration.ts'
import { noteApi } from './note_api.ts'
import { getSyncNoteHelper } from './note_helper/get_sync_note_helper.ts'
import { NoteDownloadHelper } from './note_helper/note_download_helper.ts'
import { NotePullRetryQueue } from './note_pull_retry_queue.ts'

/** Finishes what a crash has cut off. Comes after the note stores are open and before anyone reads them. */
export async function openNoteSync(): Promise<void> {
  registerNoteHooks({
    downloadAttach: (noteId, folder, objectName, path) =>
      new NoteDownloadHelper(noteId).downloadAttach(folder, objectName, path),
    cleanAttachments: async (type, noteId) => getSyncNoteHelper(type)?.cleanAttachments(noteId),
    delTag: async (userId, tagId) => (await noteApi.delTag(userId, tagId)).data.code === 200,
  })
  await finishIdMigrations()
  if (!(await NotePullRetryQueue.getInstance().open())) await syncTimeService.setNoteSyncTime(0)
}
