import { BLOCK_TYPE, STORED_CLASS } from '../../../base/stored_html.ts'
import { generateId } from './ids.ts'
import { contentList, isListElement, listChain, removeClass } from './lists.ts'

/** The element that holds a block's words: the paragraph or heading itself, or the item that a list shows. */
export function lineOf(block: Element): Element | undefined {
  const line = isListElement(block) ? contentList(block).firstElementChild : block
  return line?.matches('p,h1,h2,h3,li') ? line : undefined
}

/** True when something was written there; the number of a heading does not count. */
export function hasWords(part: Element | DocumentFragment): boolean {
  const number = part.querySelector('samp')?.textContent ?? ''
  return /[^ \t\r\n\u200B\uFEFF]/.test(part.textContent.replace(number, '')) || !!part.querySelector('img,hr,table')
}

/** A block of the same kind and depth, without words, tick, to-do and number of its own. */
export function emptyLike(block: Element): Element {
  const copy = block.cloneNode(true) as Element
  const line = lineOf(copy) ?? copy
  line.replaceChildren()
  for (const element of [...listChain(copy), line]) {
    for (const name of ['id', 'data-id', 'data-thing-id', 'data-custom-start']) element.removeAttribute(name)
    removeClass(element, STORED_CLASS.DONE, STORED_CLASS.MANUAL_START)
  }
  line.setAttribute('data-id', generateId())
  return copy
}

/** Takes the words out of a line, without the space that held the caret's place in a new numbered item. */
export function takeWords(line: Element): Node[] {
  const walker = line.ownerDocument.createTreeWalker(line, NodeFilter.SHOW_TEXT)
  while (walker.nextNode()) {
    const text = walker.currentNode as Text
    if (line.tagName === 'LI' && text.data === '\u200B') text.data = ''
  }
  return [...line.childNodes].filter((node) => node.nodeValue !== '')
}

/** A quote or code line that becomes something else leaves its marks behind. */
export function clearLineMarks(block: Element): void {
  const type = block.getAttribute('data-mce-type')
  if (type !== BLOCK_TYPE.QUOTE && type !== BLOCK_TYPE.CODE_LINE) return
  for (const name of ['data-mce-type', 'data-level', 'data-mce-style']) block.removeAttribute(name)
  const { style } = block as HTMLElement
  style.removeProperty('--quote-level')
  if (!style.length) block.removeAttribute('style')
}
