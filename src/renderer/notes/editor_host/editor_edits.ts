import { appEvent } from '../../../base/event/app_event.ts'
import { currentRichEditorSession } from './rich_editor_session.ts'

let edits = 0

/** Counts every change, so that a save can tell whether more has been written since it began. */
export const editorEdits = (): number => edits

/** There is something new to save. */
export function markEditorChanged(): void {
  edits += 1
  window.JSHook?.setIsChanged?.(true)
  appEvent.emit('mce-content-input', { session: currentRichEditorSession() })
}
