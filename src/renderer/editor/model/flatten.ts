import { STORED_CLASS } from '../../../base/stored_html.ts'
import { listLevelNumber } from './list_labels.ts'

/** By this a copied piece of a list keeps its numbers. */
export interface OrderedItemInfo {
  readonly position: number
  readonly totalCount: number
  readonly startNumber: number
  /** The number that the item shows. */
  readonly actualNumber: number
}

interface OpenList {
  readonly kind: 'ordered' | 'bullet' | 'task'
  readonly indentation: string
  counter: number
}

const LIST_TAG = /<\/?(?:ol|ul|li)[^>]*>/gi
const INLINE = /^<\/?(?:span|strong|b|em|i|u|s|strike|del|a|samp|code|font|sub|sup)\b/i
const IS_APPLE = /mac|iphone|ipad/i.test(navigator.userAgent)

/**
 * Copied HTML for programs that do not know the editor's lists: each item becomes a paragraph that begins with its
 * number, bullet or check box.
 */
export function flattenListHtml(html: string, info?: OrderedItemInfo, isApple = IS_APPLE): string {
  const text = withoutBreaks(html)
  const stack: OpenList[] = []
  let isFirstOrdered = true
  let holdsNested = false
  let output = ''
  let position = 0
  for (const match of text.matchAll(LIST_TAG)) {
    const tag = match[0]
    output += text.slice(position, match.index)
    position = match.index + tag.length
    if (isApple && holdsNested) output += '</p>'
    holdsNested = false
    const open = stack.at(-1)
    const name = tag.slice(1, 4).toLowerCase()
    if (name === '/li') {
      if (open) open.counter++
      output += '</p>'
    } else if (name.startsWith('/')) {
      stack.pop()
    } else if (name.startsWith('li')) {
      if (/list-style-type:\s*none/i.test(tag)) continue
      holdsNested = startsWithListOpen(text.slice(position, position + 5000))
      output += `<p>${open ? open.indentation + marker(open, tag, stack.length) : ''}`
    } else {
      const indentation = open ? `${open.indentation}&nbsp;&nbsp;&nbsp;&nbsp;` : ''
      if (name.startsWith('ul')) {
        stack.push({ kind: tag.includes(STORED_CLASS.TASK_LIST) ? 'task' : 'bullet', indentation, counter: 0 })
      } else {
        const start = Number(/\sstart="(\d+)"/i.exec(tag)?.[1] ?? 0) || 1
        stack.push({ kind: 'ordered', indentation, counter: isFirstOrdered && info ? info.actualNumber : start })
        isFirstOrdered = false
      }
    }
  }
  return tidyParagraphs(output + text.slice(position), isApple)
}

/** True when the first list tag of the HTML opens a list. */
export function startsWithListOpen(html: string): boolean {
  return /^<(?:ol|ul)/i.test(/<\/?(?:ol|ul|li)/i.exec(html)?.[0] ?? '')
}

function marker(list: OpenList, tag: string, level: number): string {
  if (list.kind === 'ordered') return `${listLevelNumber(level, list.counter).toLowerCase()}. `
  if (list.kind === 'bullet') return '- '
  if (!tag.includes(STORED_CLASS.TASK_ITEM)) return ''
  return tag.includes(STORED_CLASS.DONE) ? '▣ ' : '◻ '
}

function tidyParagraphs(html: string, isApple: boolean): string {
  return (isApple ? html.replaceAll('\n\n</p>', '') : html)
    .replaceAll('<p><p>', '<p>')
    .replace(/<\/p>(?:\s*<\/p>)+/g, '</p>')
    .replace(/<p>([^<]*)(?=<p>)/g, '<p>$1</p>')
}

/** Breaks go; a blank stays where words would run together. */
function withoutBreaks(html: string): string {
  return html.replace(/<br[^>]*>/gi, (tag, offset: number) =>
    touchesText(html, offset, -1) && touchesText(html, offset + tag.length, 1) ? ' ' : '',
  )
}

/** True when the next thing on that side is a letter, looking through marks of words. */
function touchesText(html: string, from: number, direction: -1 | 1): boolean {
  let at = from
  for (;;) {
    const char = direction < 0 ? html[at - 1] : html[at]
    if (char === undefined || /\s/.test(char)) return false
    if (char !== (direction < 0 ? '>' : '<')) return true
    const other = direction < 0 ? html.lastIndexOf('<', at - 1) : html.indexOf('>', at)
    if (other < 0) return false
    const tag = direction < 0 ? html.slice(other, at) : html.slice(at, other + 1)
    if (!INLINE.test(tag) && !(direction > 0 && /^<br/i.test(tag))) return false
    at = direction < 0 ? other : other + 1
  }
}
