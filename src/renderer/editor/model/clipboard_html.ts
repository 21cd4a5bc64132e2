import { withoutCaretSpaces } from '../../../base/stored_html.ts'
import type { OrderedItemInfo } from './flatten.ts'
import { flattenListHtml } from './flatten.ts'

/** The core's own clipboard type for HTML that it copied. */
export const INTERNAL_TYPE = 'x-hugerte/html'
const MARKER = `<!-- ${INTERNAL_TYPE} -->`
const ENCODED_MARKER = '<!-- x-hugerte/encode-html -->'
const BLOCK_TAG =
  '<\\/?(?:p|h[1-6]|ul|ol|li|table|tbody|thead|tr|td|th|caption|hr|div|blockquote|picture|body|html)\\b[^>]*>'

export function markInternalHtml(html: string): string {
  return MARKER + html
}

export function unmarkInternalHtml(html: string): string {
  return html.replace(MARKER, '')
}

/** Whether the clipboard's markup was copied in this editor. */
export function isInternalHtml(html: string): boolean {
  return html.includes(MARKER)
}

/**
 * A copy that survives other programs: they see lists as numbered paragraphs, and the editor reads the exact HTML from
 * the comment in front.
 */
export function encodeCopiedHtml(html: string, info?: OrderedItemInfo): string {
  return `${ENCODED_MARKER}<!-- ${encodeURI(html.toWellFormed())} -->${forOthers(flattenListHtml(html, info))}`
}

/** The editor's own style sheet turns Arabic and Hebrew round and marks quotations; here the tags have to. */
const forOthers = (html: string): string =>
  withoutCaretSpaces(html).replace(FROM_RIGHT, '<$1 dir="rtl"').replace(QUOTED, '<blockquote>$&</blockquote>')

/** A block whose first letter is one of those. */
const FROM_RIGHT =
  /<(p|h[1-6]|t[dh])\b(?=[^>]*>(?:<(?:span|strong|b|em|i|u|s|a|font)\b[^>]*>|&\w+;|[^\p{L}<&])*[\p{Script=Arabic}\p{Script=Hebrew}])/giu
const QUOTED = /<p\b[^>]*\sdata-mce-type="quoteList"[^>]*>.*?<\/p>/gis

export function isEncodedHtml(html: string): boolean {
  return html.includes(ENCODED_MARKER)
}

/** What cannot be decoded comes back as it is. */
export function decodeCopiedHtml(html: string): string {
  const unmarked = html.replace(ENCODED_MARKER, '')
  const encoded = /<!-- (.*?) -->/s.exec(unmarked)?.[1]
  if (encoded === undefined) return html
  try {
    return decodeURI(encoded)
  } catch {
    return html
  }
}

/** Blanks of the source alone: a protected one belongs to the text, as the indentation of code. */
const SOURCE_BLANKS = '[ \\t\\r\\n]+'

export function htmlToPlainText(html: string | undefined): string {
  if (!html) return ''
  const text = withoutCaretSpaces(html)
    .replace(/<!--.*?-->/gs, '')
    .replace(/[\r\n]+/g, '\n')
    .replace(CELL, (_cell, open: string, content: string, end: string) => open + cellLine(content) + end)
    .replace(new RegExp(`(?<![ \\t\\r\\n])${SOURCE_BLANKS}(?=${BLOCK_TAG})`, 'gi'), '')
    .replace(new RegExp(`(${BLOCK_TAG})${SOURCE_BLANKS}`, 'gi'), '$1')
    .replaceAll('\n', ' ')
    .replace(/<\/t[dh]>(?=<t[dh]\b)/gi, '\t')
    .replace(/<\/samp>/gi, ' ')
    .replace(/<\/t[dh]><\/tr>|<\/(?:p|h[123]|caption)>|<br>/gi, '\n')
    .replace(/<[^>]*>/g, '')
    .replace(/[ \t]+(?=\n)/g, '')
    .replace(/^[ \n]+|[ \n]+$/g, '')
    .replace(/&nbsp;|\u00A0/gi, ' ')
  return decodeReferences(text).replace(/^\\\\n$/gm, '')
}

const CELL = /(<t[dh]\b[^>]*>)([^]*?)(<\/t[dh]>)/gi

/** A row is one line of the text, whatever lines its cells have. */
const cellLine = (content: string): string =>
  content.replace(/(?:[ \n]|<\/?(?:p|h[1-6]|ul|ol|li|div)\b[^>]*>|<br[^>]*>)+/gi, ' ').trim()

function decodeReferences(text: string): string {
  const area = document.createElement('textarea')
  area.innerHTML = text
  return area.value
}

/** True for nothing, and for text of which nothing is seen. */
export function isBlankText(text: string | null | undefined): boolean {
  return !text || /^[\s\u200B]*$/.test(text)
}

/** Tells whether the name of a node fits the pattern. */
export function nodeNameMatcher(pattern: RegExp): (node: Node | null | undefined) => boolean {
  return (node) => !!node && pattern.test(node.nodeName)
}
