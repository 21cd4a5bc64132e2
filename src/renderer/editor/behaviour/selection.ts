import type { NoteEditor } from '../types.ts'
import { applyRootAttributes, rootBlockName } from './new_block.ts'
import { hasContent } from '../model/normalise.ts'
import { filler } from '../model/list_blocks.ts'

/** The element whose children are the blocks around the caret: the note's body, or a table's cell. */
export function blockContainer(editor: NoteEditor): Element {
  return editor.dom.getParent(editor.selection.getStart(true), 'td,th,caption') ?? editor.getBody()
}

/** The blocks of the container that the selection touches, in order. */
export function selectedBlocks(editor: NoteEditor, container: Element = blockContainer(editor)): Element[] {
  const range = editor.selection.getRng()
  const first = childOf(container, range.startContainer, range.startOffset)
  let last = childOf(container, range.endContainer, range.endOffset)
  if (!first || !last) return []
  // A selection that ends before the first letter of a block does not mean that block.
  if (last !== first && isBeforeContent(last, range)) last = last.previousElementSibling ?? last
  const blocks: Element[] = []
  for (let block: Element | null = first; block; block = block.nextElementSibling) {
    blocks.push(block)
    if (block === last) return blocks
  }
  return [first]
}

export function isBeforeContent(block: Element, range: Range): boolean {
  const before = block.ownerDocument.createRange()
  before.setStart(block, 0)
  before.setEnd(range.endContainer, range.endOffset)
  return before.toString() === '' && !before.cloneContents().querySelector('img,hr')
}

function childOf(container: Element, node: Node, offset: number): Element | undefined {
  let child: Node | null = node === container ? (container.childNodes[offset] ?? container.lastChild) : node
  while (child && child.parentNode !== container) child = child.parentNode
  return child?.nodeType === Node.ELEMENT_NODE ? (child as Element) : undefined
}

/** Runs a change that moves blocks about and puts the selection back where it was in the text. */
export function keepSelection(editor: NoteEditor, change: () => void): void {
  const bookmark = editor.selection.getBookmark()
  try {
    change()
  } finally {
    editor.selection.moveToBookmark(bookmark)
  }
}

/** Puts the caret before the first letter of the block and shows it. */
export function caretToStart(editor: NoteEditor, block: Element): void {
  let node: Node = block
  const isClosed = (one: Node) => (one as Element).getAttribute?.('contenteditable') === 'false'
  while (node.firstChild && !isClosed(node)) node = node.firstChild
  const isBesideClosed = isClosed(node)
  const range = editor.dom.createRng()
  if (node.nodeName === 'SAMP') range.setStartAfter(node)
  else if (node.nodeType === Node.TEXT_NODE || (node === block && !isBesideClosed)) range.setStart(node, 0)
  else range.setStartBefore(node)
  range.collapse(true)
  // Only the core can stand the caret beside a link or a number. But it takes the selection away first, and a long
  // note is laid out twice for that.
  if (isBesideClosed) editor.selection.setRng(range)
  else editor.selection.getSel()?.setPosition(range.startContainer, range.startOffset)
  // The core's own way puts a mark into the text, and a long note is laid out once more for it.
  block.scrollIntoView({ block: 'nearest' })
}

/** Where the caret, or the beginning of what is selected, stands in the note's frame. */
export function caretBox(editor: NoteEditor): DOMRect {
  const caret = editor.selection.getRng().cloneRange()
  caret.collapse(true)
  const { startContainer: container, startOffset: offset } = caret
  // between two nodes a range has no box
  const before = container.childNodes[offset - 1]
  if (before?.nodeType === Node.TEXT_NODE) caret.setStart(before, before.nodeValue?.length ?? 0)
  const element = container.nodeType === Node.ELEMENT_NODE ? (container as Element) : container.parentElement
  return caret.getClientRects()[0] ?? element?.getBoundingClientRect() ?? new DOMRect()
}

/** Brings the caret into sight. The core by itself only shows where the caret's text begins. */
export function showCaret(editor: NoteEditor): void {
  editor.selection.scrollIntoView()
  keepInSight(editor, caretBox(editor))
}

export function keepInSight(editor: NoteEditor, { top, bottom }: DOMRect): void {
  const view = editor.getWin()
  const hidden = Math.min(0, Math.floor(top)) || Math.max(0, Math.ceil(bottom - view.innerHeight))
  if (hidden) view.scrollBy({ top: hidden, behavior: 'instant' })
}

/** An empty block needs a break to have a height and a place for the caret. */
export function padEmptyBlock(block: Element): void {
  if (hasContent(block) || block.querySelector('br')) return
  let inner = block
  while (/^(?:OL|UL|LI)$/.test(inner.firstElementChild?.tagName ?? '')) inner = inner.firstElementChild ?? inner
  inner.append(filler(block.ownerDocument))
}

/** Words that stand directly in the body or in a cell get a paragraph, so that there is a line to act on. */
export function wrapLooseText(editor: NoteEditor): void {
  const { dom } = editor
  const { startContainer, startOffset, endContainer, endOffset } = editor.selection.getRng()
  const container = startContainer.childNodes[startOffset] ?? startContainer.lastChild ?? startContainer
  const holder = dom.getParent(container, dom.isBlock as (node: Node) => boolean) ?? editor.getBody()
  if (!/^(BODY|TD|TH|CAPTION)$/.test(holder.nodeName)) return
  const isBlock = (node: Node | null): boolean => node !== null && (dom.isBlock(node as Element) as boolean)
  let first: Node | null = container === holder ? holder.firstChild : container
  while (first && first.parentNode !== holder) first = first.parentNode
  if (isBlock(first)) return
  while (first?.previousSibling && !isBlock(first.previousSibling)) first = first.previousSibling
  const paragraph = dom.create(rootBlockName(editor))
  applyRootAttributes(editor, paragraph)
  holder.insertBefore(paragraph, first)
  for (let node = first; node && !isBlock(node); node = paragraph.nextSibling) paragraph.append(node)
  if (!paragraph.hasChildNodes()) paragraph.append(filler(paragraph.ownerDocument))
  const range = dom.createRng()
  range.selectNodeContents(paragraph)
  if (startContainer !== holder) range.setStart(startContainer, startOffset)
  else if (startOffset) range.collapse(false)
  if (endContainer !== holder) range.setEnd(endContainer, endOffset)
  else if (!endOffset) range.collapse(true)
  editor.selection.setRng(range)
}
