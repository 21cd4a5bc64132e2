import { copiedLines } from '../../editor/model/copied_lines.ts'

/** A task copied out of a note names a to-do, an event or what is searched for by its words alone. */
export function pasteWordsIntoFields(): void {
  document.addEventListener('paste', (event) => {
    const field = event.target
    if (event.defaultPrevented || !(field instanceof HTMLInputElement) || field.readOnly) return
    const lines = copiedLines(event.clipboardData)
    if (!lines?.length) return
    event.preventDefault()
    // unlike a new value, it can be undone, and the field's owner hears of it
    document.execCommand('insertText', false, lines.join(' '))
  })
}
