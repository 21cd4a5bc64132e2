import type { CellAlign } from '../tokens.ts'
import { alignOf, trimCells } from './table_cells.ts'

export function parseStrictCells(line: string): string[] {
  return trimCells(line.trim().split(/(?<!\\)\|/)).map((cell) => cell.replaceAll(String.raw`\|`, '|'))
}

export function isTableLine(line: string): boolean {
  return line.trimStart().startsWith('|') && parseStrictCells(line).length > 1
}

/** Models often write fewer than three dashes. */
export function isDividerRow(cells: readonly string[], isFromModel = false): boolean {
  const divider = isFromModel ? /^:?-+:?$/ : /^:?-{3,}:?$/
  return cells.length > 0 && cells.every((cell) => divider.test(cell.trim()))
}

export function getAligns(cells: readonly string[]): CellAlign[] {
  return cells.map(alignOf)
}

/** Fits a row to the header; a row that fits already stays as it is. */
export function normalizeRowCells(cells: readonly string[], width: number): string[] {
  if (cells.length === width && !cells.some(isPlaceholder)) return [...cells]
  const row: string[] = []
  for (const cell of cells) {
    if (row.length < width && isPlaceholder(cell)) row.push(...splitGeneratedEmptyCellPlaceholder(cell, width))
    else row.push(cell)
  }
  while (row.length < width) row.push('')
  let surplus = row.length - width
  const kept = row.toReversed().filter((cell) => cell !== '' || surplus-- <= 0)
  return kept.toReversed().slice(0, width)
}

/** Generated tables write empty cells as escaped pipes, alone or beside a text. */
function isPlaceholder(cell: string): boolean {
  return cell.startsWith('|') || cell.endsWith('|')
}

function splitGeneratedEmptyCellPlaceholder(cell: string, width: number): string[] {
  let start = 0
  while (cell[start] === '|') start++
  let end = cell.length
  while (end > start && cell[end - 1] === '|') end--
  const text = cell.slice(start, end)
  return [...blanks(start, width), ...(text ? [text] : []), ...blanks(cell.length - end, width)]
}

function blanks(count: number, width: number): string[] {
  return Array.from({ length: Math.min(count, width) }, () => '')
}
