import { BLOCK_TYPE, STORED_CLASS } from '../../../base/stored_html.ts'
import { quote } from './foreign_html.ts'
import { hasWords } from './lines.ts'
import { type ListKind, MAX_LIST_DEPTH, paragraphToBlock, shiftBlock } from './list_blocks.ts'
import { isListElement } from './lists.ts'

/**
 * Marks the first or the last line of a copy, or a table there, when the selection holds only a part of it, and tells
 * its kind.
 */
const PARTIAL = 'data-partial'

/** The copied blocks at the edges of the range learn what they go on with when they are pasted. */
export function markPartialLines(range: Range, first: Element | null, last: Element | null): void {
  const [start, end] = [
    lineAt(range.startContainer, range.endContainer),
    lineAt(range.endContainer, range.startContainer),
  ]
  const before = range.cloneRange()
  if (start) before.setStart(start, 0)
  before.setEnd(range.startContainer, range.startOffset)
  const goesOn = start?.tagName === 'TABLE' || hasWords(before.cloneContents())
  if (first && start && goesOn) markPartial(first, kindOf(start), false)
  if (last && end) {
    const [inside, behind] = [range.cloneRange(), range.cloneRange()]
    inside.setStart(end, 0)
    behind.setEnd(end, end.childNodes.length)
    behind.setStart(range.endContainer, range.endOffset)
    if (end.tagName === 'TABLE' || !hasWords(inside.cloneContents()) || hasWords(behind.cloneContents()))
      markPartial(last, kindOf(end), true)
  } else if (last && start && !goesOn && range.endContainer.childNodes[range.endOffset]) {
    last.after(partialLine(last.ownerDocument, ''))
  }
}

/** Takes the mark away, and answers the kind of the line of which this is a part. */
export function takePartialMark(block: Element | undefined): string | undefined {
  const marked = block?.matches(`[${PARTIAL}]`) ? block : block?.querySelector(`[${PARTIAL}]`)
  const kind = marked?.getAttribute(PARTIAL) ?? undefined
  marked?.removeAttribute(PARTIAL)
  return kind
}

/** The same for lines that look the same, whatever they say. */
export function kindOf(line: Element): string {
  const marks = ['data-mce-type', 'data-level'].map((name) => line.getAttribute(name))
  if (line.tagName !== 'LI') return [line.tagName, ...marks].join('-')
  let depth = 0
  for (let list = line.closest('ol,ul'); list; list = list.parentElement?.closest('ol,ul') ?? null) depth++
  const isTask = line.classList.contains(STORED_CLASS.TASK_ITEM)
  return `${isTask ? 'task' : line.parentElement?.tagName}-${depth}`
}

const LIST_KINDS = new Map<string, ListKind>([
  ['OL', 'ordered'],
  ['UL', 'bullet'],
  ['task', 'task'],
])

/** An empty block whose line is of the kind; a paragraph for one that there is not. */
export function blockOfKind(document: Document, kind: string): Element {
  const [name = '', mark = '', level = ''] = kind.split('-')
  const listKind = LIST_KINDS.get(name)
  const line = document.createElement(/^H[1-3]$/.test(name) ? name : 'p')
  if (mark === BLOCK_TYPE.QUOTE) quote(line, Number(level))
  if (mark === BLOCK_TYPE.CODE_LINE) line.setAttribute('data-mce-type', mark)
  if (!listKind) return line
  let block: Element = paragraphToBlock(line, listKind)
  for (let depth = 1; depth < Math.min(Number(mark), MAX_LIST_DEPTH); depth++) block = shiftBlock(block, 1)
  return block
}

/** The end of a line, of which nothing else was selected. */
function partialLine(document: Document, kind: string): Element {
  const line = document.createElement('p')
  line.setAttribute(PARTIAL, kind)
  line.append(document.createElement('br'))
  return line
}

/** The line or table that holds this end of a range, but not the other one. */
function lineAt(node: Node, other: Node): Element | undefined {
  const line = (node.nodeType === Node.ELEMENT_NODE ? (node as Element) : node.parentElement)?.closest(
    'p,h1,h2,h3,li,table',
  )
  return line && !line.contains(other) ? line : undefined
}

function markPartial(block: Element, kind: string, isLast: boolean) {
  if (!/^(?:TABLE|LI)$/.test(block.tagName) && !hasWords(block))
    return block.replaceWith(partialLine(block.ownerDocument, kind))
  // an item that only holds a deeper list is no line
  const items = isListElement(block)
    ? [...block.querySelectorAll('li')].filter(({ firstChild }) => !isListElement(firstChild))
    : []
  ;(items.at(isLast ? -1 : 0) ?? block).setAttribute(PARTIAL, kind)
}
