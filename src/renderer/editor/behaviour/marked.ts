import type { NoteEditor } from '../types.ts'
import { isBeforeContent } from './selection.ts'

/**
 * A selection that leaves a table's cell takes whole cells, and whole rows where it leaves the table too: a part of a
 * cell could not be pasted back into its place. It is shown so as soon as the key or the mouse is let go.
 */
export function setupMarked(editor: NoteEditor): void {
  // once the core has marked what was swept over
  const show = () => queueMicrotask(() => editor.removed || markWhole(editor))
  let pressed: Element | null = null
  editor.on('mousedown', ({ target, shiftKey }) => {
    pressed = shiftKey ? null : (target as Element).closest('td,th')
  })
  editor.on('mouseup', () => {
    if (pressed) beginAt(pressed, editor.selection.getSel())
    show()
  })
  editor.on('keyup', ({ key, shiftKey }) => {
    if (shiftKey || key === 'Shift') show()
  })
  // from the far end of a marked row, one letter back would mark the same row again
  editor.on('keydown', ({ key, shiftKey }) => {
    if (shiftKey && /^Arrow(?:Left|Right)$/.test(key)) leaveRow(editor, key === 'ArrowLeft')
  })
}

/** Cells that were swept over are marked by the core; the browser's selection holds only one of them. */
export function markedCells(editor: NoteEditor): HTMLElement[] {
  return [...editor.getBody().querySelectorAll<HTMLElement>(':is(td, th)[data-mce-selected]')]
}

/** What is marked outside of `markedCells`. At a table it lies between rows. */
export function markedRange(editor: NoteEditor): Range {
  const range = editor.selection.getRng().cloneRange()
  const { first, last } = enteredRows(range)
  if (first) {
    const isTaken = hasContentBehind(first, range)
    if (!isTaken) range.setStartAfter(first.nextElementSibling ? first : tableOf(first))
    else range.setStartBefore(first.previousElementSibling ? first : tableOf(first))
  }
  if (last) {
    const isTaken = !isBeforeContent(last, range)
    if (isTaken) range.setEndAfter(last.nextElementSibling ? last : tableOf(last))
    else range.setEndBefore(last.previousElementSibling ? last : tableOf(last))
  }
  return range
}

/** Shows what `markedCells` and `markedRange` take. */
export function markWhole(editor: NoteEditor): void {
  const range = editor.selection.getRng()
  if (range.collapsed || markedCells(editor).length) return
  const from = outermost('td,th', range.startContainer, range.endContainer)
  const to = outermost('td,th', range.endContainer, range.startContainer)
  if (from && to && tableOf(from) === tableOf(to)) {
    const [start, finish] = [from, to].map((dom) => ({ dom }))
    editor.dispatch('TableSelectorChange', { start, finish })
    // the arrow keys go on from here, and a letter is written here
    editor.selection.select(from, true)
    return
  }
  const { first, last } = enteredRows(range)
  const shown = range.cloneRange()
  if (first && hasContentBehind(first, range)) shown.setStart(...edgeOf(first, true))
  if (last && !isBeforeContent(last, range)) shown.setEnd(...edgeOf(last, false))
  const selection = editor.selection.getSel()
  const isSame =
    shown.compareBoundaryPoints(Range.START_TO_START, range) === 0 &&
    shown.compareBoundaryPoints(Range.END_TO_END, range) === 0
  if (!selection || isSame) return
  const [start, end] = [
    [shown.startContainer, shown.startOffset],
    [shown.endContainer, shown.endOffset],
  ] as const
  if (isBackward(selection)) selection.setBaseAndExtent(...end, ...start)
  else selection.setBaseAndExtent(...start, ...end)
}

/** The core takes the beginning along from cell to cell, also when the mouse then leaves the table. */
function beginAt(cell: Element, selection: Selection | null) {
  const { anchorNode, focusNode, focusOffset } = selection ?? {}
  const table = tableOf(cell)
  if (!selection || !anchorNode || !focusNode) return
  if (cell.contains(anchorNode) || !table.contains(anchorNode) || table.contains(focusNode)) return
  selection.setBaseAndExtent(cell, isBackward(selection) ? cell.childNodes.length : 0, focusNode, focusOffset ?? 0)
}

function leaveRow(editor: NoteEditor, isLeft: boolean) {
  const selection = editor.selection.getSel()
  if (!selection || selection.isCollapsed || isLeft === isBackward(selection)) return
  const { first, last } = enteredRows(editor.selection.getRng())
  const row = isLeft ? last : first
  if (row) selection.extend(...edgeOf(row, isLeft))
}

/** The rows in which the range begins and ends, each where the other end lies outside of its table. */
function enteredRows({ startContainer, endContainer }: Range) {
  return {
    first: outermost('tr', startContainer, endContainer),
    last: outermost('tr', endContainer, startContainer),
  }
}

function outermost(selector: string, node: Node, other: Node): HTMLElement | undefined {
  let found: HTMLElement | undefined
  const element = node.nodeType === Node.ELEMENT_NODE ? (node as HTMLElement) : node.parentElement
  for (let one = element?.closest<HTMLElement>(selector); one && !one.contains(other);)
    one = (found = one).parentElement?.closest<HTMLElement>(selector)
  return found
}

const tableOf = (part: Element): Element => part.closest('table') ?? part

function hasContentBehind(row: Element, range: Range): boolean {
  const behind = range.cloneRange()
  behind.setEnd(row, row.childNodes.length)
  return behind.toString() !== '' || behind.cloneContents().querySelector('img,hr') !== null
}

/** Where the words of a row begin or end. */
function edgeOf(row: Element, isStart: boolean): [Node, number] {
  let node: Node = row
  for (let next: Node | null = row; next; next = isStart ? next.firstChild : next.lastChild) node = next
  if (node.nodeType === Node.TEXT_NODE) return [node, isStart ? 0 : (node.nodeValue ?? '').length]
  const parent = node.parentNode ?? row
  return [parent, [...parent.childNodes].indexOf(node as ChildNode)]
}

function isBackward({ anchorNode, anchorOffset, focusNode, focusOffset }: Selection): boolean {
  if (!anchorNode || !focusNode) return false
  if (anchorNode === focusNode) return focusOffset < anchorOffset
  return (anchorNode.compareDocumentPosition(focusNode) & Node.DOCUMENT_POSITION_PRECEDING) !== 0
}
