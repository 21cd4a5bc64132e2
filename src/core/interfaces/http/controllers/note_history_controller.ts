import { setImmediate as nextTurn } from 'node:timers/promises'
import { NOTE_TYPE } from '../../../../base/constants.ts'
import type { CoreRoute, CoreRoutes } from '../../../../base/core_routes.ts'
import {
  MIND_NOTE_HISTORY_ADAPTER_ID,
  MIND_NOTE_HISTORY_PAYLOAD_SCHEMA_VERSION,
  NOTE_HISTORY_REASONS,
  type NoteHistoryReason,
  RECORD_TRANSCRIPT_HISTORY_ADAPTER_ID,
  RECORD_TRANSCRIPT_HISTORY_PAYLOAD_SCHEMA_VERSION,
  RICH_NOTE_HISTORY_ADAPTER_ID,
  RICH_NOTE_HISTORY_PAYLOAD_SCHEMA_VERSION,
} from '../../../../base/model/note_history_model.ts'
import type { StoredNote } from '../../../../base/model/note_model.ts'
import { NoteHistoryError } from '../../../../base/node/note_history/error.ts'
import { restoreVersion } from '../../../domains/note/history/restore_version.ts'
import { getNoteHistoryService } from '../../../domains/note/history/runtime.ts'
import { copyMindVersion, copyRichVersion } from '../../../domains/note/history/version_copies.ts'
import { NoteListService } from '../../../domains/note/service/note_list_service.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import {
  parseHistorySessionEpoch,
  parseRichNoteHistoryPayload,
  parseStructuredNoteHistoryPayload,
} from '../common/note_history_request.ts'
import { ContentSave } from '../common/content_save.ts'
import { type Answer, Answers, type RouteHandler } from '../common/required.ts'
import { ResponseUtils } from '../common/response_utils.ts'

type Fields = Readonly<Record<string, unknown>>
type HistoryRoute = Extract<CoreRoute, `/note-history/${string}`>

/** Earlier versions of notes, for the pages. Every route first makes sure that the note is the signed-in user's. */
export class NoteHistoryController {
  static readonly capture = historyHandler<'/note-history/capture'>(async (note, fields) => {
    const { reason } = fields
    if (!isReason(reason)) throw invalid('历史捕获参数无效')
    const state = stateOf(note, fields, fields['payloadJson'] ?? fields['payload'], '历史捕获参数无效')
    return getNoteHistoryService().capture({ ...state, reason })
  })

  static readonly list = historyHandler<'/note-history/list'>((note) =>
    getNoteHistoryService().list(accountId(), note.noteId),
  )

  static readonly read = historyHandler<'/note-history/read'>((note, fields) =>
    getNoteHistoryService().read(accountId(), note.noteId, versionOf(fields)),
  )

  static readonly deleteVersion = historyHandler<'/note-history/delete-version'>((note, fields) =>
    getNoteHistoryService().deleteVersion(accountId(), note.noteId, versionOf(fields)),
  )

  /** Refused when a pull has replaced the text that the page knows: nothing would hold the pulled one any more. */
  static readonly restore = ContentSave<'/note-history/restore'>(
    [],
    historyAnswer((note, fields) => {
      const versionId = versionOf(fields, '历史恢复参数无效')
      const current = fields['currentPayloadJson'] ?? fields['currentPayload']
      return restoreVersion(getNoteHistoryService(), stateOf(note, fields, current, '历史恢复参数无效'), versionId)
    }),
  )

  static readonly createRichNote = historyHandler<'/note-history/create-rich-note'>((note, fields) => {
    if (note.type !== NOTE_TYPE.RICH) throw new NoteHistoryError('UNSUPPORTED_NOTE_TYPE', '仅文字笔记支持此创建入口')
    return copyRichVersion(getNoteHistoryService(), copyOf(note, fields, versionOf(fields)))
  })

  static readonly createMindNote = historyHandler<'/note-history/create-mind-note'>((note, fields) => {
    const message = '思维导图历史创建参数无效'
    if (note.type !== NOTE_TYPE.MIND) throw invalid(message)
    return copyMindVersion(getNoteHistoryService(), copyOf(note, fields, versionOf(fields, message)))
  })
}

