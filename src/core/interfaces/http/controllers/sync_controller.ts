import { errorMessage } from '../../../../base/error_message.ts'
import { type Result, ResultUtils } from '../../../../base/result.ts'
import { BookService } from '../../../domains/book/service/book_service.ts'
import { NoteListService } from '../../../domains/note/service/note_list_service.ts'
import { shareNote } from '../../../domains/sync/share_note.ts'
import { SyncManager } from '../../../domains/sync/sync_manager.ts'
import { hasUnsentChanges } from '../../../domains/sync/unsent_changes.ts'
import { ThingsService } from '../../../domains/things/service/things_service.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import { Answers, answering } from '../common/required.ts'
import { ResponseUtils } from '../common/response_utils.ts'

/** The longest time that a page waits for a push which it did not ask the user about. */
const PUSH_ONE_NOTE_RESPONSE_TIMEOUT = 10_000

const sync = () => SyncManager.whileSignedIn()

/** Starts the sync of single items, and tells how the sync stands. */
export class SyncController {
  static readonly status = answering<'/sync/status'>(() => ResponseUtils.success(sync().getStatus()))

  static readonly hasUnsentChanges = answering<'/sync/hasUnsentChanges'>(() =>
    ResponseUtils.success(hasUnsentChanges()),
  )

  static readonly getUnsentDocuments = answering<'/sync/getUnsentDocuments'>(async () => {
    const documents = await BookService.getInstance().getUnsentDocuments()
    return ResponseUtils.success(documents.map(({ name }) => name))
  })

  static readonly pushOneNote = Answers<'/sync/pushOneNote'>(['noteId'], async ({ noteId, silent }) => {
    const record = NoteListService.getInstance().getNoteByNoteId(noteId)
    const push: Promise<Result | true> = record ? sync().pushOneNote(record) : Promise.resolve(true)
    return ResponseUtils.success(await (silent === '1' ? waitSilentPushResult(noteId, push) : push))
  })

  static readonly downloadNote = Answers<'/sync/downloadNote'>(['noteId', 'noteType'], async ({ noteId, noteType }) =>
    ResponseUtils.success(await sync().downloadNote(noteType, noteId)),
  )

  static readonly downloadNoteAttachments = Answers<'/sync/downloadNoteAttachments'>(
    ['noteId', 'noteType'],
    async ({ noteId, noteType }) => ResponseUtils.success(await sync().downloadNoteAll(noteType, noteId)),
  )

  static readonly shareNote = Answers<'/sync/shareNote'>(['noteId'], async ({ noteId, ...options }) => {
    const share = await shareNote(noteId, options)
    return ResultUtils.isSuccess(share)
      ? ResponseUtils.success(share.data)
      : ResponseUtils.error(ResponseUtils.CODE_ERROR, share.msg)
  })

  static readonly markNoteResErr = Answers<'/sync/markNoteResErr'>(['noteId'], async ({ noteId }) => {
    await sync().markNoteResErr(noteId)
    return ResponseUtils.success(noteId)
  })

  static readonly marMixNoteAudioErr = Answers<'/sync/marMixNoteAudioErr'>(['noteId'], ({ noteId }) => {
    sync()
      .marMixNoteAudioErr(noteId)
      .catch((error: unknown) => LOG_ERR('[sync] audio not fetched again', noteId, error))
    return ResponseUtils.success(noteId)
  })

  static readonly syncThings = answering<'/sync/syncThings'>(() => {
    inBackground('things', sync().syncAllThings())
    return ResponseUtils.success(true)
  })

  static readonly pushOneThings = Answers<'/sync/pushOneThings'>(['id'], async ({ id }) => {
    const things = ThingsService.getInstance()
    const isHere = things.getById(id) || ResultUtils.isSuccess(await sync().syncAllThings())
    const thing = things.getById(id)
    const refusal = isHere ? thing && (await refusalOf(sync().pushOneThings(thing))) : ResponseUtils.error()
    return refusal ?? ResponseUtils.success(things.getById(id) ?? true)
  })

  static readonly pushOneThingsDir = answering<'/sync/pushOneThingsDir'>(
    async () => (await refusalOf(sync().pushOneThingsDir())) ?? ResponseUtils.success(true),
  )

  static readonly syncBook = answering<'/sync/syncBook'>(() => {
    inBackground('book', sync().syncAllBook(false, true))
    return ResponseUtils.success(true)
  })

  static readonly pushOneBook = Answers<'/sync/pushOneBook'>(['localId'], async ({ localId: ids }) => {
    const books = BookService.getInstance()
    const found: string[] = []
    for (const localId of ids.split(',')) {
      const book = books.getById(localId)
      if (!book) continue
      found.push(localId)
      await sync().pushOneBook(book)
    }
    return ResponseUtils.success(found.flatMap((localId) => books.getById(localId) ?? []))
  })

  static readonly pushOneBookDir = answering<'/sync/pushOneBookDir'>(async () => {
    await sync().pushOneBookDir()
    return ResponseUtils.success(true)
  })

  static readonly syncSchedule = answering<'/sync/syncSchedule'>(() => {
    inBackground('calendar', sync().syncEvents())
    return ResponseUtils.success(true)
  })

  static readonly pushOneSchedule = Answers<'/sync/pushOneSchedule'>(['day'], ({ day }) => {
    inBackground('calendar', sync().pushOneSchedule(day))
    return ResponseUtils.success(true)
  })
}

/** The change is stored here and goes with the next sync, so a cloud out of reach is no failure of the core. */
async function refusalOf(push: Promise<unknown>) {
  try {
    await push
    return undefined
  } catch (error) {
    LOG_ERR('[sync] push failed', error)
    return ResponseUtils.error(ResponseUtils.CODE_ERROR, errorMessage(error))
  }
}

/** The pages hear of the outcome through the events of the sync. */
function inBackground(what: string, work: Promise<unknown>): void {
  work.catch((error: unknown) => LOG_ERR('[sync] broken off', what, error))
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
