import type { CellAlign } from '../tokens.ts'
import { alignOf, trimCells } from './table_cells.ts'

const splitCells = (line: string): string[] => line.trim().split(/(?<!\\)\|/)
const unescapePipes = (cell: string): string => cell.replaceAll(String.raw`\|`, '|')

export function parseStrictCells(line: string): string[] {
  return trimCells(splitCells(line)).map(unescapePipes)
}

/** The cells of a row below a header of this width. */
export function parseStrictRow(line: string, width: number): string[] {
  const pieces = splitCells(line)
  if (!pieces[0]?.trim()) pieces.shift()
  if (pieces.length > 1 && !pieces.at(-1)?.trim()) pieces.pop()
  return normalizeRowCells(joinCode(pieces, width).map(unescapePipes), width)
}

/** In a row that is too long, a "|" between backticks is a sign of the code, though nobody has escaped it. */
function joinCode(pieces: readonly string[], width: number): string[] {
  const cells: string[] = []
  for (const [index, piece] of pieces.entries()) {
    const isTooLong = cells.length + pieces.length - index > width
    const isInCode = hasOpenCode(cells.at(-1) ?? '') && pieces.slice(index).some(hasOpenCode)
    if (isTooLong && isInCode) cells.push(`${cells.pop() ?? ''}|${piece}`)
    else cells.push(piece)
  }
  return cells
}

const hasOpenCode = (text: string): boolean => (text.match(/`+/g)?.length ?? 0) % 2 === 1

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

/** Fits a row to the header; a row that fits already stays as it is, and what is too much stays in the last cell. */
export function normalizeRowCells(cells: readonly string[], width: number): string[] {
  if (cells.length === width && !cells.some(isPlaceholder)) return cells.map((cell) => cell.trim())
  const row: string[] = []
  for (const cell of cells) {
    if (row.length < width && isPlaceholder(cell)) row.push(...splitGeneratedEmptyCellPlaceholder(cell.trim(), width))
    else row.push(cell)
  }
  while (row.length < width) row.push('')
  let surplus = row.length - width
  const kept = row
    .toReversed()
    .filter((cell) => cell.trim() !== '' || surplus-- <= 0)
    .toReversed()
  return [...kept.slice(0, width - 1), kept.slice(width - 1).join('|')].map((cell) => cell.trim())
}

/** Generated tables write empty cells as escaped pipes, alone or beside a text. */
function isPlaceholder(cell: string): boolean {
  return /^\s*\||\|\s*$/.test(cell)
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