type Work<R extends HistoryRoute> = (note: StoredNote, fields: Fields) => Promise<CoreRoutes[R]['data']>

function historyHandler<R extends HistoryRoute>(work: Work<R>): RouteHandler<R> {
  return Answers<R>([], historyAnswer(work))
}

/** Failures carry the history's own code, which the pages tell apart. */
function historyAnswer<R extends HistoryRoute>(work: Work<R>): Answer<R> {
  return async (sent) => {
    try {
      // Reading the form of a long note has taken a while already.
      await nextTurn()
      const fields = sent as Fields
      const note = requireOwnedHistoryNote(fields['noteId'], fields['noteType'])
      return ResponseUtils.success(await work(note, fields))
    } catch (error) {
      const known = error instanceof NoteHistoryError ? error : new NoteHistoryError('WRITE_FAILED', '历史版本操作失败')
      LOG_ERR('[note-history]', known.code, known.message, known === error ? systemCode(known.cause) : error)
      return { code: ResponseUtils.CODE_ERROR, msg: known.message, data: { errorCode: known.code } } as never
    }
  }
}

/** Such as "ENOSPC". Messages of other causes may quote the note's text. */
const systemCode = (cause: unknown): string =>
  cause instanceof Error && 'code' in cause && typeof cause.code === 'string' ? cause.code : ''

function requireOwnedHistoryNote(noteId: unknown, noteType: unknown): StoredNote {
  if (typeof noteId !== 'string' || !noteId || !PROTOCOLS.has(noteType)) throw invalid('历史版本参数无效')
  const note = NoteListService.getInstance().getNoteByNoteId(noteId)
  if (note && (!note.userId || note.userId === accountId()) && note.type === noteType) return note
  throw new NoteHistoryError('UNSUPPORTED_NOTE_TYPE', '仅支持当前账号的文字、思维导图和记录笔记历史')
}

/** The kinds of notes that have a history, and the form of their versions. */
const PROTOCOLS: ReadonlyMap<unknown, { readonly adapterId: string; readonly payloadSchemaVersion: number }> = new Map([
  [
    NOTE_TYPE.RICH,
    { adapterId: RICH_NOTE_HISTORY_ADAPTER_ID, payloadSchemaVersion: RICH_NOTE_HISTORY_PAYLOAD_SCHEMA_VERSION },
  ],
  [
    NOTE_TYPE.MIND,
    { adapterId: MIND_NOTE_HISTORY_ADAPTER_ID, payloadSchemaVersion: MIND_NOTE_HISTORY_PAYLOAD_SCHEMA_VERSION },
  ],
  [
    NOTE_TYPE.RECORD,
    {
      adapterId: RECORD_TRANSCRIPT_HISTORY_ADAPTER_ID,
      payloadSchemaVersion: RECORD_TRANSCRIPT_HISTORY_PAYLOAD_SCHEMA_VERSION,
    },
  ],
])

/** The note as the page shows it. */
function stateOf({ noteId, type }: StoredNote, fields: Fields, sent: unknown, message: string) {
  const { sessionId } = fields
  const protocol = PROTOCOLS.get(type)
  if (typeof sessionId !== 'string' || !sessionId || !protocol || !type) throw invalid(message)
  const sessionEpoch = parseHistorySessionEpoch(fields['sessionEpoch'])
  const parse = type === NOTE_TYPE.RICH ? parseRichNoteHistoryPayload : parseStructuredNoteHistoryPayload
  return { accountId: accountId(), noteId, noteType: type, ...protocol, sessionId, sessionEpoch, payload: parse(sent) }
}

function versionOf({ versionId }: Fields, message = '缺少历史版本 ID'): string {
  if (typeof versionId === 'string' && versionId) return versionId
  throw invalid(message)
}

const copyOf = (note: StoredNote, fields: Fields, versionId: string) => ({
  note,
  versionId,
  displayVersionNumber: Number(fields['displayVersionNumber']),
})

const isReason = (reason: unknown): reason is NoteHistoryReason =>
  (NOTE_HISTORY_REASONS as readonly unknown[]).includes(reason)

const accountId = (): string => UserContext.getInstance().userId

const invalid = (message: string): NoteHistoryError => new NoteHistoryError('INVALID_REQUEST', message)
