import { HtmlCleaner } from '../../shared/html/clean_html.ts'
import { rangesOf, textsIn } from '../../shared/text_ranges.ts'

/** The text of a text block. The notebook reads `font` elements, and `<br/>` as the line break. */

const cleaner = new HtmlCleaner({
  onlyTags: ['font', 'span', 'br'],
  onlyAttributes: ['color', 'size', 'face', 'style'],
})

export const blockNodes = (file: string): DocumentFragment => cleaner.fragment(file)

/** What is stored for an edited area. */
export function blockHtml(area: Node): string {
  const html = [...area.childNodes].map(nodeHtml).join('')
  return html === '<br/>' ? '' : html
}

export function plainText(node: Node): string {
  if (node.nodeName === 'BR') return '\n'
  return node instanceof Text ? node.data : [...node.childNodes].map(plainText).join('')
}

/** The text, how many of its letters stand before the caret, and which of them are selected; a line break counts as one. */
export function caretIn(area: Node): { text: string; letters: number; selected: string } {
  const selection = getSelection()
  const range = selection?.rangeCount ? selection.getRangeAt(0) : document.createRange()
  const before = document.createRange()
  before.selectNodeContents(area)
  if (area.contains(range.endContainer)) before.setEnd(range.endContainer, range.endOffset)
  const [letters, selected] = [plainText(before.cloneContents()).length, plainText(range.cloneContents())]
  return { text: plainText(area), letters, selected }
}

/** `selected` counts the letters before it that are selected. */
export function placeCaret(area: Node, letters: number, selected = 0): void {
  const [start, end] = [placeIn(area, letters - selected), placeIn(area, letters)]
  getSelection()?.setBaseAndExtent(start.startContainer, start.startOffset, end.startContainer, end.startOffset)
}

function placeIn(area: Node, letters: number): Range {
  const place = document.createRange()
  place.selectNodeContents(area)
  place.collapse()
  let rest = letters
  for (const leaf of leavesOf(area)) {
    const { length } = plainText(leaf)
    if (leaf instanceof Text) place.setStart(leaf, Math.min(rest, length))
    else if (rest) place.setStartAfter(leaf)
    else place.setStartBefore(leaf)
    if (rest <= length) break
    rest -= length
  }
  return place
}

const leavesOf = (node: Node): Node[] => [...node.childNodes].flatMap((one) => (one.firstChild ? leavesOf(one) : one))

/** The first place of each of these words that the area holds. */
export const findWords = (area: Node, words: readonly string[]): readonly Range[] =>
  words.flatMap((word) => rangesOf(textsIn(area), word).slice(0, 1))

function nodeHtml(node: Node): string {
  if (node instanceof Text) return escapeHtml(node.data).replaceAll('\n', '<br/>')
  if (!(node instanceof Element)) return ''
  if (node.localName === 'br') return '<br/>'
  const inner = [...node.childNodes].map(nodeHtml).join('')
  const attributes = [...node.attributes].map(
    ({ name, value }) => ` ${name}="${escapeHtml(value).replaceAll('"', '&quot;')}"`,
  )
  const isFont = node.localName === 'font' || attributes.length > 0
  return isFont ? `<font${attributes.join('')}>${inner}</font>` : inner
}

const escapeHtml = (text: string) => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;')
