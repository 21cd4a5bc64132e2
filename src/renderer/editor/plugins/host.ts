import type { EditorProfile } from '../profiles/profile.ts'
import type { NoteEditor, RichHostApi } from '../types.ts'

/** The host's functions; those that it does not offer are missing. */
export function hostOf(profile: EditorProfile): Partial<RichHostApi> {
  return window[profile.hostName] ?? {}
}

/** Tells later whether the editor still shows the note that it shows now. */
export function rememberNote(editor: NoteEditor, profile: EditorProfile): () => boolean {
  // the pages of a note share the editor, and are told apart by their text alone
  const noteId = () => (profile.kind === 'rich' ? window.JSHook?.getNoteId?.() : Symbol('page'))
  const before = noteId()
  const parts = [...editor.getBody().children]
  // a new note gets its cloud id while it is written in; another note takes the whole text away
  return () => !editor.removed && (noteId() === before || parts.some((part) => part.isConnected))
}
