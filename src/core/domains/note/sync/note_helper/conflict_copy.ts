/**
 * Text notes that two devices have changed are both kept by the cloud. An upload of any other kind would replace what
 * the other device has stored, so this computer looks first.
 */
import { constants, cp, rm } from 'node:fs/promises'
import { hostname } from 'node:os'
import { join } from 'node:path'
import { v1 as timeUuid } from 'uuid'
import { DOWNLOAD_MARK, NOTE_ACTION_V2 } from '../../../../../base/constants.ts'
import type { StoredNote } from '../../../../../base/model/note_model.ts'
import { freeName } from '../../../../../base/utils/free_name.ts'
import { LOG_INF } from '../../../../platform/logging/core_log.ts'
import { UserContext } from '../../../../platform/runtime/user_context.ts'
import { emitNoteChanged } from '../../events/note_changed.ts'
import { NimbleDao } from '../../repo/nimble_dao.ts'
import { NoteDao } from '../../repo/note_dao.ts'
import { NoteListDao } from '../../repo/note_list_dao.ts'
import type { NoteService } from '../../service/note_service.ts'
import { getRealId } from '../../shared/note_id_map.ts'
import { noteFolderToWrite } from '../../shared/note_paths.ts'
import { inNoteQueue } from '../../shared/note_queue.ts'
import { cloudFields } from '../cloud_fields.ts'
import { fetchCloudNote } from '../cloud_note.ts'
import type { CloudNoteEntry } from '../note_api.ts'
import { takeInProperties, withoutCopyMark } from './property_push.ts'

/**
 * The cloud's note when its content is newer than what this computer last saw of it. Newer properties are taken in.
 */
export async function findNewerInCloud({
  noteId,
  type = '',
  syntime = 0,
}: StoredNote): Promise<CloudNoteEntry | undefined> {
  if (!syntime) return undefined
  const cloud = await fetchCloudNote(noteId)
  await takeInProperties(noteId, cloudFields(cloud))
  return cloud.isDel !== 1 && cloud.syntime > syntime ? { ...cloud, noteId, type } : undefined
}

/** Says that the note is a conflict copy, and on which computer its text was written. No other note has that name. */
export function nameOfCopy(noteId: string, original = ''): string {
  const name = `${withoutCopyMark(original)}（冲突副本，来自 ${hostname().replace(/\.local$/, '')}）`
  const others = NoteListDao.getInstance().selectMatching((note) => note.noteId !== noteId)
  return freeName(name, '', (one) => others.some(({ noteName }) => noteName === one))
}

/** For a name that was written with the copy's text. Only the copy of a note that is gone has no mark. */
export function newNameOfCopy(noteId: string, name: string): string {
  const former = NoteListDao.getInstance().selectOne(getRealId(noteId))?.noteName ?? ''
  return withoutCopyMark(former) === former ? name : nameOfCopy(getRealId(noteId), name)
}

/** The note that keeps the local content when the original takes another device's. */
export type ConflictCopy = Pick<StoredNote, 'noteId' | 'syntime' | 'protime' | 'localActionV2'>

export const newConflictCopy = (): ConflictCopy => ({
  noteId: `local${timeUuid()}`,
  syntime: 0,
  protime: 0,
  localActionV2: NOTE_ACTION_V2.CREATE,
})

/**
 * The copy that was made here of the note's content with this revision, unless somebody has written in it since `time`.
 * A conflict has one, whoever needs it first.
 */
export async function conflictCopyOf(noteId: string, revision: string, time: number): Promise<StoredNote | undefined> {
  const isCopy = ({ oldNoteId }: StoredNote) => !!oldNoteId && getRealId(oldNoteId) === getRealId(noteId)
  const copies = NoteListDao.getInstance().selectMatching(
    (note) => isCopy(note) && !note.isDel && !note.appDel && (note.updateTime ?? 0) <= time,
  )
  for (const copy of copies)
    if ((await NoteDao.getInstance().getReadableNoteJson(copy.noteId))?.revision === revision) return copy
  return undefined
}

/** Puts what the user has here into `conflictCopy`, with the same files. It still has to be uploaded. */
export async function saveAsConflictCopy(
  record: StoredNote,
  service: NoteService,
  conflictCopy: ConflictCopy,
): Promise<void> {
  const { noteId } = record
  await inNoteQueue(noteId, async () => {
    await copyNoteFolder(record, conflictCopy)
    // Only now: inside the copy's queue these calls would deadlock.
    for (const { fid } of await service.getAllAttachChanges(noteId)) {
      await service.deleteAttachChange(noteId, fid)
    }
  })
  LOG_INF('冲突笔记更新', noteId, conflictCopy.noteId)
  // Its text was written here, and no download will ever complete it.
  emitNoteChanged({ noteId: conflictCopy.noteId, kind: 'created', source: 'local-save' })
}

/** To be called in the original's queue. The copy has the `revision` of the content that it keeps. */
export function copyNoteFolder(record: StoredNote, conflictCopy: ConflictCopy, revision?: string): Promise<void> {
  const { noteId } = record
  return inNoteQueue(conflictCopy.noteId, async () => {
    const { cachePath } = UserContext.getInstance()
    const [from, to] = [noteId, conflictCopy.noteId].map((id) => noteFolderToWrite(cachePath, id)) as [string, string]
    await cp(from, to, { recursive: true, mode: constants.COPYFILE_FICLONE })
    await rm(join(to, DOWNLOAD_MARK), { force: true })
    const dao = NoteDao.getInstance()
    const content = await dao.getReadableNoteJson(conflictCopy.noteId)
    const kept = revision ?? content?.revision ?? ''
    if (content) await dao.saveNoteJson(conflictCopy.noteId, { ...content, revision: kept })
    await NoteListDao.getInstance().insertNoteList({
      ...record,
      ...conflictCopy,
      noteName: nameOfCopy(conflictCopy.noteId, record.noteName),
      oldNoteId: noteId,
    })
    const stars = NimbleDao.getInstance().getAllInNote(noteId)
    const copies = stars.map((star) => ({ ...star, noteId: conflictCopy.noteId, localId: timeUuid() }))
    await NimbleDao.getInstance().replaceInNote(conflictCopy.noteId, copies)
  })
}
