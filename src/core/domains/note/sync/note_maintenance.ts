/** Rebuilds what is derived from the notes, and migrates stores of older versions. */
import { NOTE_TYPE } from '../../../../base/constants.ts'
import { type NimbleRecord, extractNimblesFromContent } from '../../../../base/model/nimble_model.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import { NoteDao } from '../repo/note_dao.ts'
import { NOTE_LIST_VERSION, NoteListDao } from '../repo/note_list_dao.ts'
import { NimbleService } from '../service/nimble_service.ts'
import { NoteListService } from '../service/note_list_service.ts'
import { syncTimeService } from '../service/sync_time_service.ts'
import { getSyncNoteHelper } from './note_helper/get_sync_note_helper.ts'
import { SyncRecordNoteHelper } from './note_helper/sync_record_note_helper.ts'

const KINDS_WITH_NIMBLES: ReadonlySet<string | undefined> = new Set([
  NOTE_TYPE.COMPLEX,
  NOTE_TYPE.RECORD,
  NOTE_TYPE.MIXTURE,
])
const OUTDATED_NIMBLES = 1
const LIST_WITHOUT_DRAFTS = 2
const TRANSCRIPTS_RETRY_MS = 3_600_000
let nextTranscripts = 0

/** Collects the stars of all notes anew. */
export async function refreshNimbles(): Promise<void> {
  const found: NimbleRecord[] = []
  for (const { noteId, type } of NoteListService.getInstance().getAllList()) {
    if (!KINDS_WITH_NIMBLES.has(type)) continue
    const note = await NoteDao.getInstance()
      .getNoteJson(noteId, false)
      .catch((error: unknown) => LOG_ERR('[note_sync] unreadable note', noteId, error))
    found.push(...extractNimblesFromContent(note?.content, noteId, type))
  }
  await NimbleService.getInstance().repleaceWith(found)
}

/** A list of stars of the first version also needs all to-dos pulled again. */
export async function upgradeNimbles(pullThings: (() => Promise<unknown>) | undefined): Promise<void> {
  const nimbles = NimbleService.getInstance()
  if (nimbles.getVersion() !== OUTDATED_NIMBLES) return
  await nimbles.resetNimble()
  await refreshNimbles()
  await syncTimeService.setThingsSyncTime(0)
  await pullThings?.()
}

export async function upgradeNoteList(now = Date.now()): Promise<void> {
  const notes = NoteListService.getInstance()
  const version = notes.getVersion()
  if (version === LIST_WITHOUT_DRAFTS)
    for (const { noteId, type } of notes.getAllList()) await getSyncNoteHelper(type)?.makeDraft(noteId)
  if (version !== NOTE_LIST_VERSION) await notes.setVersion(NOTE_LIST_VERSION)
  if (now < nextTranscripts) return
  nextTranscripts = now + TRANSCRIPTS_RETRY_MS
  await restoreTranscripts()
}

/** What could not be had stays for the next time. */
async function restoreTranscripts(): Promise<void> {
  const list = NoteListDao.getInstance()
  const known = list.getTranscriptsToRestore()
  const waiting = known ?? list.selectNoteList({ type: NOTE_TYPE.RECORD }).map(({ noteId }) => noteId)
  const left: string[] = []
  for (const noteId of waiting.filter((id) => list.selectOne(id))) {
    const isRestored = await SyncRecordNoteHelper.getInstance()
      .restoreBlanks(noteId)
      .catch((error: unknown) => LOG_ERR('[note_sync] transcript not read', noteId, error))
    if (isRestored === false) left.push(noteId)
  }
  if (!known || left.length < waiting.length) await list.setTranscriptsToRestore(left)
}
