import type { NoteEditor } from '../types.ts'

const COLUMN_COMMAND = /^mceTable(?:InsertCol(?:Before|After)|DeleteCol)$/i

/** The core takes the room of a new column from its neighbour alone. Columns that nobody has dragged stay equal. */
export function setupTableColumns(editor: NoteEditor): void {
  editor.on('init', () => editor.getDoc().addEventListener('mousedown', passOnDraggingPress, true))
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

/** The core writes all widths or heights after any press on a line between cells, so it only hears of one that drags. */
function passOnDraggingPress(press: MouseEvent) {
  const line = press.target as Element
  if (!press.isTrusted || !line.matches('.ephox-snooker-resizer-bar')) return
  press.preventDefault()
  press.stopImmediatePropagation()
  const page = line.ownerDocument
  const start = ({ buttons }: MouseEvent) => {
    if (!buttons) return
    line.dispatchEvent(new MouseEvent('mousedown', press))
    // the way is measured from the first move over this layer
    page.querySelector('.ephox-dragster-blocker')?.dispatchEvent(new MouseEvent('mousemove', press))
  }
  page.addEventListener('mousemove', start, { once: true })
}

function hasEqualColumns({ rows }: HTMLTableElement): boolean {
  const cells = [...rows].flatMap((row) => [...row.cells])
  const width = cells[0]?.style.width
  return !!width && cells.every(({ style, colSpan, rowSpan }) => style.width === width && colSpan * rowSpan === 1)
}
