import { INPUT_METHOD_KEY } from '../../shared/composing_keys.ts'
import type { NoteEditor } from '../types.ts'

/** Tab indents, so a text would hold the keyboard for good: right after Escape the key leads out of it instead. */
export function setupLeavingByKeys(editor: NoteEditor): void {
  let mayLeave = false
  editor.on('keydown', (event) => {
    if (event.key === 'Tab' && mayLeave) event.stopImmediatePropagation()
    else if (event.key !== 'Shift') mayLeave = event.key === 'Escape' && event.keyCode !== INPUT_METHOD_KEY
  })
  // void, because the core takes a false as "prevent it"
  editor.on('mousedown input blur', () => void (mayLeave = false))
}
