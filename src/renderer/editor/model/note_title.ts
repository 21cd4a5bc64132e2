import type { NoteEditor } from '../types.ts'

export const TITLE_ID = 'vizevid-title'

/** The note's title while somebody writes in it. */
export const focusedTitle = (editor: NoteEditor): HTMLElement | null =>
  editor.getDoc().querySelector(`#${TITLE_ID}:focus`)

/** A title that was copied from a page may have a few lines. Anything longer, or a picture, is for the text. */
export function isForText(copied: DataTransfer | null): copied is DataTransfer {
  if (!copied?.types.length) return false
  const text = copied.getData('text/plain').trim()
  return text === '' || text.length > 200 || text.split('\n').length > 3
}
