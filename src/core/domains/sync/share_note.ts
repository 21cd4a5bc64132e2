import { NOTE_TYPE } from '../../../base/constants.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { type Result, ResultUtils } from '../../../base/result.ts'
import { type CloudAnswer, readAnswer } from '../../platform/http/cloud_answer.ts'
import { LOG_ERR, LOG_INF } from '../../platform/logging/core_log.ts'
import { NoteListService } from '../note/service/note_list_service.ts'
import { RichNoteService } from '../note/service/rich_note_service.ts'
import { getRealId } from '../note/shared/note_id_map.ts'
import { noteApi } from '../note/sync/note_api.ts'
import { isPushAccepted } from '../note/sync/note_helper/push_outcome.ts'
import type { ShareOptions } from '../note/sync/share_options.ts'
import { SyncManager } from './sync_manager.ts'

const SHARE_OPTIONS = [
  'days',
  'validDays',
  'restricted',
  'needCode',
  'timeLimit',
  'code',
  'password',
  'readPwd',
  'pwd',
  'accessCode',
  'modules',
  'pages',
  'pageIndexes',
  'pageIndexs',
  'pagesNumbers',
]

/** Makes a link to the note as it is now: its last changes go up first, or there is no link. */
export async function shareNote(noteId: string, fields: ShareOptions): Promise<Result> {
  // a damaged note fails when it is sent
  await RichNoteService.getInstance()
    .storeTicks(noteId)
    .catch((error: unknown) => LOG_ERR('[share] ticks not stored', noteId, error))
  const record = NoteListService.getInstance().getNoteByNoteId(getRealId(noteId))
  LOG_INF('输出单个笔记分享前的noteInfo', noteId, record?.type, record?.updateTime)
  if (!record) throw new Error(`笔记不存在 ${noteId}`)
  if (!isPushAccepted(await SyncManager.getInstance().pushOneNote(record)))
    return ResultUtils.error(undefined, undefined, '笔记上传失败')
  const options = Object.fromEntries(Object.entries(fields).filter(([name]) => SHARE_OPTIONS.includes(name)))
  try {
    const answer = await share({ ...record, noteId: getRealId(noteId) }, options)
    if (answer.code === 200) return ResultUtils.success(answer.data)
    LOG_ERR('[share] refused', noteId, answer.code)
  } catch (error) {
    LOG_ERR('[share] failed', noteId, error)
  }
  return ResultUtils.error(undefined, undefined, '调用分享服务失败')
}

/** The cloud's answer; each kind of note has a call of its own. */
async function share(record: StoredNote, options: ShareOptions): Promise<CloudAnswer> {
  const { noteId, userId = '' } = record
  switch (record.type) {
    case NOTE_TYPE.COMPLEX:
      return answerOf(await noteApi.shareNoteNewPc(noteId))
    case NOTE_TYPE.RECORD:
      return answerOf(await noteApi.recordSharePc(noteId, options))
    case NOTE_TYPE.RICH:
      return answerOf(await noteApi.smallNoteSharePc(record))
    case NOTE_TYPE.MIND:
      return answerOf(await noteApi.shareMindNote(userId, noteId))
    case NOTE_TYPE.MIXTURE:
      return answerOf(await noteApi.mixtureSharePc(noteId, userId))
    default:
      throw new Error('这种笔记不能分享')
  }
}

const answerOf = ({ response = '' }: { readonly response?: string }): CloudAnswer => readAnswer(response)
