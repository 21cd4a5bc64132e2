import { BLOCK_TYPE } from '../../../base/stored_html.ts'
import type { DomElement, DomNode } from '../../dom.ts'
import type { Written } from '../tokens.ts'
import { isElement } from '../../dom.ts'
import { protectReferences } from './escape_html.ts'

interface Mark {
  readonly start: string
  readonly end: string
  /** All elements that mean the same. */
  readonly names: readonly string[]
  /** Its words may begin and end with blanks, which show. */
  readonly holdsBlanks?: boolean
}

/** Stand for the stars around words until the whole line is known. No text has these characters. */
export const OPENING_STAR = '\uFDDA'
export const CLOSING_STAR = '\uFDDB'

export const writeStars = (text: string): string => text.replace(/[\uFDDA\uFDDB]/g, '*')

const BOLD: Mark = { start: OPENING_STAR.repeat(2), end: CLOSING_STAR.repeat(2), names: ['STRONG'] }
const ITALIC: Mark = { start: OPENING_STAR, end: CLOSING_STAR, names: ['EM'] }
const UNDERLINE: Mark = { start: '<u>', end: '</u>', names: ['U'], holdsBlanks: true }
const STRIKE: Mark = { start: '~~', end: '~~', names: ['S', 'STRIKE', 'DEL'] }
const MARKS = new Map([BOLD, ITALIC, UNDERLINE, STRIKE].flatMap((mark) => mark.names.map((name) => [name, mark])))

/** What the text's reader makes of coloured words and of inline code in them. */
interface StyleReader {
  readonly keepsStyle: boolean
  readonly readsCode: boolean
}

const STYLED_PARTS = /<\/?u>|<\{|>|[^<>]+|</g
const STYLED_AND_CODE = /`[^`]+`|<\/?u>|<\{|>|[^<>`]+|[<`]/g

/** Bold, italic, underlined, struck and styled words as text. */
export function serializeMark(element: DomElement, text: string, reader: StyleReader): Written | undefined {
  const mark = MARKS.get(element.tagName)
  if (mark) return { text: writeMark(element, mark, text) }
  const style = element.tagName === 'SPAN' && element.getAttribute('style')
  if (!style || element.getAttribute('data-mce-type') === BLOCK_TYPE.INLINE_CODE) return undefined
  return {
    text: reader.keepsStyle ? eachLine(text, (line) => writeStyled(protectReferences(style), line, reader)) : text,
  }
}

function writeMark(element: DomElement, mark: Mark, text: string): string {
  // markers around nothing, or doubled ones, would be read as text
  if (!text || !isShown(element, mark) || isWithin(element, mark)) return text
  const start = isSameMark(element.previousSibling, mark) ? '' : mark.start
  const end = isSameMark(element.nextSibling, mark) ? '' : mark.end
  return eachLine(text, (line) => {
    if (mark.holdsBlanks) return start + line + end
    // so would markers with a blank between them and the words
    const words = line.trim()
    const from = line.indexOf(words)
    return words ? line.slice(0, from) + start + words + end + line.slice(from + words.length) : line
  })
}

/** Markers hold within a line, and none stands around a picture's line. */
function eachLine(text: string, write: (line: string) => string): string {
  return text.replace(/^(?!!\[image\]\(|@\[).+$/gm, write)
}

function isWithin(element: DomElement, { names }: Mark): boolean {
  return element.parentElement?.closest(names.join(',')) != null
}

function isSameMark(node: DomNode | null, mark: Mark): boolean {
  return isElement(node) && mark.names.includes(node.tagName) && isShown(node, mark)
}

function isShown({ textContent }: DomElement, { holdsBlanks }: Mark): boolean {
  return (holdsBlanks ? /[^\u200B]/ : /[^\s\u200B]/).test(textContent ?? '')
}

/** A ">" ends styled text. So one that is itself text, and those of underline tags, stand between the styled pieces. */
function writeStyled(style: string, text: string, { readsCode }: StyleReader): string {
  let written = ''
  let depth = 0
  let piece = ''
  const flush = () => {
    // stars around words of several pieces stand around the words of each
    const words = piece.replace(/\uFDDA+\uFDDB+/g, '')
    const open = Math.max(0, words.split(OPENING_STAR).length - words.split(CLOSING_STAR).length)
    piece = OPENING_STAR.repeat(open)
    if (words !== piece) written += `<{${style}}${words}${CLOSING_STAR.repeat(open)}>`
  }
  for (const [part] of text.matchAll(readsCode ? STYLED_AND_CODE : STYLED_PARTS)) {
    if (depth === 0 && (part === '>' || part === '<u>' || part === '</u>')) {
      flush()
      written += part
      continue
    }
    if (part === '<{') depth++
    else if (part === '>') depth--
    piece += part
  }
  flush()
  return written
}
