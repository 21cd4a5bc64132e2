import { shallowRef } from 'vue'
import { errorMessage } from '../../../base/error_message.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import type { NoteHistoryReason } from '../../../base/model/note_history_model.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { isNoteHistoryEnabled } from '../state/list_values.ts'
import { resolveNoteIdAlias } from '../state/note_ids.ts'
import { NoteHistoryCaptureCoordinator, type NoteHistorySession } from './capture_coordinator.ts'

interface NoteHistorySource<P> {
  readonly noteType: string
  isDirty(): boolean
  /** The note as it is now; nothing while it is not shown. */
  getPayload(): P | undefined
}

let sessions = 0

/** Makes the versions of whichever note a page has open. Between `stop` and `start` it does nothing. */
export class NoteHistoryCapture<P> {
  readonly source: NoteHistorySource<P>
  private readonly open = shallowRef<{ session: NoteHistorySession; coordinator: NoteHistoryCaptureCoordinator<P> }>()

  constructor(source: NoteHistorySource<P>) {
    this.source = source
  }

  /** `readBaseline` gives the note as it was loaded. */
  start(noteId: string, readBaseline?: () => P): void {
    this.stop()
    if (!isNoteHistoryEnabled) return
    const session = { noteId, epoch: 1, sessionId: `note-history-session-${Date.now()}-${(sessions += 1)}` }
    const coordinator = new NoteHistoryCaptureCoordinator<P>({
      ...this.source,
      submitCapture: (...version) => this.submit(session, ...version),
    })
    this.open.value = { session, coordinator }
    if (readBaseline) this.setInitialBaseline(readBaseline)
  }

  /** The note is being left: what was changed in it becomes a version, which nobody waits for. */
  leave(): void {
    void this.capture('switch')
    this.stop()
  }

  /** The page goes on in another note, with what it shows. */
  moveTo(noteId: string): void {
    const shown = this.source.getPayload()
    this.leave()
    this.start(noteId, shown && (() => shown))
  }

  stop(): void {
    this.open.value?.coordinator.clearActivityTimers()
    this.open.value = undefined
  }

  getSession(): NoteHistorySession | undefined {
    return this.open.value?.session
  }

  setInitialBaseline(read: () => P): void {
    this.open.value?.coordinator.setInitialBaseline(read)
  }

  markContentChanged(): void {
    this.open.value?.coordinator.markContentChanged()
  }

  /** Unless forced, only after a change. True when the core has the note's present state as a version. */
  async capture(reason: NoteHistoryReason, force = false): Promise<boolean> {
    return this.open.value?.coordinator.capture(reason, force) ?? false
  }

  async captureFormer(payload: P): Promise<boolean> {
    return this.open.value?.coordinator.captureFormer(payload) ?? false
  }

  private async submit(session: NoteHistorySession, reason: NoteHistoryReason, payload: P, isBaseline: boolean) {
    const noteId = resolveNoteIdAlias(session.noteId)
    const { noteType } = this.source
    // The core replaces a "switch" version by what the same session sends a moment later; the baseline has to stay.
    const sessionId = isBaseline ? `${session.sessionId}-baseline` : session.sessionId
    const state = { sessionId, sessionEpoch: session.epoch, payload }
    const { code, data } = await coreApi
      .captureNoteHistory({ noteId, noteType, reason, ...state })
      .catch((error: unknown) => ({ code: 500, data: { errorCode: errorMessage(error) } }))
    if (code !== 200)
      shell.logger.error(`[note_history] not captured noteId=${noteId} reason=${reason}`, fieldsOf(data).errorCode)
    return code === 200
  }
}
