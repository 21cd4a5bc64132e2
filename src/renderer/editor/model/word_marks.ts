import { textsIn } from '../../shared/text_ranges.ts'
import { sameAttributes } from './normalise.ts'

const MARKS = ':is(strong,b,em,i,u,s,del,span):not([data-mce-type="bookmark"],[data-mce-type="format-caret"])'
/** Where the next letter would be bold again, after bold words were cut there. */
const CARET = '[data-mce-type="format-caret"]'

/** Takes the caret out of the bold, coloured and other words of the line, and parts them there. */
export function leaveMarks(caret: Range, line: Element): void {
  let mark: Element | undefined
  for (let node: Node | null = caret.startContainer; node && node !== line; node = node.parentNode) {
    if (node.nodeType !== Node.ELEMENT_NODE) continue
    if (!(node as Element).matches(`${MARKS},${CARET}`)) return
    mark = node as Element
  }
  if (!mark) return
  const behind = caret.cloneRange()
  behind.setEndAfter(mark)
  mark.after(behind.extractContents())
  caret.setStartAfter(mark)
  caret.collapse(true)
  for (const part of [mark.nextElementSibling, mark])
    if (part && !part.textContent.replaceAll('\uFEFF', '') && !part.querySelector('img,br')) part.remove()
}

/** Words with the same marks beside each other share one element. The text `end` may stand between them. */
export function joinMarks(line: Element, end: Text): void {
  for (const text of textsIn(line)) if (text !== end && !text.data) text.remove()
  for (const mark of line.querySelectorAll(MARKS)) {
    for (;;) {
      const hasEnd = mark.nextSibling === end
      const next = hasEnd ? end.nextSibling : mark.nextSibling
      if (!(next && next.nodeName === mark.nodeName && sameAttributes(mark, next as Element))) break
      if (hasEnd) mark.append(end)
      mark.append(...next.childNodes)
      next.remove()
    }
  }
}
