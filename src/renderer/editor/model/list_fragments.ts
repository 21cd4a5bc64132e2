import { BLOCK_TYPE, STORED_CLASS } from '../../../base/stored_html.ts'
import { isBlankText } from './clipboard_html.ts'
import { isListElement, removeClass, WRAPPER_ATTRIBUTE } from './lists.ts'

/** The item and the lists that a copy gets when it holds the whole text of one list item; innermost first. */
export function listFragmentWrappers(ancestors: readonly Node[], range: Range): HTMLElement[] {
  const item = ancestors.find((node) => node.nodeName === 'LI' && isWhollySelected(node, range))
  const [list, ...outer] = ancestors.filter(isListElement)
  if (!item || !list) return []
  const newList = list.ownerDocument.createElement(list.tagName)
  const newItem = list.ownerDocument.createElement('li')
  for (const name of list.style) {
    if (name.startsWith('list-style')) newList.style.setProperty(name, list.style.getPropertyValue(name))
  }
  const type = list.getAttribute('data-mce-type')
  if (type) newList.setAttribute('data-mce-type', type)
  if (isTaskList(list)) {
    newList.className = STORED_CLASS.TASK_LIST
    newItem.className = STORED_CLASS.TASK_ITEM
    for (const element of [newList, newItem]) element.setAttribute('data-mce-type', BLOCK_TYPE.TASK)
  }
  const around = outer.flatMap(() => {
    const wrapper = list.ownerDocument.createElement('li')
    wrapper.style.listStyleType = 'none'
    wrapper.setAttribute(WRAPPER_ATTRIBUTE, '1')
    return [wrapper, newList.cloneNode() as HTMLElement]
  })
  return [newItem, newList, ...around]
}

export function isTaskList(list: Element): boolean {
  return list.classList.contains(STORED_CLASS.TASK_LIST) || list.getAttribute('data-mce-type') === BLOCK_TYPE.TASK
}

function isWhollySelected(node: Node, range: Range) {
  return !isBlankText(node.textContent) && range.toString().trim() === node.textContent?.trim()
}

/** After a list was split: items that only wrap other lists lose their marker. */
export function markWrapperItems(element: Element): void {
  if (!/^[OUD]L$/.test(element.tagName)) return
  for (const item of element.querySelectorAll('li')) {
    const children = [...item.childNodes].filter(isMeaningful)
    if (!children.length || !children.every((child) => /^[OUD]L$/.test(child.nodeName))) continue
    removeClass(item, STORED_CLASS.TASK_ITEM)
    item.style.listStyleType = 'none'
  }
}

function isMeaningful(node: Node): boolean {
  if (node.nodeType === Node.TEXT_NODE) return !isBlankText(node.nodeValue)
  if (node.nodeType !== Node.ELEMENT_NODE) return false
  const element = node as Element
  if (element.tagName === 'BR') return element.getAttribute('data-mce-bogus') !== '1'
  return element.tagName !== 'SPAN' || !isBlankText(element.textContent)
}
