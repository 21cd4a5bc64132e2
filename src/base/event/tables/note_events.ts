import type { StoredNote } from '../../model/note_model.ts'

/** The note list and the open note. */
export interface NoteEvents {
  'list-click': [note: unknown, keepFolder?: boolean]
  check_note: [note: StoredNote, click: unknown]
  openContextMenu: [note: StoredNote]
  'note-navigation-scroll-to-note': [type: unknown, noteId: string, dirId?: string]
  'note-created': [noteId: string]
  'refresh-list': []
  has_new_note: [data?: unknown]
  update_list: [options?: { force?: boolean }]
  update_note_info: [noteId: string]
  update_note_title: [noteId: string, title: string]
  'update-active_note': [change?: { noteName?: string }]
  cur_note_update_id: [ids: unknown]
  'conflict-copy-created': [copy: StoredNote & { oldNoteId: string }]
  goBackNote: []
  'complex-high-light': [hit: { noteId: unknown; dataRectF?: unknown }]
  capturePNG_result: [result: unknown]
}
