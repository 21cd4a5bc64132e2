import { Quote } from '../../../base/utils/string_utils.ts'
import { HtmlCleaner } from '../../shared/html/clean_html.ts'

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

/** The first place of each of these words that the area holds. */
export const findWords = (area: Node, words: readonly string[]): readonly Range[] =>
  words.flatMap((word) => findWord(area, word) ?? [])

/** In any case and across elements. */
function findWord(area: Node, word: string): Range | undefined {
  const pattern = new RegExp(Quote(word), 'i')
  const found = word ? pattern.exec(area.textContent ?? '') : null
  if (!found) return undefined
  const [start, end] = [found.index, found.index + found[0].length]
  const range = new Range()
  const texts = document.createTreeWalker(area, NodeFilter.SHOW_TEXT)
  for (let node = texts.nextNode(), before = 0; node instanceof Text; node = texts.nextNode()) {
    if (start >= before && start < before + node.length) range.setStart(node, start - before)
    if (end > before && end <= before + node.length) range.setEnd(node, end - before)
    before += node.length
  }
  return range
}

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
