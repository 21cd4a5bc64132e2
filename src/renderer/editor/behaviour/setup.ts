import type { Editor } from 'hugerte'
import type { EditorProfile } from '../profiles/profile.ts'
import type { DisableModule, NoteEditor } from '../types.ts'
import { setupEnter } from './enter.ts'
import { setupFormats } from './formats.ts'
import { setupLists } from './lists.ts'
import { setupStoredForm } from './stored_form.ts'
import { setupUndo } from './undo.ts'

const ALL_ON: DisableModule = {
  jmqLeftQuickMenu: false,
  numberListNumnerEvent: false,
  quickSelectionMenu: false,
  tableSelection: false,
  taskEvent: false,
  imageDrag: false,
  enterNextLineEvent: false,
  searchReplace: false,
  deleteBackspaceEvent: false,
}

/** Puts this system's behaviour onto an editor of the core, before the host's own `setup` runs. */
export function setupEditor(core: Editor, profile: EditorProfile): void {
  const editor = core as NoteEditor
  editor.disableModule = { ...ALL_ON }
  editor.isChanged = false
  editor.inDrag = false
  setupStoredForm(editor, profile)
  setupEnter(editor)
  setupLists(editor, profile)
  setupFormats(editor, profile)
  setupUndo(editor)
}
