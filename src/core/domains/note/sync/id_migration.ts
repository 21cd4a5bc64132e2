import { renameWhenFree, whileBusy } from '../../../../base/node/whole_file.ts'
import { existsSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { join } from 'node:path'
import { v1 as timeUuid } from 'uuid'
import { Constants, NOTE_ACTION_V2 } from '../../../../base/constants.ts'
import { withLateWrites } from '../../../platform/dao/stored_state.ts'
import { LOG_ERR, LOG_INF } from '../../../platform/logging/core_log.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { NimbleDao } from '../repo/nimble_dao.ts'
import { NoteListDao } from '../repo/note_list_dao.ts'
import { MindPostionService } from '../service/mind_postion_service.ts'
import { NoteListService } from '../service/note_list_service.ts'
import { NoteRelationsService } from '../service/note_relations_service.ts'
import { noteHooks } from '../shared/note_hooks.ts'
import { noteIdMap, unmovedNotes } from '../shared/note_id_map.ts'
import { noteFolderToWrite } from '../shared/note_paths.ts'
import { inNoteQueue } from '../shared/note_queue.ts'
import { UNSEEN } from './cloud_fields.ts'
import { nameOfCopy } from './note_helper/conflict_copy.ts'
import { type AnsweredUpload, pushJournal } from './push_journal.ts'

/** Moves the note's folder and all its records from the local id to the cloud's. Idempotent, so a crash is harmless. */
export async function migrateNoteId(oldId: string, newId: string): Promise<void> {
  unmovedNotes.set(newId, oldId)
  await inNoteQueue(oldId, async () => {
    const { userId, cachePath } = UserContext.getInstance()
    const [from, to] = [oldId, newId].map((id) => noteFolderToWrite(cachePath, id)) as [string, string]
    // This also runs at the next start: a stray file under the first id must not take the place of the note.
    if (hasText(from)) {
      await removeDuplicate(newId, to)
      await renameWhenFree(from, to)
    }
    await noteHooks.migrateNoteId(userId, oldId, newId)
    // The folder has moved, so a failed write must not take the records back. The journal has the new id.
    await withLateWrites(async () => {
      await NoteListService.getInstance().updateNoteId(oldId, newId)
      await NoteRelationsService.getInstance().updateTextNoteId(oldId, newId)
      await NoteRelationsService.getInstance().updateNoteId(oldId, newId)
      await NimbleDao.getInstance().updateNoteId(oldId, newId)
      await MindPostionService.getInstance().updateNoteId(oldId, newId)
    })
  })
  unmovedNotes.delete(newId)
}

/**
 * Brings the stores up to an upload that the journal knows: a crash or a full disk may have taken what they learnt of
 * it. Changes nothing when they know it.
 */
export async function replayUpload({ noteId, newId, syntime, protime }: AnsweredUpload): Promise<void> {
  const notes = NoteListService.getInstance()
  if (noteId !== newId) await migrateNoteId(noteId, newId)
  const record = notes.getNoteByNoteId(newId)
  if (!record || Number(record.syntime ?? 0) >= syntime) return
  LOG_INF('[note_sync] upload finished from the journal', newId)
  // A record without marks comes from a backup. With its old `protime` the next pull brings it up to date.
  if (!record.localActionV2) return notes.updateNote({ noteId: newId, syntime })
  // What has been changed since the upload is unknown, so the note goes up once more.
  const { CREATE, UPDATE, UPDATE_PROP } = NOTE_ACTION_V2
  const localActionV2 = (record.localActionV2 & ~CREATE) | UPDATE | UPDATE_PROP
  await notes.updateNote({ noteId: newId, syntime, protime, localActionV2 })
}

/** The same at the start, which waits for nobody: a note whose folder cannot be moved keeps its first id until a push. */
export async function replayAtStart(upload: AnsweredUpload): Promise<void> {
  try {
    await replayUpload(upload)
  } catch (error) {
    const { noteId } = upload
    LOG_ERR('[note_sync] the note keeps its first id for now', noteId, error)
    pushJournal.postpone(upload)
    if (hasText(noteFolderToWrite(UserContext.getInstance().cachePath, noteId))) noteIdMap.delete(noteId)
  }
}

const hasText = (folder: string): boolean => existsSync(join(folder, Constants.NOTE_JSON_FILENAME))

/**
 * Another version of the program, which did not know of this one's last changes, has finished the upload on its own
 * list. The note is still listed under its first id, with what was changed before the answer.
 */
export async function joinFirstIds(): Promise<void> {
  const list = NoteListDao.getInstance()
  for (const noteId of list.missing)
    if (!noteIdMap.has(noteId) && !existsSync(noteFolderToWrite(list.basePath, noteId)))
      await list.deleteNoteList(noteId)
  for (const [noteId, newId] of noteIdMap) {
    if (noteId === newId || !list.selectOne(noteId)) continue
    const own = list.selectOne(newId)
    const isHere = own
      ? own.isDel !== 1
      : [noteId, newId].some((id) => existsSync(noteFolderToWrite(list.basePath, id)))
    if (isHere && !own?.localActionV2)
      await replayAtStart({ noteId, newId, syntime: own?.syntime || UNSEEN, protime: own?.protime || UNSEEN })
    else {
      // It was deleted there, or worked on since.
      await list.deleteNoteList(noteId)
      if (isHere) await list.updateNoteListV2({ noteId: newId, localActionV2: NOTE_ACTION_V2.UPDATE })
    }
  }
}

/**
 * A pull may have brought the note in as new before its id was known. That duplicate is removed, unless the user has
 * edited it: then it becomes a conflict copy.
 */
async function removeDuplicate(noteId: string, folder: string): Promise<void> {
  const list = NoteListDao.getInstance()
  const copy = list.selectOne(noteId)
  if (existsSync(folder) && copy?.localActionV2) {
    const ownId = `local${timeUuid()}`
    await renameWhenFree(folder, noteFolderToWrite(list.basePath, ownId))
    await noteHooks.migrateNoteId(list.userId, noteId, ownId)
    await list.updateNoteId(noteId, ownId)
    const noteName = nameOfCopy(ownId, copy.noteName)
    await list.updateNoteList({
      noteId: ownId,
      noteName,
      syntime: 0,
      protime: 0,
      localActionV2: NOTE_ACTION_V2.CREATE,
    })
  }
  await noteHooks.deleteAllForNote(list.userId, noteId)
  await whileBusy(() => rm(folder, { recursive: true, force: true }))
}
