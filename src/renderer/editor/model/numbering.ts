import { STORED_CLASS } from '../../../base/stored_html.ts'
import {
  canonicaliseListBlocks,
  clearListGroupMarks,
  contentList,
  GROUP_MARK_SELECTOR,
  isListElement,
  listChain,
  listDepth,
  listStartNumber,
  numberAttribute,
  removeClass,
} from './lists.ts'

const CUSTOM = 'data-custom-start'
const { MANUAL_START } = STORED_CLASS

/** Writes the number of every ordered block below the container; running it again changes nothing. */
export function renumberOrderedLists(container: Element, keepTaskMarks = false): void {
  canonicaliseListBlocks(container, keepTaskMarks)
  const hasGroupMarks = container.querySelector(GROUP_MARK_SELECTOR) !== null
  /** The last number of each depth, by depth; cut off behind a shallower block. */
  let counters: number[] = []
  for (const child of container.children) {
    if (!isListElement(child)) {
      if (counters.length && !isGap(child)) counters = []
      continue
    }
    if (hasGroupMarks) clearListGroupMarks(child)
    const chain = listChain(child)
    const depth = chain.length
    const content = chain[depth - 1] ?? child
    if (depth > 1) write(child, 'role', 'presentation')
    else child.removeAttribute('role')
    counters.length = Math.min(counters.length, depth + 1)
    if (content.tagName === 'UL') content.removeAttribute('start')
    else counters[depth] = numberBlock(child, content, depth, (counters[depth] ?? 0) + 1)
  }
}

function numberBlock(block: Element, content: Element, depth: number, automatic: number): number {
  const custom = numberAttribute(content, CUSTOM)
  const isManual = content.classList.contains(MANUAL_START)
  if (custom === undefined) {
    if (!content.hasAttribute(CUSTOM)) removeClass(content, MANUAL_START)
    write(content, 'start', String(automatic))
    return automatic
  }
  if (isManual) {
    write(content, 'start', String(custom))
    return custom
  }
  const value = derivedStart(block, depth, automatic, custom)
  write(content, 'start', String(value))
  if (value === automatic) content.removeAttribute(CUSTOM)
  else write(content, CUSTOM, String(value))
  return value
}

/** A derived start continues the nearest earlier ordered block of its depth, whatever stands between. */
function derivedStart(block: Element, depth: number, automatic: number, custom: number): number {
  for (let earlier = block.previousElementSibling; earlier; earlier = earlier.previousElementSibling) {
    if (!isListElement(earlier)) continue
    const chain = listChain(earlier)
    if (chain.length < depth) return automatic
    if (chain.length === depth && chain.at(-1)?.tagName === 'OL') return listStartNumber(earlier) + 1
  }
  return custom
}

function write(element: Element, name: string, value: string) {
  if (element.getAttribute(name) !== value) element.setAttribute(name, value)
}

/** Blank lines do not interrupt the numbers of nested lists. */
function isGap(element: Element): boolean {
  const before = element.previousElementSibling
  const after = element.nextElementSibling
  if (!isListElement(before) || !isListElement(after)) return false
  return isBlank(element) && (listDepth(before) > 1 || listDepth(after) > 1)
}

export function isBlank(element: Element): boolean {
  return ![...element.childNodes].some(counts)
}

function counts(node: Node): boolean {
  if (node.nodeType === Node.TEXT_NODE) return /[^ \t\r\n\u200B\uFEFF]/.test(node.nodeValue ?? '')
  if (node.nodeType !== Node.ELEMENT_NODE || node.nodeName === 'BR') return false
  const element = node as Element
  if (element.getAttribute('data-mce-type') === 'bookmark') return false
  return !element.hasChildNodes() || !isBlank(element)
}

export function previousOrderedBlock(block: Element): Element | undefined {
  const depth = listDepth(block)
  for (let other = block.previousElementSibling; other; other = other.previousElementSibling) {
    if (isListElement(other) && listDepth(other) === depth && contentList(other).tagName === 'OL') return other
  }
  return undefined
}

export function nextOrderedBlock(block: Element): Element | undefined {
  const depth = listDepth(block)
  for (let other = block.nextElementSibling; other; other = other.nextElementSibling) {
    if (other.tagName === 'OL' && other.parentElement?.tagName !== 'LI' && listDepth(other) === depth) return other
  }
  return undefined
}

export interface ListNeighbours {
  readonly previousBlock: Element | undefined
  readonly nextBlock: Element | undefined
  /** The next block goes on where this one stops. */
  readonly shouldReconnectNext: boolean
}

/** To be taken before an ordered block leaves the sequence, and handed to `reconnectOrderedNumbering` afterwards. */
export function captureListNeighbours(block: Element): ListNeighbours {
  const nextBlock = nextOrderedBlock(block)
  return {
    previousBlock: previousOrderedBlock(block),
    nextBlock,
    shouldReconnectNext: nextBlock !== undefined && continues(nextBlock, block),
  }
}

function continues(next: Element, block: Element): boolean {
  const content = contentList(next)
  const isManual = content.classList.contains(MANUAL_START)
  if (numberAttribute(content, CUSTOM) !== undefined && !isManual) return previousOrderedBlock(next) === block
  if (content.hasAttribute(CUSTOM) || isManual) return false
  return listStartNumber(next) === listStartNumber(block) + 1
}

export function reconnectOrderedNumbering(block: Element, neighbours: ListNeighbours, tail?: Element): boolean {
  const reference = block.isConnected ? block : neighbours.previousBlock
  const target = tail ?? (neighbours.shouldReconnectNext ? neighbours.nextBlock : undefined)
  if (!target) return false
  const content = contentList(target)
  if (reference) {
    const number = String(listStartNumber(reference) + 1)
    removeClass(content, MANUAL_START)
    content.setAttribute(CUSTOM, number)
    content.setAttribute('start', number)
  } else if (!content.classList.contains(MANUAL_START)) {
    content.removeAttribute(CUSTOM)
  }
  return true
}
