import { limitConcurrency } from '../../../../base/async.ts'
import { NOTE_ACTION_V2 } from '../../../../base/constants.ts'
import type { StoredNote } from '../../../../base/model/note_model.ts'
import { flushStores, withLateWrites } from '../../../platform/dao/stored_state.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import { NoteDao } from '../repo/note_dao.ts'
import { NoteListDao } from '../repo/note_list_dao.ts'
import { registerNoteHooks } from '../shared/note_hooks.ts'
import { syncTimeService } from '../service/sync_time_service.ts'
import { joinFirstIds, replayAtStart } from './id_migration.ts'
import { recoverNoteList } from './list_recovery.ts'
import { noteApi } from './note_api.ts'
import { getSyncNoteHelper } from './note_helper/get_sync_note_helper.ts'
import { NoteDownloadHelper } from './note_helper/note_download_helper.ts'
import { NotePullRetryQueue } from './note_pull_retry_queue.ts'
import { pushJournal } from './push_journal.ts'

/** Finishes what a crash has cut off. Comes after the note stores are open and before anyone reads them. */
export async function openNoteSync(): Promise<void> {
  registerNoteHooks({
    downloadAttach: (noteId, folder, objectName, path) =>
      new NoteDownloadHelper(noteId).downloadAttach(folder, objectName, path),
    cleanAttachments: async (type, noteId) => getSyncNoteHelper(type)?.cleanAttachments(noteId),
    delTag: async (userId, tagId) => (await noteApi.delTag(userId, tagId)).data.code === 200,
  })
  await finishSaves()
  const answered = await pushJournal.open()
  const replayAnswers = async () => {
    for (const upload of answered) await replayAtStart(upload)
    await joinFirstIds()
  }
  const { found } = NoteListDao.getInstance()
  await withLateWrites(async () => {
    // Its records are dropped unless they have the ids of their folders. Those of a backup are older than the uploads.
    if (found === 'incomplete') await replayAnswers()
    if (found !== 'records') await recoverNoteList()
    await replayAnswers()
  })
  if (!(await NotePullRetryQueue.getInstance().open())) await syncTimeService.setNoteSyncTime(0)
  try {
    await flushStores()
    await pushJournal.compact()
  } catch (error) {
    LOG_ERR('[note_sync] the push journal stays as it is until the next start', error)
  }
}

/** A content that was saved takes its place after the list has its time. Without it the note seems changed elsewhere. */
async function finishSaves(): Promise<void> {
  const noteDao = NoteDao.getInstance()
  const isWaiting = ({ localActionV2 = 0 }: StoredNote) => localActionV2 & NOTE_ACTION_V2.UPDATE
  const waiting = NoteListDao.getInstance().selectNoteList().filter(isWaiting)
  await limitConcurrency(waiting, READS_AT_ONCE, ({ noteId }) =>
    noteDao.commitStagedNoteJson(noteId).catch((error: unknown) => {
      LOG_ERR(`[note] a save stays unfinished noteId=${noteId}`, error)
    }),
  )
}

const READS_AT_ONCE = 16
