/*
 * Turns what a page does with a note's history into signed requests to a running core. Each call
 * adds the note's id and type to its own fields, as a JSON body for a POST or as a query for a
 * GET, and the parsed answer is typed by the route.
 */
import type { CoreAnswer, CoreRoute, CoreRoutes } from '../../base/core_routes.ts'
import type { NoteHistoryPayload, NoteHistoryReason } from '../../base/model/note_history_model.ts'
import type { CoreProcess } from './core_process.ts'

type HistoryRoute = Extract<CoreRoute, `/note-history/${string}`>
type Fields = Readonly<Record<string, unknown>>

/** The history of one note as a page uses it that has the note open. */
export class HistoryPage {
  readonly noteId: string
  readonly noteType: string
  private readonly core: CoreProcess

  constructor(core: CoreProcess, noteId: string, noteType: string) {
    this.core = core
    this.noteId = noteId
    this.noteType = noteType
  }

  /**
   * `session` is spread last, so a test can act as another page or epoch; by default both are the
   * same as in `restore`.
   */
  capture(payload: unknown, reason: NoteHistoryReason = 'timer', session: Fields = {}) {
    return this.post('/note-history/capture', { reason, payload, sessionId: 'page', sessionEpoch: 1, ...session })
  }

  list = () => this.get('/note-history/list')
  read = (versionId: string) => this.get('/note-history/read', { versionId })
  deleteVersion = (versionId: string) => this.post('/note-history/delete-version', { versionId })
  createRichNote = (versionId: string) => this.post('/note-history/create-rich-note', { versionId })
  createMindNote = (versionId: string) => this.post('/note-history/create-mind-note', { versionId })

  restore(versionId: string, currentPayload: NoteHistoryPayload) {
    return this.post('/note-history/restore', { versionId, currentPayload, sessionId: 'page', sessionEpoch: 1 })
  }

  /**
   * Fields come after the note's own, so a given `noteId` replaces this page's.
   */
  post<R extends HistoryRoute>(route: R, fields: Fields) {
    const body = JSON.stringify({ ...this.note, ...fields })
    const headers = { 'Content-Type': 'application/json' }
    return answerOf<R>(this.core.request(route, { method: 'POST', headers, body }))
  }

  private get<R extends HistoryRoute>(route: R, fields: Readonly<Record<string, string>> = {}) {
    // The query belongs to the path that is signed. `read('v1')` on note `n1` asks for
    // `/note-history/read?noteId=n1&noteType=…&versionId=v1`.
    return answerOf<R>(this.core.request(`${route}?${new URLSearchParams({ ...this.note, ...fields }).toString()}`))
  }

  private get note() {
    return { noteId: this.noteId, noteType: this.noteType }
  }
}

/**
 * The HTTP status is not looked at: a refusal with a JSON body is returned like any answer, and a
 * body that is not JSON rejects.
 */
async function answerOf<R extends CoreRoute>(response: Promise<Response>): Promise<CoreAnswer<CoreRoutes[R]['data']>> {
  return (await (await response).json()) as CoreAnswer<CoreRoutes[R]['data']>
}
