import { BLOCK_TYPE, STORED_CLASS } from '../../../base/stored_html.ts'

/**
 * Lists of a note are blocks directly below its body, one for each line. The line lies in the innermost list; each
 * further level wraps another one around it, whose item is invisible.
 */

export const WRAPPER_ATTRIBUTE = 'data-lw'
const GROUP_MARKS = ['data-group-id', 'merge', 'data-mce-start']
export const GROUP_MARK_SELECTOR = GROUP_MARKS.map((name) => `[${name}]`).join(',')

export function isListElement(node: Node | null | undefined): node is HTMLElement {
  return node?.nodeName === 'OL' || node?.nodeName === 'UL'
}

/** The lists directly below the container; the answer stays as it is while they are replaced. */
export function childLists(container: Element): HTMLElement[] {
  return [...container.children].filter(isListElement)
}

/** An item that only carries a nested list. */
export function isWrapperItem(item: Element): boolean {
  return (
    item.tagName === 'LI' &&
    (item.getAttribute(WRAPPER_ATTRIBUTE) === '1' ||
      item.getAttribute('data-list-wrapper') === '1' ||
      item.classList.contains(STORED_CLASS.LIST_WRAPPER))
  )
}

/** The list and the lists nested in its wrapper items, outermost first. */
export function listChain(list: Element): HTMLElement[] {
  const chain: HTMLElement[] = []
  let next: Element | null | undefined = list
  while (isListElement(next)) {
    chain.push(next)
    const first: Element | null = next.firstElementChild
    next = first && isWrapperItem(first) ? first.firstElementChild : null
  }
  return chain
}

export function listDepth(list: Element): number {
  return listChain(list).length
}

export function contentList(list: Element): Element {
  return listChain(list).at(-1) ?? list
}

export function listStartNumber(list: Element): number {
  return numberAttribute(contentList(list), 'start') ?? 1
}

/** The attribute as a number above 0; anything else counts as none. */
export function numberAttribute(element: Element, name: string): number | undefined {
  const value = Number.parseInt(element.getAttribute(name) ?? '', 10)
  return value > 0 ? value : undefined
}

export function clearListGroupMarks(list: Element): void {
  for (const element of [list, ...list.querySelectorAll(GROUP_MARK_SELECTOR)])
    for (const name of GROUP_MARKS) element.removeAttribute(name)
}

/** Gives every block whose chain mixes kinds of lists the kind of its content list. */
export function canonicaliseListBlocks(container: Element, keepTaskMarks = false): void {
  for (const list of childLists(container)) canonicaliseBlock(list, keepTaskMarks)
}

function canonicaliseBlock(block: HTMLElement, keepTaskMarks: boolean) {
  const chain = listChain(block)
  const content = chain.at(-1)
  if (!content || chain.length === 1) return
  const isOneKind = chain.every((list) => list.tagName === content.tagName)
  const wrappers = chain.slice(0, -1).map((list) => list.firstElementChild)
  const hasMarks =
    !keepTaskMarks && wrappers.some((item) => item?.hasAttribute('class') || item?.hasAttribute('data-mce-type'))
  if ((isOneKind && !hasMarks) || !isSingleItemChain(chain)) return
  if (!keepTaskMarks) wrappers.forEach(clearTaskMarks)
  if (isOneKind) return

  const item = content.querySelector(':scope > li')
  const shell = emptyCopy(content)
  let built = shell.cloneNode(false) as Element
  if (item) built.append(item)
  shell.removeAttribute('data-custom-start')
  for (let level = 1; level < chain.length; level++) built = wrapList(built, shell.cloneNode(false) as Element)
  built.setAttribute('role', 'presentation')
  block.replaceWith(built)
}

/** Puts the list into a wrapper item of `outer`. */
export function wrapList(list: Element, outer: Element): Element {
  const wrapper = list.ownerDocument.createElement('li')
  wrapper.style.listStyleType = 'none'
  wrapper.setAttribute(WRAPPER_ATTRIBUTE, '1')
  wrapper.append(list)
  outer.append(wrapper)
  return outer
}

function isSingleItemChain(chain: readonly Element[]): boolean {
  const top = chain[0]
  if (!top || top.hasAttribute('data-group-id') || top.hasAttribute('merge')) return false
  return chain.every((list, index) => {
    const items = [...list.children].filter((child) => child.tagName === 'LI')
    const item = items[0]
    if (items.length !== 1 || !item) return false
    const lists = [...item.children].filter(isListElement).length
    return index === chain.length - 1 ? lists === 0 : isWrapperItem(item) && lists === 1
  })
}

/** The list without content and without the marks that belong to its place. */
function emptyCopy(list: Element): Element {
  const copy = list.cloneNode(false) as Element
  for (const name of [...GROUP_MARKS, 'data-id', 'role']) copy.removeAttribute(name)
  removeClass(copy, STORED_CLASS.MANUAL_START)
  if (copy.tagName === 'UL') {
    copy.removeAttribute('start')
    copy.removeAttribute('data-custom-start')
  }
  return copy
}

function clearTaskMarks(item: Element | null) {
  if (!item) return
  removeClass(item, STORED_CLASS.TASK_ITEM, STORED_CLASS.DONE)
  if (item.getAttribute('data-mce-type') === BLOCK_TYPE.TASK) item.removeAttribute('data-mce-type')
}

export function removeClass(element: Element, ...names: string[]): void {
  if (!element.hasAttribute('class')) return
  element.classList.remove(...names)
  if (!element.classList.length) element.removeAttribute('class')
}
