import { hasWords } from './lines.ts'
import { isListElement, isWrapperItem } from './lists.ts'

/** Marks the first or the last line of a copy, or a table there, when the selection holds only a part of it. */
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
  if (first && goesOn) markPartial(first, false)
  if (last && end) {
    const [inside, behind] = [range.cloneRange(), range.cloneRange()]
    inside.setStart(end, 0)
    behind.setEnd(end, end.childNodes.length)
    behind.setStart(range.endContainer, range.endOffset)
    if (end.tagName === 'TABLE' || !hasWords(inside.cloneContents()) || hasWords(behind.cloneContents()))
      markPartial(last, true)
  } else if (last && start && !goesOn && range.endContainer.childNodes[range.endOffset]) {
    last.after(partialLine(last.ownerDocument))
  }
}

/** Reads the mark and takes it away. */
export function takePartialMark(block: Element | undefined): boolean {
  const marked = block?.matches(`[${PARTIAL}]`) ? block : block?.querySelector(`[${PARTIAL}]`)
  marked?.removeAttribute(PARTIAL)
  return marked !== null && marked !== undefined
}

/** The end of a line, of which nothing else was selected. */
function partialLine(document: Document): Element {
  const line = document.createElement('p')
  line.setAttribute(PARTIAL, '')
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

function markPartial(block: Element, isLast: boolean) {
  if (!/^(?:TABLE|LI)$/.test(block.tagName) && !hasWords(block))
    return block.replaceWith(partialLine(block.ownerDocument))
  const items = isListElement(block) ? [...block.querySelectorAll('li')].filter((item) => !isWrapperItem(item)) : []
  ;(items.at(isLast ? -1 : 0) ?? block).setAttribute(PARTIAL, '')
}
