import type { CellAlign } from '../tokens.ts'

/** Cells without the pieces before the first and behind the last pipe. */
export function trimCells(pieces: readonly string[]): string[] {
  const cells = pieces.map((piece) => piece.trim())
  if (cells[0] === '') cells.shift()
  if (cells.length > 1 && cells.at(-1) === '') cells.pop()
  return cells
}

export function alignOf(cell: string): CellAlign {
  if (!cell.endsWith(':')) return 'left'
  return cell.startsWith(':') ? 'center' : 'right'
}
