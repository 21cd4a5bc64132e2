import type { Editor } from 'hugerte'
import type { NoteEditor } from '../types.ts'
import type { EditorProfile } from '../profiles/profile.ts'
import { setupStoredForm } from './stored_form.ts'

/** Puts this system's behaviour onto an editor of the core, before the host's own `setup` runs. */
export function setupEditor(core: Editor, profile: EditorProfile): void {
  const editor = core as NoteEditor
  setupStoredForm(editor, profile)
}
