import { appEvent } from '../../../base/event/app_event.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { LOG_ERR } from '../../platform/logging/core_log.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'
import { NoteListService } from '../note/service/note_list_service.ts'
import { isPushAccepted } from '../note/sync/note_helper/push_outcome.ts'
import { isAutoDownloadOn } from './auto_download.ts'
import { needsPush } from './note_push.ts'
import { SyncManager } from './sync_manager.ts'

const SEND_MS = 60_000

/** A note that the cloud has refused: it waits for so many turns, up to that one. */
interface Refusal {
  readonly turns: number
  readonly next: number
}

/**
 * What somebody writes reaches his other devices though he stays in the note: once a minute each note that waits is
 * sent, as when it is left. After a call without an answer the whole account is synced instead, until that gets through.
 */
export function sendWaitingNotes(
  sync: Pick<SyncManager, 'isRunning' | 'syncAll' | 'pushOneNote'> = SyncManager.getInstance(),
  getWaiting: () => readonly StoredNote[] = () => NoteListService.getInstance().getMatchingList(needsPush),
): void {
  const refusals = new Map<string, Refusal>()
  let turn = 0
  let isOutage = false
  let isSending = false
  appEvent.on('cloud-unreachable', () => void (isOutage = true))
  setInterval(() => {
    turn += 1
    if (isSending || UserContext.getInstance().isSignedOut()) return
    isSending = true
    send()
      .catch((error: unknown) => LOG_ERR('[sync] what waits could not be sent', error))
      .finally(() => (isSending = false))
  }, SEND_MS).unref()

  async function send(): Promise<void> {
    if (isOutage) return syncAccount()
    const waiting = getWaiting()
    // One that has gone up meanwhile, with a run or when it was left, begins anew.
    for (const id of refusals.keys()) if (!waiting.some(({ noteId }) => noteId === id)) refusals.delete(id)
    for (const note of waiting) {
      const { turns = 1, next = turn } = refusals.get(note.noteId) ?? {}
      if (next > turn) continue
      const isSent = isPushAccepted(await sync.pushOneNote(note))
      if (isOutage) return
      if (isSent) refusals.delete(note.noteId)
      else refusals.set(note.noteId, { turns: 2 * turns, next: turn + 2 * turns })
    }
  }

  async function syncAccount(): Promise<void> {
    // It would drop the request.
    if (sync.isRunning()) return
    isOutage = false
    await sync.syncAll({ event: 'all', source: 'silent', eventsArgs: [{ notes: [false, isAutoDownloadOn()] }] })
  }
}
