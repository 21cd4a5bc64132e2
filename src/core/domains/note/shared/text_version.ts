import { NOTE_TYPE } from '../../../../base/constants.ts'
import {
  type NoteHistoryReason,
  RICH_NOTE_HISTORY_ADAPTER_ID,
  RICH_NOTE_HISTORY_PAYLOAD_SCHEMA_VERSION,
  type RichNoteHistoryPayload,
} from '../../../../base/model/note_history_model.ts'
import type { NoteJson, StoredNote } from '../../../../base/model/note_model.ts'
import { textOf } from '../../../../base/read_values.ts'
import type { NewNoteVersion } from './note_hooks.ts'

/** The stored text of a note as its history keeps it. */
export const textPayload = ({ noteName = '' }: StoredNote, { html, extContent }: NoteJson): RichNoteHistoryPayload => ({
  title: noteName,
  html: textOf(html),
  extContent: textOf(extContent),
})

export const textVersion = (
  accountId: string,
  noteId: string,
  reason: NoteHistoryReason,
  payload: RichNoteHistoryPayload,
): NewNoteVersion => ({
  accountId,
  noteId,
  noteType: NOTE_TYPE.RICH,
  adapterId: RICH_NOTE_HISTORY_ADAPTER_ID,
  payloadSchemaVersion: RICH_NOTE_HISTORY_PAYLOAD_SCHEMA_VERSION,
  reason,
  payload,
})
