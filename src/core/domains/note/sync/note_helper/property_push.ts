import { NOTE_ACTION_V2 } from '../../../../../base/constants.ts'
import type { StoredNote } from '../../../../../base/model/note_model.ts'
import { type Result, RESULT_CODE, ResultUtils } from '../../../../../base/result.ts'
import { UserContext } from '../../../../platform/runtime/user_context.ts'
import { type PushTicket } from '../../repo/note_list_dao.ts'
import { NoteListService } from '../../service/note_list_service.ts'
import { cloudFields } from '../cloud_fields.ts'
import { noteApi } from '../note_api.ts'

/** Pushes that carry no content: list fields, and moves into and out of the recycle bin. */

/** The pending bits that an upload settles, and those that a change of list fields does. */
const WITHOUT_CONTENT = NOTE_ACTION_V2.UPDATE_PROP | NOTE_ACTION_V2.APP_DEL | NOTE_ACTION_V2.RECYCLE_DEL
export const WITH_CONTENT = WITHOUT_CONTENT | NOTE_ACTION_V2.CREATE | NOTE_ACTION_V2.UPDATE

export async function pushProperties({ noteId }: StoredNote): Promise<Result> {
  const ticket = await beginPushOf(noteId, WITHOUT_CONTENT)
  if (!ticket) return ResultUtils.success({ noteId })
  const {
    noteName,
    userId,
    tagIds,
    updateTime,
    dir,
    dirName,
    syntime,
    isTop,
    topTime,
    appDel,
    isEncrypt = 0,
  } = ticket.record
  const { data: answer } = await noteApi.updateJmqNoteNew({
    noteName,
    noteSN: noteId,
    userId,
    tag: tagIds || '-1',
    updateTime,
    dir,
    dirName: dir === '0' ? '' : dirName,
    syntime,
    isTop,
    topTime,
    appDel,
    isEncrypt,
  })
  if (answer.code !== 200) return ResultUtils.error(RESULT_CODE.NETWORK_ERROR, { noteId })
  const { updateTime: time, protime } = cloudFields({ ...answer.data })
  await NoteListService.getInstance().finishPush(ticket, {
    updateTime: time || Date.now(),
    ...(protime ? { protime } : {}),
  })
  return ResultUtils.success({ noteId })
}

export async function moveInCloud(
  noteId: string,
  move: (userId: string, noteIds: string) => Promise<{ data: { code?: number } }>,
) {
  const ticket = await beginPushOf(noteId, WITHOUT_CONTENT)
  const { data: answer } = await move(UserContext.getInstance().userId, JSON.stringify([noteId]))
  if (answer.code !== 200) return ResultUtils.error(RESULT_CODE.NETWORK_ERROR, { noteId })
  if (ticket) await NoteListService.getInstance().finishPush(ticket, { updateTime: Date.now() })
  return ResultUtils.success({ noteId })
}

/** The current record, with only these pending bits. The user may have saved a text or deleted the note since the push was chosen. */
export async function beginPushOf(noteId: string, bits: number): Promise<PushTicket | undefined> {
  const ticket = await NoteListService.getInstance().beginPush(noteId)
  const { record } = ticket ?? {}
  return ticket && record && { ...ticket, record: { ...record, localActionV2: (record.localActionV2 ?? 0) & bits } }
}
