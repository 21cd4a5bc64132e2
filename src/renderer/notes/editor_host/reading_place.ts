import { movedLine } from '../../../base/moved_line.ts'
import { TITLE_ID } from '../../editor/model/note_title.ts'
import type { NoteEditor } from '../../editor/types.ts'
import { drawAll } from './gradual_display.ts'
import { theEditor } from './editor_instance.ts'

/**
 * Remembers where somebody reads and writes in the editor's text. The answer leads back there once a newer text of the
 * same note stands in its place. A dialog has the focus of the text that somebody writes in.
 */
export function keepReadingPlace(editor = theEditor(), isWriting = editor?.hasFocus()): () => void {
  if (!editor) return () => {}
  const before = lineTexts(editor.getBody())
  const topLine = [...editor.getBody().children].findIndex((line) => line.getBoundingClientRect().bottom > 0)
  const top = editor.getBody().children[topLine]?.getBoundingClientRect().top ?? 0
  const caret = editor.selection.getBookmark(2, true)
  const title = editor.getDoc().querySelector<HTMLElement>(`#${TITLE_ID}:focus`)
  return () => {
    if (editor.removed) return
    const after = lineTexts(editor.getBody())
    if (title) title.focus()
    else if (isWriting && isPath(caret)) {
      // the last step leads to the line
      const move = (path: number[]) => path.with(-1, movedLine(before, after, path.at(-1) ?? 0))
      editor.selection.moveToBookmark({
        ...caret,
        start: move(caret.start),
        ...(caret.end && { end: move(caret.end) }),
      })
    }
    if (topLine <= 0) return
    drawAll()
    const line = editor.getBody().children[movedLine(before, after, topLine)]
    if (line) editor.getWin().scrollBy(0, line.getBoundingClientRect().top - top)
  }
}

type Bookmark = ReturnType<NoteEditor['selection']['getBookmark']>
const isPath = (bookmark: Bookmark): bookmark is Extract<Bookmark, { start: number[] }> =>
  'start' in bookmark && Array.isArray(bookmark.start)

const lineTexts = (body: HTMLElement): string[] => [...body.children].map(({ textContent }) => textContent)
