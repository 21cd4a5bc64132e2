import type { NoteHistoryErrorCode } from '../../model/note_history_model.ts'

/** What goes wrong with the history, with a code for programs and a message for people. */
export class NoteHistoryError extends Error {
  override readonly name = 'NoteHistoryError'
  readonly code: NoteHistoryErrorCode

  constructor(code: NoteHistoryErrorCode, message: string, options?: ErrorOptions) {
    super(message, options)
    this.code = code
  }
}
