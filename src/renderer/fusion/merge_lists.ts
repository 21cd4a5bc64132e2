import { BLOCK_TYPE, STORED_CLASS } from '../../base/stored_html.ts'

/** Page text is rendered one list for each line. This joins neighbouring lines into the nested lists that they mean. */
export function mergeLi(html: string): string {
  if (!html.includes('<li')) return html
  const { body } = new DOMParser().parseFromString(`<!DOCTYPE html><body>${html}`, 'text/html')
  mergeChildren(body)
  return body.innerHTML
}

function mergeChildren(parent: Element): void {
  for (const child of parent.children) if (child.firstElementChild) mergeChildren(child)
  let first = parent.firstElementChild
  while (first?.nextElementSibling) {
    const second = first.nextElementSibling
    const isMerged =
      (isOrdered(first) && isOrdered(second) && mergeOrdered(first, second)) ||
      (isTasks(first) && isTasks(second) && mergeTasks(first, second))
    if (isMerged) second.remove()
    else first = second
  }
}

const isOrdered = (element: Element) => element.matches(`ol[data-mce-type="${BLOCK_TYPE.ORDERED}"]`)
const isTasks = (element: Element) => element.matches(`ul[data-mce-type="${BLOCK_TYPE.TASK}"]`)
const itemsOf = (list: Element) => [...list.children].filter(({ tagName }) => tagName === 'LI')
const startOf = (list: Element) => Number.parseInt(list.getAttribute('start') ?? '1', 10)

const isUnmarked = (item: Element) =>
  item.tagName === 'LI' &&
  (item.getAttribute('style') || item.getAttribute('data-mce-style') || '')
    .toLowerCase()
    .replace(/\s/g, '')
    .includes('list-style-type:none')

/** A wrapper only carries a deeper list. */
const isWrapper = (list: Element) =>
  isOrdered(list)
    ? list.getAttribute('start') === '0' || itemsOf(list).some(isUnmarked)
    : itemsOf(list).some((item) => !item.classList.contains(STORED_CLASS.TASK_ITEM))

/** The first list of its own kind that one of its items holds. */
const firstInner = (list: Element) =>
  itemsOf(list)
    .flatMap((item) => [...item.children])
    .find(isOrdered(list) ? isOrdered : isTasks)

function innermost(list: Element, depth = 0): { list: Element; depth: number } | undefined {
  if (!isWrapper(list)) return { list, depth }
  const inner = firstInner(list)
  return inner && innermost(inner, depth + 1)
}

function moveInto(target: Element, ...nodes: Node[]): true {
  target.append(...nodes)
  return true
}

const continueWith = (list: Element, next: Element) =>
  startOf(next) === startOf(list) + itemsOf(list).length && moveInto(list, ...next.childNodes)

function mergeOrdered(first: Element, second: Element): boolean {
  const [above, below] = [innermost(first), innermost(second)]
  if (!above || !below) return false
  if (above.depth === below.depth) return continueWith(above.list, below.list)
  const last = itemsOf(first).at(-1)
  if (above.depth > 0 || !last) return false
  const held = [...last.children].flatMap((child) => (isUnmarked(child) ? [...child.children] : child)).find(isOrdered)
  if (!held) return startOf(below.list) === 1 && moveInto(last, below.list)
  const target = innermost(held)
  return target !== undefined && continueWith(target.list, below.list)
}

function mergeTasks(first: Element, second: Element): boolean {
  if (!isWrapper(first) || !isWrapper(second)) return mergeTasksDeep(first, second)
  const [above, below] = [innermost(first), innermost(second)]
  if (!above || !below || above.depth !== below.depth) return false
  return moveInto(above.list, ...below.list.childNodes)
}

function mergeTasksDeep(first: Element, second: Element): boolean {
  if (!isWrapper(second)) return !isWrapper(first) && moveInto(first, ...second.childNodes)
  const inner = firstInner(second)
  if (!inner) return false
  if (isWrapper(first)) {
    const own = firstInner(first)
    return own !== undefined && mergeTasksDeep(own, inner)
  }
  const last = itemsOf(first).at(-1)
  if (!last) return false
  const held = [...last.children].find(isTasks)
  return held ? mergeTasksDeep(held, inner) : moveInto(last, inner)
}
