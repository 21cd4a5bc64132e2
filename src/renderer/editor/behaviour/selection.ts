import type { NoteEditor } from '../types.ts'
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

function isBeforeContent(block: Element, range: Range): boolean {
  const before = block.ownerDocument.createRange()
  before.setStart(block, 0)
  before.setEnd(range.endContainer, range.endOffset)
  return before.toString() === '' && !before.cloneContents().querySelector('img,hr')
}

function childOf(container: Element, node: Node, offset: number): Element | undefined {
  if (node === container) return container.children[Math.min(offset, container.children.length - 1)]
  let child: Node | null = node
  while (child && child.parentNode !== container) child = child.parentNode
  return child instanceof Node || child ? (child as Element) : undefined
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
  while (node.firstChild && node.nodeName !== 'SAMP') node = node.firstChild
  if (node.nodeName === 'SAMP' && node.nextSibling) node = node.nextSibling
  const range = editor.dom.createRng()
  if (node.nodeType === Node.TEXT_NODE || node === block) range.setStart(node, 0)
  else range.setStartBefore(node)
  // The core's own way takes the selection away first, and a long note is laid out twice for it.
  editor.selection.getSel()?.setPosition(range.startContainer, range.startOffset)
  // The core's own way puts a mark into the text, and a long note is laid out once more for it.
  block.scrollIntoView({ block: 'nearest' })
}

/** An empty block needs a break to have a height and a place for the caret. */
export function padEmptyBlock(block: Element): void {
  if (hasContent(block) || block.querySelector('br')) return
  let inner = block
  while (/^(?:OL|UL|LI)$/.test(inner.firstElementChild?.tagName ?? '')) inner = inner.firstElementChild ?? inner
  inner.append(filler(block.ownerDocument))
}
