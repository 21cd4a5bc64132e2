import { insertTypedLines } from '../../editor/behaviour/patterns.ts'
import type { NoteEditor } from '../../editor/types.ts'
import { writeIntoField } from '../../shared/field_focus.ts'

/** The first line goes to the end of the title, further ones into the text, where the cursor then is. */
export function writeFromTitle(
  editor: NoteEditor,
  title: HTMLTextAreaElement,
  words: string,
  takesFocus: boolean,
): void {
  const [first = '', ...text] = words.split('\n')
  // first of all, since the next key may come any moment
  if (takesFocus) {
    editor.getWin().focus()
    if (text.length) editor.focus()
    else title.focus()
  }
  title.setSelectionRange(title.value.length, title.value.length)
  writeIntoField(title, first)
  if (!text.length) return
  editor.selection.setCursorLocation()
  insertTypedLines(editor, text.join('\n'))
}
