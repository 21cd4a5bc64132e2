import { readFile } from 'node:fs/promises'
import { NOTE_ACTION_V2, NOTE_TYPE } from '../../../../base/constants.ts'
import type { StoredNote } from '../../../../base/model/note_model.ts'
import { flushStores } from '../../../platform/dao/stored_state.ts'
import { LOG_ERR, LOG_INF } from '../../../platform/logging/core_log.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { withoutLocalFields } from '../repo/note_dao.ts'
import { NoteListDao, type PushTicket } from '../repo/note_list_dao.ts'
import { getNoteService } from '../service/note_kinds.ts'
import { NoteListService } from '../service/note_list_service.ts'
import { contentOf } from '../service/note_service.ts'
import { syncTimeService } from '../service/sync_time_service.ts'
import { isLocalId, noteIdMap, unmovedNotes } from '../shared/note_id_map.ts'
import { writtenOn } from '../shared/written_on.ts'
import { UNSEEN, cloudFields } from './cloud_fields.ts'
import { isHollowDetail } from './hollow_detail.ts'
import { migrateNoteId } from './id_migration.ts'
import { getSyncNoteHelper } from './note_helper/get_sync_note_helper.ts'
import { listDeletedNote } from './note_helper/note_deletion.ts'
import { containsWords } from './note_helper/overwritten_upload.ts'
import { textOnly } from './note_helper/property_push.ts'
import { SyncRichNoteHelper } from './note_helper/sync_rich_note_helper.ts'
import { noteApi } from './note_api.ts'
import { digestOfUpload } from './note_helper/upload_answer.ts'
import { pushJournal } from './push_journal.ts'

/**
 * An upload went out and no answer came: finds out what became of it, so that the next one neither doubles the note
 * nor reads as a conflict with itself. Fails when the cloud cannot be asked. Not while the note is being pushed.
 */
export async function settleLostAnswer(noteId: string): Promise<void> {
  const { digest, base } = pushJournal.openUploadOf(noteId) ?? {}
  if (!digest) return
  // The note has been synced since: only the journal's line was lost, not the answer.
  if (base && (NoteListDao.getInstance().selectOne(noteId)?.syntime ?? 0) > base) return pushJournal.settled(noteId)
  const newId = isLocalId(noteId) ? await cloudIdOf(noteId) : noteId
  if (newId && newId !== noteId && NoteListDao.getInstance().selectOne(noteId)) unmovedNotes.set(newId, noteId)
  const stored = newId ? await storedInCloud(newId) : undefined
  LOG_INF('[note_sync] an upload without an answer', { noteId, newId, isStored: stored?.digest === digest })
  if (stored && isLocalId(noteId)) await takeOver(noteId, stored, digest)
  else if (stored?.digest === digest) {
    const { syntime, protime } = stored
    // Not taken in from elsewhere: another device may have sent its own just before.
    const { pulledSyntime = base } = NoteListDao.getInstance().selectOne(noteId) ?? {}
    await NoteListService.getInstance().updateNote({ noteId, syntime, protime, pulledSyntime })
  } else if (stored) await settleCopy(noteId, stored, digest)
  // Flushed first: after the journal entry is settled, only the list records this upload.
  await flushStores()
  await pushJournal.settled(noteId)
}

/** Those whose cloud id is unknown, so that a pull cannot tell them from another device's notes. */
export const hasLostFirstUploads = (): boolean =>
  pushJournal.unansweredIds().some((noteId) => isLocalId(noteId) && !isCloudIdKnown(noteId))

const isCloudIdKnown = (noteId: string): boolean =>
  !!NoteListDao.getInstance().selectOne(noteId) && [...unmovedNotes.values()].includes(noteId)

/** Runs before a pull, which would otherwise store this computer's own uploads as duplicates. */
export async function settleFirstUploads(): Promise<void> {
  for (const noteId of pushJournal.unansweredIds().filter(isLocalId)) {
    try {
      await settleLostAnswer(noteId)
    } catch (error) {
      if (!isCloudIdKnown(noteId)) throw error
      LOG_ERR('[note_sync] the cloud does not say what it has of a new note', noteId, error)
    }
  }
}

interface CloudCopy {
  readonly noteId: string
  readonly type: string
  readonly digest: string
  readonly content: unknown
  readonly syntime: number
  readonly protime: number
}

