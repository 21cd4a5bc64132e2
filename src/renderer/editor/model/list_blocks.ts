import { BLOCK_TYPE, STORED_CLASS } from '../../../base/stored_html.ts'
import { generateId } from './ids.ts'
import { takeWords } from './lines.ts'
import { isTaskList } from './list_fragments.ts'
import {
  childLists,
  contentList,
  isListElement,
  isWrapperItem,
  listChain,
  removeClass,
  WRAPPER_ATTRIBUTE,
  wrapList,
} from './lists.ts'

export type ListKind = 'ordered' | 'bullet' | 'task'

export const MAX_LIST_DEPTH = 9
const NUMBER_MARKS = ['start', 'data-custom-start']

export function kindOfList(list: Element): ListKind {
  const content = contentList(list)
  if (content.tagName === 'OL') return 'ordered'
  return isTaskList(content) ? 'task' : 'bullet'
}

/** A new list of the kind, without items. */
function newList(document: Document, kind: ListKind): HTMLElement {
  const list = document.createElement(kind === 'ordered' ? 'ol' : 'ul')
  if (kind === 'task') list.className = STORED_CLASS.TASK_LIST
  const type = { ordered: BLOCK_TYPE.ORDERED, bullet: BLOCK_TYPE.BULLET, task: BLOCK_TYPE.TASK }[kind]
  list.setAttribute('data-mce-type', type)
  return list
}

/** A block that shows the item at the depth. */
function buildBlock(item: Element, kind: ListKind, depth = 1): HTMLElement {
  if (kind === 'task') item.classList.add(STORED_CLASS.TASK_ITEM)
  else removeClass(item, STORED_CLASS.TASK_ITEM, STORED_CLASS.DONE)
  if (item.getAttribute('data-mce-type') === BLOCK_TYPE.TASK) item.removeAttribute('data-mce-type')
  if (kind !== 'task') item.removeAttribute('data-thing-id')
  let block: Element = newList(item.ownerDocument, kind)
  block.append(item)
  for (let level = 1; level < depth; level++) block = wrapList(block, newList(item.ownerDocument, kind))
  return block as HTMLElement
}

/** The item that a block shows. */
export function blockItem(block: Element): Element | undefined {
  const item = contentList(block).firstElementChild
  return item?.tagName === 'LI' ? item : undefined
}

export function setBlockKind(block: Element, kind: ListKind): Element {
  const item = blockItem(block)
  if (!item) return block
  const depth = listChain(block).length
  const built = buildBlock(item, kind, depth)
  block.replaceWith(built)
  return built
}

/** Moves the block one level deeper or shallower; a block of depth 1 becomes a paragraph. */
export function shiftBlock(block: Element, by: 1 | -1): Element {
  const chain = listChain(block)
  if (by > 0) {
    if (chain.length >= MAX_LIST_DEPTH) return block
    const outer = newList(block.ownerDocument, kindOfList(block))
    block.replaceWith(outer)
    return wrapList(block, outer)
  }
  const inner = chain[1]
  if (!inner) return blockToParagraph(block)
  block.replaceWith(inner)
  return inner
}

export function blockToParagraph(block: Element): Element {
  const paragraph = block.ownerDocument.createElement('p')
  const item = blockItem(block)
  paragraph.setAttribute('data-id', item?.getAttribute('data-id') || generateId())
  const align = (item as HTMLElement | undefined)?.style.textAlign
  if (align) paragraph.style.textAlign = align
  if (item) paragraph.append(...takeWords(item))
  if (!paragraph.hasChildNodes()) paragraph.append(filler(block.ownerDocument))
  block.replaceWith(paragraph)
  return paragraph
}

/** A paragraph or heading becomes a block; the number of a numbered heading goes. */
export function paragraphToBlock(paragraph: Element, kind: ListKind): Element {
  const item = paragraph.ownerDocument.createElement('li')
  item.setAttribute('data-id', paragraph.getAttribute('data-id') || generateId())
  const align = (paragraph as HTMLElement).style.textAlign
  if (align) item.style.textAlign = align
  for (const mark of paragraph.querySelectorAll('samp[contenteditable="false"]')) mark.remove()
  item.append(...paragraph.childNodes)
  if (!item.hasChildNodes()) item.append(filler(paragraph.ownerDocument))
  const place = paragraph.ownerDocument.createComment('')
  paragraph.replaceWith(place)
  const block = buildBlock(item, kind)
  place.replaceWith(block)
  return block
}

/** The break that keeps an empty block open for the caret; it is not stored. */
export function filler(document: Document): HTMLElement {
  const br = document.createElement('br')
  br.setAttribute('data-mce-bogus', '1')
  return br
}

/**
 * Gives every line of the container's lists a block of its own, as numbering expects. Items are moved, not copied,
 * so that a selection inside them survives.
 */
export function splitListBlocks(container: Element): void {
  for (const list of childLists(container)) if (!isSingleLine(list)) splitList(list)
}

function isSingleLine(list: Element): boolean {
  let next: Element | null = list
  while (isListElement(next)) {
    const item: Element | null = next.firstElementChild
    if (next.childElementCount !== 1 || item?.tagName !== 'LI') return false
    if (!isWrapperItem(item)) return ![...item.children].some(isListElement)
    if (item.childElementCount !== 1) return false
    next = item.firstElementChild
  }
  return false
}

function splitList(top: Element) {
  const blocks: Element[] = []
  collectLines(top, [], blocks)
  top.replaceWith(...blocks)
}

/** `outer` holds the lists around this one, as empty copies. */
function collectLines(list: Element, outer: readonly Element[], blocks: Element[]) {
  const template = list.cloneNode(false) as Element
  template.removeAttribute('role')
  const put = (item: Element) => {
    if (isWrapperItem(item)) {
      for (const name of [WRAPPER_ATTRIBUTE, 'data-list-wrapper', 'style', 'data-mce-style']) item.removeAttribute(name)
      removeClass(item, STORED_CLASS.LIST_WRAPPER)
    }
    let block = template.cloneNode(false) as Element
    block.append(item)
    for (const around of outer.toReversed()) block = wrapList(block, around.cloneNode(false) as Element)
    blocks.push(block)
    // The number belongs to the first line; the others follow from it.
    for (const name of NUMBER_MARKS) template.removeAttribute(name)
    template.removeAttribute('data-id')
    removeClass(template, STORED_CLASS.MANUAL_START)
  }
  const children = [...list.children]
  for (const child of children) {
    if (isListElement(child)) {
      collectLines(child, [...outer, shell(template)], blocks)
      continue
    }
    const nodes = [...child.childNodes]
    child.replaceChildren()
    let line: Element = child
    for (const node of nodes) {
      if (isListElement(node)) {
        if (hasLine(line)) put(line)
        collectLines(node, [...outer, shell(template)], blocks)
        line = child.cloneNode(false) as Element
        for (const name of ['data-id', 'data-thing-id', 'id']) line.removeAttribute(name)
      } else {
        line.append(node)
      }
    }
    // A deletion can leave the shell of a deeper line behind, which would take a number and show nothing.
    if (hasLine(line) || !(nodes.some(isListElement) || isWrapperItem(child))) put(line)
  }
}

function hasLine(item: Element): boolean {
  return /[^\s\u200B\uFEFF]/.test(item.textContent) || item.querySelector('img,hr') !== null
}

function shell(list: Element): Element {
  const copy = list.cloneNode(false) as Element
  for (const name of [...NUMBER_MARKS, 'data-id']) copy.removeAttribute(name)
  removeClass(copy, STORED_CLASS.MANUAL_START)
  return copy
}
