import type { StoredNote } from '../../model/note_model.ts'
import type { CapturePngResult } from '../../page_records.ts'

/** The note list and the open note. */
export interface NoteEvents {
  'list-click': [note: StoredNote, keepFolder?: boolean]
  check_note: [note: StoredNote, click: { shiftKey: boolean; ctrlKey: boolean; metaKey: boolean }]
  openContextMenu: [note: StoredNote]
  /** Without a note id, only the folder is shown. */
  'note-navigation-scroll-to-note': [type: string | undefined, noteId: string, dirId?: string]
  'note-created': [noteId: string]
  'refresh-list': []
  has_new_note: [noteId: string]
  /** With `preserveCurrentNote` the open note is not closed, even if the new list lacks it. */
  update_list: [options?: { force?: boolean; preserveCurrentNote?: boolean }]
  update_note_info: [noteId: string]
  'update-active_note': [change?: { noteName?: string }]
  cur_note_update_id: [ids: { oldId: string; newId: string }]
  'conflict-copy-created': [copy: StoredNote & { oldNoteId: string }]
  goBackNote: []
  /** `dataRectF` is as the note's files hold it. */
  'complex-high-light': [hit: { noteId: string; dataRectF?: unknown }]
  /** The page adds what the core has stored. */
  capturePNG_result: [result: CapturePngResult & { name?: string; updateTime?: number }]
}
