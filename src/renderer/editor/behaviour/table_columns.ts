import type { NoteEditor } from '../types.ts'

const COLUMN_COMMAND = /^mceTable(?:InsertCol(?:Before|After)|DeleteCol)$/i

/** The core takes the room of a new column from its neighbour alone. Columns that nobody has dragged stay equal. */
export function setupTableColumns(editor: NoteEditor): void {
  editor.on('mousedown', (event) => {
    // whoever clicks on a line between two cells can write on
    if (event.target.matches('.ephox-snooker-resizer-bar')) event.preventDefault()
  })
  const currentTable = () => editor.dom.getParent<HTMLTableElement>(editor.selection.getStart(), 'table')
  let even: HTMLTableElement | undefined
  editor.on('BeforeExecCommand', ({ command }) => {
    if (!COLUMN_COMMAND.test(command)) return
    const table = currentTable()
    even = table && hasEqualColumns(table) ? table : undefined
  })
  editor.on('ExecCommand', ({ command }) => {
    const table = even
    if (!table?.isConnected || !COLUMN_COMMAND.test(command)) return
    even = undefined
    editor.undoManager.amend(() => {
      for (const { cells } of table.rows)
        for (const cell of cells) editor.dom.setStyle(cell, 'width', `${(100 / cells.length).toFixed(4)}%`)
    })
  })
}

function hasEqualColumns({ rows }: HTMLTableElement): boolean {
  const cells = [...rows].flatMap((row) => [...row.cells])
  const width = cells[0]?.style.width
  return !!width && cells.every(({ style, colSpan, rowSpan }) => style.width === width && colSpan * rowSpan === 1)
}