async function takeOver(noteId: string, stored: CloudCopy, digest: string): Promise<void> {
  const { noteId: newId, type } = stored
  const isOurs = stored.digest === digest
  const times = { syntime: isOurs ? stored.syntime : UNSEEN, protime: isOurs ? stored.protime : UNSEEN }
  await pushJournal.answered({ noteId, newId, ...times })
  const record = NoteListDao.getInstance().selectOne(noteId)
  if (!record) {
    noteIdMap.set(noteId, newId)
    if (pushJournal.wasDeleted(noteId) && !NoteListDao.getInstance().selectOne(newId))
      await listDeletedNote(newId, type, times)
    return
  }
  const sent = await getNoteService(type)?.getNoteDetailById(noteId)
  const isUnchanged = (await digestNow(record)) === digest
  await migrateNoteId(noteId, newId)
  const { CREATE, UPDATE, UPDATE_PROP } = NOTE_ACTION_V2
  // The user may have written on while this was found out: what is pending now stays pending.
  const notes = NoteListService.getInstance()
  const pending = (notes.getNoteByNoteId(newId)?.localActionV2 ?? 0) & ~CREATE
  const localActionV2 = pending | UPDATE_PROP | (isUnchanged ? 0 : UPDATE)
  await notes.updateNote({ noteId: newId, ...times, localActionV2 })
  if (isUnchanged && sent) await getNoteService(type)?.markSent(newId, sent)
}

/** When another device had a newer text, the cloud may have stored this upload as a conflict copy. */
async function settleCopy(noteId: string, stored: CloudCopy, digest: string): Promise<void> {
  const { syntime } = stored
  const notes = NoteListService.getInstance()
  const ticket = await notes.beginPush(noteId)
  if (!ticket || ticket.record.isDel === 1 || syntime <= (ticket.record.syntime ?? 0)) return
  const copy = await findCopy(noteId, digest)
  if (!copy) return settleWrittenOn(ticket, stored, digest)
  const rich = SyncRichNoteHelper.getInstance()
  const isUnchanged = (await digestNow(ticket.record)) === digest
  // What lacks words of the copy gets one of its own: a full disk may have kept from the list that this is the other text.
  const note = isUnchanged ? null : await rich.service.getNoteDetailById(noteId)
  if (note && !(await containsWords(noteId, withoutLocalFields(note), copy.content))) return
  await rich.uploadImageToServer(noteId)
  if (isUnchanged) await notes.finishPush(textOnly(ticket))
  await rich.keepBoth(noteId, copy.noteId, { syntime: copy.syntime, protime: copy.protime })
}

/** Another device has taken in this upload and written on: nobody has written side by side. */
async function settleWrittenOn(ticket: PushTicket, { type, content }: CloudCopy, digest: string): Promise<void> {
  const { record } = ticket
  const { noteId, syntime = 0 } = record
  if ((writtenOn(content) ?? 0) <= syntime || (await digestNow(record)) !== digest) return
  const service = getNoteService(type)
  const note = await service?.getNoteDetailById(noteId)
  if (!service || !note) return
  const words = type === NOTE_TYPE.RICH ? { html: note.html } : note.content
  if (!(await containsWords(noteId, content, words))) return
  await NoteListService.getInstance().finishPush(ticket)
  await service.markSent(noteId, note)
}

/** An earlier pull may have brought it in already. */
async function findCopy(noteId: string, digest: string): Promise<CloudCopy | undefined> {
  const since = syncTimeService.getNoteSyncTime()
  const listed = await noteApi.listChangedNotes(UserContext.getInstance().userId, since)
  if (!listed) throw new Error('the cloud does not list its notes')
  const copies = [...listed.entries, ...NoteListService.getInstance().getAllList()].filter(
    (note) => note['oldNoteId'] === noteId && Number(note.isDel) !== 1 && !isLocalId(note.noteId),
  )
  for (const id of new Set(copies.map((copy) => copy.noteId))) {
    const stored = await storedInCloud(id)
    if (stored.digest === digest) return stored
  }
  return undefined
}

async function cloudIdOf(localId: string): Promise<string | undefined> {
  const { data: answer } = await noteApi.getNoteIdByLocalId(UserContext.getInstance().userId, localId)
  // Whoever took an answer without data for "unknown" would send the note once more, over what others have made of it.
  if (answer.code !== 200 || answer.data === undefined) throw new Error(`getNoteIdByLocalId code=${answer.code}`)
  return typeof answer.data === 'string' && answer.data ? answer.data : undefined
}

async function storedInCloud(noteId: string): Promise<CloudCopy> {
  const { data: answer } = await noteApi.getNoteDetail(noteId)
  if (answer.code !== 200 || !answer.data) throw new Error(`getNoteDetail code=${answer.code}`)
  const { syntime = UNSEEN, protime = UNSEEN, type = '' } = cloudFields(answer.data)
  if (isHollowDetail(answer.data, type)) throw new Error(`getNoteDetail without content noteId=${noteId}`)
  const { content } = answer.data
  const digest = typeof content === 'string' ? digestOfUpload(content) : ''
  return { noteId, type, syntime, protime, digest, content: contentOf(answer.data) }
}

/** The digest of what a push would send now. */
async function digestNow(record: StoredNote): Promise<string> {
  return (
    (await getSyncNoteHelper(record.type)?.withUploadFile(record, async (file) =>
      digestOfUpload(await readFile(file)),
    )) ?? ''
  )
}
