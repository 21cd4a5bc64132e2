/** A list that was rebuilt from its backup is outdated, so it is corrected from the notes' own folders. */
import { limitConcurrency } from '../../../../base/async.ts'
import { NOTE_ACTION_V2 } from '../../../../base/constants.ts'
import type { NoteJson, StoredNote } from '../../../../base/model/note_model.ts'
import { LOG_ERR, LOG_WRN } from '../../../platform/logging/core_log.ts'
import { NoteDao } from '../repo/note_dao.ts'
import { NoteListDao } from '../repo/note_list_dao.ts'
import { escapeName } from '../service/note_list_service.ts'
import { newRecord } from '../shared/new_record.ts'
import { getRealId, isLocalId } from '../shared/note_id_map.ts'
import { UNSEEN } from './cloud_fields.ts'
import { getSyncNoteHelper } from './note_helper/get_sync_note_helper.ts'

const { DEFAULT, CREATE, UPDATE, DELETE } = NOTE_ACTION_V2
const READS_AT_ONCE = 16
const NAME_LENGTH = 20

/** Lists the notes that were written here, marks their unsent edits again, and drops the records of deleted ones. */
export async function recoverNoteList(): Promise<void> {
  const [list, noteDao] = [NoteListDao.getInstance(), NoteDao.getInstance()]
  const stored = new Set(await noteDao.getStoredNoteIds())
  const isGone = ({ noteId, localActionV2 = 0 }: StoredNote) => !stored.has(noteId) && !(localActionV2 & DELETE)
  const dropped = new Set(list.selectNoteList().filter(isGone))
  const recovered: StoredNote[] = []
  await limitConcurrency(stored, READS_AT_ONCE, async (noteId) => {
    try {
      const content = await noteDao.getNoteJson(noteId, false)
      const record = content && planRecovery(noteId, list.selectOne(noteId), content)
      if (!record) return
      const thumbInfo = await getSyncNoteHelper(record.type)?.doMakeDraft(noteId)
      recovered.push({ ...record, ...(thumbInfo && { thumbInfo }) })
      LOG_WRN(`[note_list] recovered noteId=${noteId} pending=${record.localActionV2}`)
    } catch (error) {
      LOG_ERR(`[note_list] not recovered noteId=${noteId}`, error)
    }
  })
  for (const { noteId } of dropped) LOG_WRN(`[note_list] dropped, it has no content noteId=${noteId}`)
  if (dropped.size || recovered.length) await list.replaceRecords(dropped, recovered)
}

/** The record that a note should have; undefined when the listed one is right, or the next pull brings it. */
function planRecovery(noteId: string, listed: StoredNote | undefined, content: NoteJson): StoredNote | undefined {
  const { unsentEdit, recordCopy } = content
  const isNew = isLocalId(noteId)
  const pictures = !isNew && content.attachments?.some((one) => !one.uploaded) ? { hasUnsentPictures: true } : undefined
  // A deletion removes the folder, so this note has come back since.
  const known = listed?.isDel === 1 && unsentEdit ? undefined : listed
  if (known && !unsentEdit) return pictures && { ...known, ...pictures }
  if (!known && !isNew && !unsentEdit && !recordCopy && !pictures) return undefined

  const { noteId: savedAs = noteId, syntime = 0, ...copied } = recordCopy ?? {}
  const time = unsentEdit ?? Date.now()
  const base = known ?? recordOf(noteId, content, time)
  const isOutdated = !known || time > (known.updateTime ?? 0)
  const record = isOutdated ? { ...base, ...copied, updateTime: time } : base
  return {
    ...record,
    ...pictures,
    noteName: escapeName(record.noteName ?? ''),
    summary: escapeName(record.summary ?? ''),
    // A conflict copy starts with the files of its original.
    ...(!known && isNew && getRealId(savedAs) !== noteId && { oldNoteId: savedAs }),
    // Too old a time costs a conflict copy; too new a time would replace another device's text.
    syntime: isNew ? 0 : Math.max(known?.syntime ?? 0, syntime, UNSEEN),
    localActionV2: (known?.localActionV2 ?? DEFAULT) | (isNew ? CREATE : unsentEdit ? UPDATE : DEFAULT),
  }
}

function recordOf(noteId: string, { type, contentText = '' }: NoteJson, time: number): StoredNote {
  const noteName = contentText.trim().split('\n')[0]?.slice(0, NAME_LENGTH) || '无标题'
  return { ...newRecord({ type, noteId, noteName, createTime: time }), protime: isLocalId(noteId) ? 0 : UNSEEN }
}
