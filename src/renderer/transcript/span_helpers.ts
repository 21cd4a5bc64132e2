import { toInteger, type TimeRange } from './transcript_item.ts'

export function createElementWithClasses<Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  ...classes: (string | false)[]
): HTMLElementTagNameMap[Tag] {
  const element = document.createElement(tag)
  for (const name of classes) if (name) element.classList.add(name)
  return element
}

type Found = EventTarget | null | undefined

const hasClass = (node: Found, name: string): boolean => node instanceof HTMLElement && node.classList.contains(name)

export const isParagraph = (node: Found): node is HTMLParagraphElement => hasClass(node, 'para-text')
export const isRoleBlock = (node: Found): node is HTMLDivElement => hasClass(node, 'role-base')
export const isWordSpan = (node: Found): node is HTMLSpanElement => hasClass(node, 'span-text')
export const isVisible = (element: Element): boolean => !element.closest('.hidden')
export const isEmptySpan = (span: Element): boolean => span.textContent === '' || span.textContent === ' '
/** The word also holds a text that this view does not show, so removing it would lose that text. */
export const hasCounterpart = (span: Element): boolean => Boolean(span.getAttribute('c')?.trim())

function closest(node: Found, selector: string): HTMLElement | null {
  const element = node instanceof Element ? node : node instanceof Node ? node.parentElement : null
  return element?.closest<HTMLElement>(selector) ?? null
}

export const findSpanAncestor = (node: Found): HTMLElement | null => closest(node, '.span-text')
export const findVisibleWordSpan = (node: Found): HTMLElement | null => closest(node, '.span-text:not(.hidden)')
export const findParagraph = (node: Found): HTMLElement | null => closest(node, '.para-text')
export const findRoleBlock = (node: Found): HTMLElement | null => closest(node, '.role-base')
/** The child of the editor's container that holds the node. */
export const findBlock = (node: Found): HTMLElement | null => closest(node, '.record-editor-container > *')

export function findRoleNameText(node: Found): Text | null {
  const text = findRoleBlock(node)?.querySelector('.role-name')?.firstChild
  return text instanceof Text && text.length > 0 ? text : null
}

export const readSpanTimes = (span: Element): TimeRange => ({
  begin: toInteger(span.getAttribute('b')),
  end: toInteger(span.getAttribute('e')),
})

/** The span's one text node, which is made if it is missing. */
export function textNodeOf(span: Element): Text {
  if (span.childNodes.length === 1 && span.firstChild instanceof Text) return span.firstChild
  const text = new Text(span.textContent)
  span.replaceChildren(text)
  return text
}

/** A place in the text of a word. */
export interface Caret {
  readonly span: Element
  readonly offset: number
}

export const endOf = (span: Element): Caret => ({ span, offset: span.textContent.length })

export function placeCaret({ span, offset }: Caret): void {
  const text = textNodeOf(span)
  getSelection()?.collapse(text, Math.min(offset, text.length))
}

/** The page's selection, if it lies in the container. */
export function selectedRange(container: Element): Range | null {
  const selection = getSelection()
  const range = selection?.rangeCount ? selection.getRangeAt(0) : null
  return range && container.contains(range.commonAncestorContainer) ? range.cloneRange() : null
}
