import type { RichNoteHistoryPayload } from '../../../../base/model/note_history_model.ts'
import { NoteHistoryError } from '../../../../base/node/note_history/error.ts'
import type { NoteHistoryRendererCaptureAnswer } from '../shared/renderer_capture.ts'

export interface NoteHistoryPreSyncProtection {
  /** Whether the history is switched on. */
  readonly enabled: boolean
  /** Asks the page that has the note open, whose text may be newer than the stored one. */
  requestRendererCapture(): Promise<NoteHistoryRendererCaptureAnswer>
  readPersistedPayload(): Promise<RichNoteHistoryPayload | undefined>
  capturePersistedPayload(payload: RichNoteHistoryPayload): Promise<unknown>
  reportFailure(error: Error): void
}

/** Keeps a version of what a pull is about to replace. True always: a failure here never stops the pull. */
export async function protectRichNoteBeforeRemoteOverwrite(protection: NoteHistoryPreSyncProtection): Promise<true> {
  if (!protection.enabled) return true
  const failed = (message: string) => protection.reportFailure(new NoteHistoryError('WRITE_FAILED', message))
  const { active, captured } = await protection.requestRendererCapture()
  if (active) {
    if (!captured) failed('同步覆盖前无法建立文字笔记恢复点')
    return true
  }
  try {
    const payload = await protection.readPersistedPayload()
    if (payload) await protection.capturePersistedPayload(payload)
    else failed('同步覆盖前无法读取本地文字笔记')
  } catch (error) {
    protection.reportFailure(error instanceof Error ? error : new Error('同步覆盖前历史保护失败', { cause: error }))
  }
  return true
}
