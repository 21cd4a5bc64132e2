import { BLOCK_TYPE } from '../../../base/stored_html.ts'
import { generateId } from './ids.ts'
import { takeWords } from './lines.ts'
import { hasContent } from './normalise.ts'
import type { ListNeighbours } from './numbering.ts'
import { captureListNeighbours, reconnectOrderedNumbering } from './numbering.ts'

const MARK = 'samp[contenteditable="false"]'

export function isHeading(element: Element | null | undefined): element is HTMLElement {
  return !!element && /^H[1-6]$/.test(element.tagName)
}

/** A heading with its number, which the heading plug-in writes. */
export function isNumberedHeading(element: Element | null | undefined): element is HTMLElement {
  return isHeading(element) && element.querySelector(MARK) !== null
}

export function removeNumberMark(element: Element): void {
  for (const mark of element.querySelectorAll(MARK)) mark.remove()
}

export function addNumberMark(heading: Element, text: string): void {
  removeNumberMark(heading)
  const mark = heading.ownerDocument.createElement('samp')
  mark.setAttribute('contenteditable', 'false')
  mark.textContent = text
  heading.prepend(mark)
}

/** The list splits around its item; later items follow on in a list of their own. */
export function itemToHeading(
  item: Element,
  level: string,
  number?: string,
): { heading?: HTMLElement; needsOrderedListRecalc: boolean } {
  const list = item.parentElement
  if (!list?.parentElement) return { needsOrderedListRecalc: false }
  const heading = list.ownerDocument.createElement(level)
  const isTopOrdered = list.tagName === 'OL' && list.parentElement.tagName !== 'LI'
  const neighbours: ListNeighbours | undefined = isTopOrdered ? captureListNeighbours(list) : undefined
  heading.setAttribute('data-id', item.getAttribute('data-id') || generateId())
  heading.append(...takeWords(item))
  if (list.tagName === 'OL' && number !== undefined) addNumberMark(heading, number)
  fill(heading)

  const rest = list.cloneNode(false) as Element
  rest.removeAttribute('data-id')
  while (item.nextSibling) rest.append(item.nextSibling)
  item.remove()
  list.after(heading)
  const tail = rest.querySelector('li') ? rest : undefined
  if (tail) heading.after(tail)
  if (!list.querySelector('li')) list.remove()
  return { heading, needsOrderedListRecalc: !!neighbours && reconnectOrderedNumbering(list, neighbours, tail) }
}

export function headingToParagraph(heading: Element): HTMLElement {
  removeNumberMark(heading)
  const paragraph = heading.ownerDocument.createElement('p')
  for (const { name, value } of heading.attributes) paragraph.setAttribute(name, value)
  paragraph.append(...heading.childNodes)
  fill(paragraph)
  heading.replaceWith(paragraph)
  return paragraph
}

export function headingToOrderedItem(heading: Element): HTMLElement {
  removeNumberMark(heading)
  const list = heading.ownerDocument.createElement('ol')
  list.setAttribute('data-mce-type', BLOCK_TYPE.ORDERED)
  const item = heading.ownerDocument.createElement('li')
  item.setAttribute('data-id', heading.getAttribute('data-id') || generateId())
  item.append(...heading.childNodes)
  fill(item)
  list.append(item)
  heading.replaceWith(list)
  return item
}

/** Headings hold no pictures: each gets a paragraph, the text around them stays in headings of the level. */
export function splitAroundImages(block: Element, level: string): HTMLElement[] {
  const headings: HTMLElement[] = []
  const put = (content: Node) => {
    const heading = block.ownerDocument.createElement(level)
    heading.append(content)
    if (!hasContent(heading)) return
    heading.setAttribute('data-id', generateId())
    block.before(heading)
    headings.push(heading)
  }
  for (let image = block.querySelector('picture,img'); image; image = block.querySelector('picture,img')) {
    const before = block.ownerDocument.createRange()
    before.setStart(block, 0)
    before.setEndBefore(image)
    put(before.extractContents())
    const paragraph = block.ownerDocument.createElement('p')
    paragraph.setAttribute('data-id', generateId())
    paragraph.append(image)
    block.before(paragraph)
  }
  const rest = block.ownerDocument.createRange()
  rest.selectNodeContents(block)
  put(rest.extractContents())
  block.remove()
  return headings
}

function fill(element: Element) {
  if (!element.hasChildNodes()) element.append(element.ownerDocument.createElement('br'))
}
