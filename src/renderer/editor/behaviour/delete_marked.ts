import { hasWords, lineOf } from '../model/lines.ts'
import { dropEmptyMarks } from '../model/nesting.ts'
import type { NoteEditor } from '../types.ts'
import { joinLines } from './join_lines.ts'
import { markedCells, markedRange, markWhole } from './marked.ts'
import { caretToStart, isBeforeContent, padEmptyBlock } from './selection.ts'
import { emptyLine } from './table_edges.ts'

/** The browser would give what is left of the last line the kind of the first. */
export function setupDeleteMarked(editor: NoteEditor): void {
  editor.on('keydown', (event) => {
    if (!/^(?:Backspace|Delete)$/.test(event.key) || event.isDefaultPrevented()) return
    if (editor.disableModule.deleteBackspaceEvent || !marksLines(editor)) return
    event.preventDefault()
    deleteMarked(editor)
    const inputType = event.key === 'Delete' ? 'deleteContentForward' : 'deleteContentBackward'
    editor.dispatch('input', new InputEvent('input', { inputType }))
  })
}

/** Deletes what is marked and nothing else. Whatever takes the place of a selection begins with this. */
export function deleteMarked(editor: NoteEditor): void {
  const isLines = marksLines(editor)
  const [cell] = markedCells(editor)
  if (isLines) editor.undoManager.transact(() => deleteLines(editor))
  else editor.execCommand('Delete')
  // pasted cells are laid over those from the caret on
  if (cell?.isConnected) editor.selection.setCursorLocation(cell, 0)
}

/** Whether several lines are marked, after cells that the selection has left have been marked whole. */
export function marksLines(editor: NoteEditor): boolean {
  markWhole(editor)
  const { collapsed, startContainer, endContainer } = editor.selection.getRng()
  if (collapsed || markedCells(editor).length) return false
  const lineAround = (node: Node) => editor.dom.getParent(node, editor.dom.isBlock as (node: Node) => boolean)
  return lineAround(startContainer) !== lineAround(endContainer)
}

/** The rest of the last line goes on with the words left of the first one. Without any, it stays as it is. */
function deleteLines(editor: NoteEditor): void {
  editor.execCommand('UpdateListStore')
  const range = markedRange(editor)
  if (range.collapsed) return editor.selection.setRng(range)
  const container = editor.dom.getParent(range.commonAncestorContainer, 'td,th,caption') ?? editor.getBody()
  const blocks = [...container.children].filter((block) => range.intersectsNode(block))
  const first = blocks[0]?.contains(range.startContainer) ? blocks[0] : undefined
  const last = blocks.at(-1)?.contains(range.endContainer) ? blocks.at(-1) : undefined
  const [head, tail] = [first && lineOf(first), last && lineOf(last)]
  const before = range.cloneRange()
  if (head) before.setStart(head, 0)
  before.setEnd(range.startContainer, range.startOffset)
  const keepsHead = hasWords(before.cloneContents())
  const keepsTail = !head || (last && isBeforeContent(last, range))
  const behind = range.endContainer === container ? container.children[range.endOffset] : undefined
  range.deleteContents()
  for (const line of [head, tail]) {
    line?.normalize()
    if (line) dropEmptyMarks(line)
  }

  if (first && head && keepsHead) {
    editor.selection.select(head, true)
    editor.selection.collapse(false)
    if (last && tail) {
      joinLines(editor, head, tail)
      if (!hasWords(last)) last.remove()
    }
  } else if (last && tail && (keepsTail || hasWords(tail))) {
    if (head) first?.remove()
    settle(editor, last)
  } else if (behind && lineOf(behind)) {
    if (head) first?.remove()
    caretToStart(editor, behind)
  } else if (first && head) {
    if (tail) last?.remove()
    settle(editor, first)
  } else {
    const line = emptyLine(editor)
    range.insertNode(line)
    settle(editor, line)
  }
  const [only, other] = container.children
  if (container === editor.getBody() && only && !other && !hasWords(only)) {
    const line = emptyLine(editor)
    only.replaceWith(line)
    settle(editor, line)
  }
  editor.execCommand('UpdateListStore')
  editor.nodeChanged()
}

function settle(editor: NoteEditor, block: Element) {
  padEmptyBlock(block)
  caretToStart(editor, block)
}
