import { shallowReactive } from 'vue'
import type { NoteJson, StoredNote } from '../../../base/model/note_model.ts'
import type { RichEditorSession, RichEditorSource } from './rich_editor_session.ts'

/** The text note that belongs to the open handwritten note or recording, while it is shown beside it. */
export const linkedText = shallowReactive({
  relationInfo: undefined as { readonly textNoteId: string; readonly textNoteSource: number } | undefined,
  relationRichDetail: undefined as NoteJson | undefined,
  relationRichItem: undefined as StoredNote | undefined,
  /** It has a reading password that was not given yet. */
  linkedNoteLocked: false,
  /** Of the stored text; saves carry it, so that a newer one from elsewhere is not overwritten. */
  revision: '',
})

/** The editor's sessions for a linked text note, and for a text that the open note itself holds. */
export const heldSessions: Partial<Record<RichEditorSource, RichEditorSession>> = {}

export const linkedTextNoteId = (): string =>
  linkedText.relationInfo?.textNoteId ?? linkedText.relationRichItem?.noteId ?? ''
