/** For a note whose content cannot be read any more, and that the cloud does not have as it was last written here. */
import { copyFile } from 'node:fs/promises'
import { join } from 'node:path'
import { Constants, NOTE_ACTION_V2, NOTE_TYPE } from '../../../../base/constants.ts'
import type { StoredNote } from '../../../../base/model/note_model.ts'
import { ResultUtils } from '../../../../base/result.ts'
import { flushStores } from '../../../platform/dao/stored_state.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { getNoteHistoryService } from '../history/runtime.ts'
import { DamagedNote, NoteDao } from '../repo/note_dao.ts'
import { emptyContentOf } from '../service/note_kinds.ts'
import { NoteListService } from '../service/note_list_service.ts'
import { getRealId, isLocalId } from '../shared/note_id_map.ts'
import { noteFolderToWrite } from '../shared/note_paths.ts'
import { inNoteQueue } from '../shared/note_queue.ts'
import { getSyncNoteHelper } from './note_helper/get_sync_note_helper.ts'

/** The last version that was kept here, or what the cloud has. */
export type MendSource = 'version' | 'cloud'

export async function isDamaged(noteId: string): Promise<boolean> {
  const read = NoteDao.getInstance().getNoteJson(getRealId(noteId), false)
  return read.then(
    () => false,
    (error: unknown) => error instanceof DamagedNote,
  )
}

/** False when that source has nothing, and the note stays as it is. The damaged file is kept beside the new one. */
export async function mendNote(givenId: string, source: MendSource): Promise<boolean> {
  const noteId = getRealId(givenId)
  const record = NoteListService.getInstance().getNoteByNoteId(noteId)
  if (!record || !(await isDamaged(noteId))) return false
  const path = join(noteFolderToWrite(UserContext.getInstance().cachePath, noteId), Constants.NOTE_JSON_FILENAME)
  const kept = `${path}.damaged-${Date.now()}`
  await copyFile(path, kept)
  const isMended = await (source === 'cloud' ? takeFromCloud(record) : restoreLastVersion(record)).catch(
    (error: unknown) => LOG_ERR('[note] not mended', noteId, source, error),
  )
  // A half-mended note must not go up in place of a whole one.
  if (!isMended) await copyFile(kept, path)
  return isMended === true
}

async function takeFromCloud({ noteId, type = '', localActionV2 = 0 }: StoredNote): Promise<boolean> {
  const helper = getSyncNoteHelper(type)
  if (!helper || isLocalId(noteId)) return false
  const notes = NoteListService.getInstance()
  // Whoever finds the note damaged and without changes lets go of it, and has to wait until it is neither.
  return inNoteQueue(noteId, async () => {
    await notes.updateNote({ noteId, localActionV2: NOTE_ACTION_V2.DEFAULT })
    const isPulled = ResultUtils.isSuccess(await helper.updateByRemote({ noteId, type }))
    if (!isPulled) await notes.updateNote({ noteId, localActionV2 })
    await flushStores()
    return isPulled
  })
}

async function restoreLastVersion(record: StoredNote): Promise<boolean> {
  const { noteId, type = '' } = record
  const { userId } = UserContext.getInstance()
  const history = getNoteHistoryService()
  const [latest] = (await history.list(userId, noteId))
    .filter(({ readable }) => readable)
    .toSorted((a, b) => b.createdAt - a.createdAt)
  if (!latest) return false
  const plan = await history.prepareRestore(userId, noteId, latest.versionId)
  // A recording's versions are its transcripts only.
  if (type === NOTE_TYPE.RECORD && !(await takeFromCloud(record))) return false
  return inNoteQueue(noteId, async () => {
    const empty = emptyContentOf(type)
    if (type !== NOTE_TYPE.RECORD && empty) await NoteDao.getInstance().saveNoteJson(noteId, empty)
    await history.commitRestore(userId, noteId, plan)
    return true
  })
}
