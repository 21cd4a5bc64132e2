import type { NoteEditor } from '../types.ts'
import { lettersIn } from './level_bookmark.ts'
import { CARET } from './undo_levels.ts'

/**
 * Tab puts the caret into the first text of the next cell, even when that is a heading's number or a link, where
 * nothing can be typed. It goes behind the number, and before the link.
 */
export function setupCellCaret(editor: NoteEditor): void {
  editor.on('SetSelectionRange', (event) => {
    const { collapsed, startContainer } = event.range
    const closed = collapsed && editor.dom.getParent(startContainer, 'samp,a')
    if (!closed || closed.getAttribute('contenteditable') !== 'false' || !closed.closest('td,th')) return
    const caret = editor.dom.createRng()
    if (closed.tagName === 'SAMP') caret.setStartAfter(closed)
    else caret.setStartBefore(closed)
    caret.collapse(true)
    event.range = caret
  })
  // Cells that were swept over stay marked while somebody writes, and the next deletion would empty them all.
  editor.on('input', ({ inputType }) => {
    const table = editor.dom.getParent(editor.selection.getStart(), 'table')
    if (table && inputType.startsWith('insert')) editor.model.table.clearSelectedCells(table)
  })
  // In an emptied cell with marks that wait for words, the core would delete in the cell before.
  const waiting = `:is(td,th)>[data-mce-type="${CARET}"]:only-child`
  editor.on(
    'keydown',
    (event) => {
      if (!['Backspace', 'Delete'].includes(event.key)) return
      const cell = editor.dom.getParent(editor.selection.getStart(), waiting)?.parentElement
      if (!cell || lettersIn(cell)) return
      event.preventDefault()
      event.stopImmediatePropagation()
    },
    true,
  )
}
