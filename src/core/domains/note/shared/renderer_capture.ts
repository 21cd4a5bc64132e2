import { randomUUID } from 'node:crypto'
import type { CoreRequests } from '../../../../base/core_events.ts'
import { ipcServer } from '../../../../base/ipc/ipc_server.ts'

export interface NoteHistoryRendererCaptureAnswer {
  /** Some page has the note in its editor. */
  readonly active: boolean
  /** That editor has made a version. */
  readonly captured: boolean
}

const ANSWER_LIMIT_MS = 1500
/** After a timeout no page is assumed to be listening, and further notes skip the wait. */
const BREAKER_OPEN_MS = 30_000

let breakerOpenUntil = 0

/** Asks the page that shows the note to keep a version of its state, saved or not. */
export function requestStructuredHistoryRendererCapture(
  noteId: string,
  server = ipcServer,
): Promise<NoteHistoryRendererCaptureAnswer> {
  const nobody = { active: false, captured: false }
  const requestId = randomUUID()
  if (Date.now() < breakerOpenUntil) {
    // A page may have opened the note since, or was only busy: it keeps its state before it hears of the pull.
    server.send('note_history_pre_sync_request', { requestId, noteId })
    return Promise.resolve(nobody)
  }
  return new Promise((resolve) => {
    const settle = (answer: NoteHistoryRendererCaptureAnswer) => {
      clearTimeout(timer)
      server.off('note_history_pre_sync_response', listener)
      resolve(answer)
    }
    const listener = (answer: CoreRequests['note_history_pre_sync_response']) => {
      if (answer.requestId === requestId && answer.noteId === noteId)
        settle({ active: answer.active === true, captured: answer.captured === true })
    }
    const timer = setTimeout(() => {
      breakerOpenUntil = Date.now() + BREAKER_OPEN_MS
      settle(nobody)
    }, ANSWER_LIMIT_MS)
    server.on('note_history_pre_sync_response', listener)
    server.send('note_history_pre_sync_request', { requestId, noteId })
  })
}
