import { decodeName } from '../../../base/note_name.ts'
import { noteListState } from '../state/list_values.ts'
import { isSameNoteIdentity } from '../state/note_ids.ts'

/** What a draft keeps for its conflict copy, since the note may be gone by then. */
export interface NameAndLock {
  readonly noteName: string
  readonly isEncrypt: boolean
  /** Its line of text in the list, for a kind whose edits do not bring it. */
  readonly summary?: string | undefined
}

/** Nothing for a note that is neither open nor listed. */
export function nameAndLockOf(noteId: string): NameAndLock | undefined {
  const { activeNoteItem, noteList } = noteListState
  const record = [activeNoteItem, ...noteList].find((note) => isSameNoteIdentity(noteId, note?.noteId))
  if (!record) return undefined
  return { noteName: decodeName(record.noteName), isEncrypt: record.isEncrypt === 1, summary: record.summary }
}
