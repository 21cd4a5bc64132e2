/**
 * Brings note HTML into the form in which it is stored, before the editor core sees it: the core would delete
 * pictures in lists and headings and join lines that a break separates.
 */

import { BLOCKS, straightenNesting } from './nesting.ts'

const HEADING = /^H[1-6]$/
const KEEPS_DUPLICATES = new Set(['UL', 'OL', 'DL', 'LI'])

export function normaliseStoredHtml(root: Element): void {
  straightenNesting(root)
  settleBreaks(root)
  moveImagesOut(root)
  dropDuplicateWrappers(root)
}

/** Of `<b><i><b>` the outer `<b>` goes. */
export function dropDuplicateWrappers(root: Element): void {
  for (const element of [...root.querySelectorAll('*')].toReversed()) {
    if (KEEPS_DUPLICATES.has(element.tagName)) continue
    const child = onlyChild(element)
    const copy = child && onlyChild(child)
    if (child && copy && copy.tagName === element.tagName && sameAttributes(element, copy)) element.replaceWith(child)
  }
}

/**
 * Lines are blocks: a break within a paragraph starts a new one, a break at its edge goes, and list items and
 * headings have none. Only an empty paragraph keeps its break.
 */
function settleBreaks(root: Element): void {
  const split = new Set<Element>()
  for (const br of [...root.querySelectorAll('br')].toReversed()) if (root.contains(br)) settleBreak(root, br, split)
}

/** `split` holds the paragraphs whose later lines already stand behind them. */
function settleBreak(root: Element, br: Element, split: Set<Element>) {
  const block = blockOf(br, root)
  if (block.tagName === 'LI' || HEADING.test(block.tagName)) {
    if (textBeside(br, block, -1) && textBeside(br, block, 1)) br.replaceWith(' ')
    else br.remove()
    return
  }
  const before = br.previousSibling
  const after = br.nextSibling
  if (after?.nodeName === 'BR') return br.remove()
  if (before && !after && split.has(block)) return splitParagraph(block, br)
  const atEdge = (before === null) !== (after === null)
  const parent = br.parentElement
  if (atEdge && (parent === root || parent?.tagName === 'P' || (before && parent === block))) return br.remove()
  if (!after) return
  if (block.tagName === 'P') {
    split.add(block)
    return splitParagraph(block, br)
  }
  const paragraph = root.ownerDocument.createElement('p')
  for (let node = br.nextSibling; node && !BLOCKS.has(node.nodeName); node = br.nextSibling) paragraph.append(node)
  if (!paragraph.hasChildNodes()) paragraph.append(root.ownerDocument.createElement('br'))
  br.replaceWith(paragraph)
}

/** The line behind the break becomes a paragraph of its own; it keeps the marks and colours that it stood in. */
function splitParagraph(block: Element, br: Element) {
  let rest: Element | undefined
  for (let node: Element = br; node !== block; node = node.parentElement ?? block) {
    const parent = node.parentElement ?? block
    const copy = parent.cloneNode(false) as Element
    if (rest) copy.append(rest)
    while (node.nextSibling) copy.append(node.nextSibling)
    rest = copy
  }
  br.remove()
  if (!rest) return
  rest.removeAttribute('data-id')
  rest.removeAttribute('id')
  if (!hasContent(rest)) rest.replaceChildren(block.ownerDocument.createElement('br'))
  if (!hasContent(block)) block.replaceChildren(block.ownerDocument.createElement('br'))
  block.after(rest)
}

/** Pictures stand in paragraphs: those in a list, a heading or a marked word of a cell move behind it, in order. */
export function moveImagesOut(root: Element): void {
  const lastMoved = new Map<Element, Element>()
  for (const image of root.querySelectorAll('img')) {
    const group = image.closest('picture')
    const moved = group && root.contains(group) ? group : image
    if (group && group.querySelector('img') !== image) continue
    const cell = closestWithin(moved, 'td,th,caption', root)
    const place = cell ?? root
    const outermost = outermostRefusing(moved, place, cell !== undefined)
    if (!outermost) continue
    const paragraph = root.ownerDocument.createElement('p')
    ;(lastMoved.get(outermost) ?? outermost).after(paragraph)
    paragraph.append(moved)
    lastMoved.set(outermost, paragraph)
  }
  for (const left of lastMoved.keys()) if (!hasContent(left)) left.remove()
}

/** The outermost element below `place` that a picture cannot stay in, if it stands in one. */
function outermostRefusing(image: Element, place: Element, inCell: boolean): Element | undefined {
  let refuses = false
  let outermost: Element | undefined
  for (let node = image.parentElement; node && node !== place; node = node.parentElement) {
    outermost = node
    if (node.tagName === 'LI' || HEADING.test(node.tagName)) refuses = true
    if (inCell && (node.tagName === 'SPAN' || node.tagName === 'EM')) refuses = true
  }
  return refuses ? outermost : undefined
}

/** True when anything would be seen in the element: text, a picture, a rule. */
export function hasContent(element: Element): boolean {
  return /[^ \t\r\n\u200B\uFEFF]/.test(element.textContent) || element.querySelector('img,hr,table,video') !== null
}

function closestWithin(element: Element, selector: string, root: Element): Element | undefined {
  const found = element.parentElement?.closest(selector)
  return found && found !== root && root.contains(found) ? found : undefined
}

function blockOf(node: Element, root: Element): Element {
  let block = node.parentElement
  while (block && block !== root && !BLOCKS.has(block.tagName)) block = block.parentElement
  return block ?? root
}

function textBeside(br: Element, block: Element, direction: -1 | 1): boolean {
  for (let node: Node | null = br; node && node !== block; node = node.parentNode) {
    let beside = direction < 0 ? node.previousSibling : node.nextSibling
    while (beside) {
      if (BLOCKS.has(beside.nodeName)) return false
      if (beside.textContent) {
        const edge = direction < 0 ? beside.textContent.at(-1) : beside.textContent[0]
        return edge !== ' ' && edge !== '\u200B'
      }
      beside = direction < 0 ? beside.previousSibling : beside.nextSibling
    }
  }
  return false
}

function onlyChild(element: Element): Element | undefined {
  return element.childNodes.length === 1 ? (element.firstElementChild ?? undefined) : undefined
}

export function sameAttributes(one: Element, other: Element): boolean {
  return (
    one.attributes.length === other.attributes.length &&
    [...one.attributes].every((attribute) => other.getAttribute(attribute.name) === attribute.value)
  )
}
