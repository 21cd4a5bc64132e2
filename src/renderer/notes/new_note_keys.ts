import { isHar, isMac } from '../../base/env.ts'
import { isDialogOpen } from '../shared/open_dialog.ts'
import { moveFocusAfterWord } from '../shared/focus_after_word.ts'
import { askForNote, keepFirstWords } from './open/first_words.ts'
import { runAfterNextFrame } from '../shared/utils/time-utils.ts'
import { noteListState } from './state/list_values.ts'

/**
 * Ctrl+N makes a note, Ctrl+Shift+N a folder; Cmd on a Mac. OpenHarmony has neither. The editor's frame keeps its keys to
 * itself, so it listens as well.
 */
export function createOnKey(event: KeyboardEvent): void {
  const isNew = (isMac ? event.metaKey : event.ctrlKey) && event.key.toLowerCase() === 'n' && !event.altKey
  if (!isNew || event.repeat) return
  event.preventDefault()
  if (isHar) return
  // a new note takes the place of the search
  if (isDialogOpen() && !noteListState.searchVisible) return
  if (event.shiftKey) return main.emitEvent('CREATE_FOLDER')
  moveFocusAfterWord(event, (word) => {
    const first = keepFirstWords(word)
    // the input method hears of its new place with the next frame, and the work would delay that
    runAfterNextFrame(() => askForNote(first, () => main.emitEvent('CREATE_NOTE')))
  })
}
