import type { DomElement } from '../../dom.ts'
import { isElement } from '../../dom.ts'

/** No note nests deeper; browsers flatten what does. */
export const MAX_DEPTH = 100

export function isList(element: DomElement | null): boolean {
  return element?.tagName === 'UL' || element?.tagName === 'OL'
}

/** Lists around the element's own one, up to the document's body. */
export function listDepth(item: DomElement): number {
  let depth = 0
  for (let node = item.parentElement?.parentElement ?? null; node && node.tagName !== 'BODY'; node = node.parentElement)
    if (isList(node)) depth++
  return Math.min(depth, MAX_DEPTH)
}

/** A list item as a line; an item that only carries nested lists adds nothing of its own. */
export function writeItem(item: DomElement, marker: string, text: string): { text: string } {
  if (isWrapper(item)) return { text }
  return { text: `${'  '.repeat(listDepth(item))}${marker}${oneLine(ownText(item, text))}\n` }
}

/** True for an item that holds lists and nothing else that is seen. */
export function isWrapper(item: DomElement): boolean {
  let hasList = false
  for (const node of item.childNodes) {
    if (isElement(node) && isList(node)) hasList = true
    else if (isElement(node) || node.textContent?.trim()) return false
  }
  return hasList
}

/** The text of an element's children; its plain text where they gave none. */
export function ownText(element: DomElement, text: string): string {
  return text || (element.textContent ?? '').replaceAll('\u200B', '').trim()
}

/** Reading takes blanks at its beginning for those behind the marker. */
export function oneLine(text: string): string {
  return trimBreaks(text).replace(/\n+/g, ' ').trimStart()
}

export function trimBreaks(text: string): string {
  let start = 0
  let end = text.length
  while (text[start] === '\n') start++
  while (end > start && text[end - 1] === '\n') end--
  return text.slice(start, end)
}
