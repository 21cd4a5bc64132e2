import { type Result, ResultUtils } from '../../../../base/result.ts'
import { NoteListService } from '../../../domains/note/service/note_list_service.ts'
import { shareNote } from '../../../domains/sync/share_note.ts'
import { SyncManager } from '../../../domains/sync/sync_manager.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import { Required, type RouteHandler, params } from '../common/required.ts'
import { ResponseUtils } from '../common/response_utils.ts'

/** The longest time that a page waits for a push which it did not ask the user about. */
const PUSH_ONE_NOTE_RESPONSE_TIMEOUT = 10_000

const sync = () => SyncManager.getInstance()

/** Starts the sync of single items, and tells how the sync stands. */
export class SyncController {
  static readonly status: RouteHandler<'/sync/status'> = async (_request, response) => {
    response.send(ResponseUtils.success(sync().getStatus()))
  }

  static readonly pushOneNote = Required<'/sync/pushOneNote'>(['noteId'], async (request, response) => {
    const { noteId, silent } = params(request)
    const record = NoteListService.getInstance().getNoteByNoteId(noteId)
    const push: Promise<Result | true> = record ? sync().pushOneNote(record) : Promise.resolve(true)
    response.send(ResponseUtils.success(await (silent === '1' ? waitSilentPushResult(noteId, push) : push)))
  })

  static readonly downloadNote = Required<'/sync/downloadNote'>(['noteId', 'noteType'], async (request, response) => {
    const { noteId, noteType } = params(request)
    response.send(ResponseUtils.success(await sync().downloadNote(noteType, noteId)))
  })

  static readonly downloadNoteAttachments = Required<'/sync/downloadNoteAttachments'>(
    ['noteId', 'noteType'],
    async (request, response) => {
      const { noteId, noteType } = params(request)
      response.send(ResponseUtils.success(await sync().downloadNoteAll(noteType, noteId)))
    },
  )

  static readonly shareNote = Required<'/sync/shareNote'>(['noteId'], async (request, response) => {
    const { noteId, ...options } = params(request)
    const share = await shareNote(noteId, options)
    response.send(
      ResultUtils.isSuccess(share)
        ? ResponseUtils.success(share.data)
        : ResponseUtils.error(ResponseUtils.CODE_ERROR, share.msg),
    )
  })

  static readonly markNoteResErr = Required<'/sync/markNoteResErr'>(['noteId'], async (request, response) => {
    const { noteId } = params(request)
    await sync().markNoteResErr(noteId)
    response.send(ResponseUtils.success(noteId))
  })

  static readonly marMixNoteAudioErr = Required<'/sync/marMixNoteAudioErr'>(['noteId'], async (request, response) => {
    const { noteId } = params(request)
    sync()
      .marMixNoteAudioErr(noteId)
      .catch((error: unknown) => LOG_ERR('[sync] audio not fetched again', noteId, error))
    response.send(ResponseUtils.success(noteId))
  })
}

/** The push goes on after the time is up; its result then interests nobody. */
async function waitSilentPushResult(noteId: string, push: Promise<Result | true>): Promise<unknown> {
  const late = Promise.withResolvers<object>()
  const timer = setTimeout(() => {
    LOG_ERR('静默上传笔记接口等待超时', noteId)
    late.resolve({ accepted: true, timeout: true })
  }, PUSH_ONE_NOTE_RESPONSE_TIMEOUT)
  const result = push.catch((error: unknown) => {
    LOG_ERR('静默上传笔记失败', noteId, error)
    return ResultUtils.error(undefined, undefined, '静默上传笔记失败')
  })
  try {
    return await Promise.race([result, late.promise])
  } finally {
    clearTimeout(timer)
  }
}
