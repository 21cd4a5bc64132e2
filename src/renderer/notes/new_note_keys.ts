import { isMac } from '../../base/env.ts'
import { isDialogOpen } from '../shared/open_dialog.ts'

/**
 * Ctrl+N makes a note, Ctrl+Shift+N a folder; Cmd on a Mac. The editor's frame keeps its keys to itself, so it listens as
 * well.
 */
export function createOnKey(event: KeyboardEvent): void {
  const isNew = (isMac ? event.metaKey : event.ctrlKey) && event.key.toLowerCase() === 'n' && !event.altKey
  if (!isNew || event.repeat) return
  event.preventDefault()
  if (isDialogOpen()) return
  main.emitEvent(event.shiftKey ? 'CREATE_FOLDER' : 'CREATE_NOTE')
}
