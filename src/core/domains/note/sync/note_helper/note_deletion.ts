import { NOTE_ACTION_V2 } from '../../../../../base/constants.ts'
import type { StoredNote } from '../../../../../base/model/note_model.ts'
import { type Result, RESULT_CODE, ResultUtils } from '../../../../../base/result.ts'
import { LOG_WRN } from '../../../../platform/logging/core_log.ts'
import { UserContext } from '../../../../platform/runtime/user_context.ts'
import { NoteListDao } from '../../repo/note_list_dao.ts'
import { NoteListService } from '../../service/note_list_service.ts'
import { cloudTime } from '../cloud_fields.ts'
import { fetchCloudNote } from '../cloud_note.ts'
import { isHollowDetail } from '../hollow_detail.ts'
import { type CloudNoteEntry, noteApi } from '../note_api.ts'
import { hasSentWords } from './overwritten_upload.ts'

/** Deletes notes in the cloud, unless that would destroy an edit from another device. */
export class NoteDeletion {
  private readonly notes = NoteListService.getInstance()
  /** Notes that this computer has deleted in the cloud, each with the last `syntime` that it knew. */
  private readonly deletedTexts = new Map<string, number>()

  /** The deletion is withdrawn when another device has changed the content, or restored the note, since the last pull. */
  async push(record: StoredNote): Promise<Result> {
    const { noteId, syntime, type = '', sentWords } = record
    const cloud = await fetchCloudNote(noteId)
    const isDeleted = cloud['isDel'] === 1
    const isNewer = !!syntime && cloud.syntime > syntime
    // The list of notes answers for a refused detail, and only the content tells whether somebody has written in it.
    if (!isDeleted && isNewer && sentWords && isHollowDetail(cloud, type))
      throw new Error('the cloud does not give the newer content')
    const isRewritten = isNewer && !hasSentWords(cloud, type, sentWords)
    if (!isDeleted && (isRewritten || isRestored(record, cloud))) {
      LOG_WRN('[note_sync] deletion withdrawn, another device has written or restored the note', noteId)
      await this.notes.forgetNote(noteId)
      return ResultUtils.success({ noteId })
    }
    const { data: answer } = await noteApi.deleteNote(UserContext.getInstance().userId, noteId)
    if (answer.code !== 200) return ResultUtils.error(RESULT_CODE.NETWORK_ERROR, { noteId })
    if (syntime && !isDeleted) this.deletedTexts.set(noteId, Math.max(syntime, cloud.syntime))
    await this.notes.deleteNoteForce(noteId, 'sync')
    return ResultUtils.success({ noteId })
  }

  /** The note is here again: another device that deletes it now knows its text. */
  forget(noteId: string): void {
    this.deletedTexts.delete(noteId)
  }

  /** Another device's text reached the cloud just before a deletion that did not know of it: the note comes back. */
  async undelete(entry: CloudNoteEntry, create: () => Promise<Result>): Promise<Result> {
    const { noteId } = entry
    const known = this.deletedTexts.get(noteId)
    if (!known || Number(entry.isDel) !== 1 || cloudTime(entry.syntime) <= known) return ResultUtils.success()
    LOG_WRN('[note_sync] deletion taken back, the cloud had a newer text', noteId)
    const result = await create()
    if (!ResultUtils.isSuccess(result)) return result
    const localActionV2 = NOTE_ACTION_V2.UPDATE | NOTE_ACTION_V2.UPDATE_PROP
    await this.notes.updateNote({ noteId, isDel: 0, appDel: 0, localActionV2 })
    return result
  }
}

/** The cloud had the note in the recycle bin when this computer last heard of it, and has it there no more. */
function isRestored({ appDel, protime = 0, localActionV2 = 0 }: StoredNote, cloud: Partial<StoredNote>): boolean {
  const wasInBin = appDel === 1 && !(localActionV2 & NOTE_ACTION_V2.APP_DEL)
  return wasInBin && cloud.appDel === 0 && (cloud.protime ?? 0) > protime
}

/** Lists a note as deleted, so that its deletion reaches the cloud however often that fails. */
export async function listDeletedNote(
  noteId: string,
  type: string,
  times: { syntime: number; protime: number },
): Promise<StoredNote> {
  const record = { noteId, type, ...times, isDel: 1, appDel: 1, localActionV2: NOTE_ACTION_V2.DELETE }
  await NoteListDao.getInstance().insertNoteList(record)
  return record
}
