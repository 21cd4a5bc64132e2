import { BLOCK_TYPE, STORED_CLASS } from '../../../base/stored_html.ts'
import { textsIn } from '../../shared/text_ranges.ts'
import { shiftedSigns, shiftOf } from './formulas.ts'
import { contentList, isListElement, isWrapperItem } from './lists.ts'
import { BLOCK_SELECTOR, FOREIGN_SELECTOR } from './nesting.ts'

/** Words of these are bold by themselves. */
const BOLD = 'b,strong,th,h1,h2,h3,h4,h5,h6'

/** Footnote marks, ordinal endings and trade marks read the same on the line. */
const SAME_ON_THE_LINE = /^(?:\[.*\]|st|nd|rd|th|[®™©*†‡]+)$/

/** Says with the means of a note what HTML of other programs says with elements and attributes that a note lacks. */
export function keepMeaning(content: DocumentFragment): void {
  for (const anchor of content.querySelectorAll('a:not([href])')) anchor.replaceWith(...anchor.childNodes)
  for (const label of content.querySelectorAll('[style*="mso-list:ignore" i]')) spellOutBullet(label)
  for (const table of content.querySelectorAll<HTMLTableElement>('table:has([colspan], [rowspan])')) unmergeCells(table)
  for (const part of content.querySelectorAll<HTMLElement>('table, table :is(col, td, th)')) dropFixedWidth(part)
  for (const block of content.querySelectorAll<HTMLElement>(':is(p, div, h1, h2, h3, h4, h5, h6, td, th)[align]'))
    block.style.textAlign ||= block.getAttribute('align') ?? ''
  for (const font of content.querySelectorAll<HTMLFontElement>('font[color]')) {
    font.style.color ||= font.color
    font.removeAttribute('color')
  }
  for (const part of content.querySelectorAll<HTMLElement>('[style*="color" i], [style*="background" i]'))
    dropPageColors(part)
  for (const text of textsIn(content)) markStyledText(text)
  const shifted = content.querySelectorAll<HTMLElement>('sup,sub,span[style*="vertical-align"]')
  for (const element of [...shifted].toReversed()) spellOutShift(element)
  for (const list of content.querySelectorAll<HTMLOListElement>('ol[start]')) keepStartNumber(list)
  for (const list of content.querySelectorAll(':is(ol, ul):not([data-mce-type])'))
    list.setAttribute('data-mce-type', list.tagName === 'OL' ? BLOCK_TYPE.ORDERED : BLOCK_TYPE.BULLET)
}

/** Quotations as a note has them, line by line. Lists, headings and tables in them have no such form and stay. */
export function keepQuotations(content: DocumentFragment): void {
  for (const quotation of [...content.querySelectorAll('blockquote')].toReversed()) {
    let line: HTMLElement | undefined
    const nodes = [...quotation.childNodes]
    for (const node of nodes) {
      const isBreak = node.nodeName === 'BR'
      if (isBreak && line) node.remove()
      if (isBreak ? line : node instanceof Element && node.matches(BLOCK_SELECTOR)) line = undefined
      else if (line || isBreak || node.textContent?.trim()) {
        line ??= quotation.insertBefore(quotation.ownerDocument.createElement('p'), node)
        line.append(node)
        if (isBreak) line = undefined
      }
    }
    for (const line of quotation.querySelectorAll<HTMLElement>(`p,${FOREIGN_SELECTOR}`)) {
      if (line.matches('blockquote,pre') || line.querySelector(BLOCK_SELECTOR) || line.closest('li, td, th')) continue
      const level = line.hasAttribute('data-level') ? Number(line.dataset['level']) + 1 : 0
      quote(line, level)
    }
  }
}

/** The same for lines that begin with ">", one for each level. */
export function quoteMarkedLines(content: DocumentFragment): void {
  for (const line of content.querySelectorAll<HTMLElement>('p:not([data-mce-type])')) {
    const { firstChild } = line
    const marks = firstChild?.nodeType === Node.TEXT_NODE && /^(?:>\s?)+/.exec(firstChild.nodeValue ?? '')?.[0]
    if (!marks) continue
    firstChild.nodeValue = firstChild.nodeValue?.slice(marks.length) ?? ''
    quote(line, marks.replace(/\s/g, '').length - 1)
  }
}

export function quote(line: HTMLElement, level: number) {
  line.setAttribute('data-mce-type', BLOCK_TYPE.QUOTE)
  line.setAttribute('data-level', String(level))
  line.style.setProperty('--quote-level', String(level))
}

/** Bold and italics that a page has set by style, which a note stores for colours and sizes alone. */
function markStyledText(text: Text) {
  if (!text.data.trim()) return
  const styleOf = (property: 'fontWeight' | 'fontStyle', marks: string) => {
    for (let element = text.parentElement; element; element = element.parentElement) {
      if (element.matches(marks)) return ''
      if (element.style[property]) return element.style[property]
    }
    return ''
  }
  const weight = styleOf('fontWeight', BOLD)
  if (/^(?:italic|oblique)/.test(styleOf('fontStyle', 'i,em'))) wrapText(text, 'em')
  if (weight.startsWith('bold') || Number(weight) >= 600) wrapText(text, 'strong')
}

function wrapText(text: Text, name: 'strong' | 'em') {
  const mark = text.ownerDocument.createElement(name)
  text.replaceWith(mark)
  mark.append(text)
}

/** Word's bullets are letters of symbol fonts, which a note would show as "l", "q" or "Ø". */
function spellOutBullet(label: Element) {
  const letter = label.firstChild
  const font = label.closest<HTMLElement>('[style*="font-family" i]')?.style.fontFamily ?? ''
  if (letter?.nodeType !== Node.TEXT_NODE || !/^"?(?:wingdings|webdings|symbol|courier new)/i.test(font)) return
  if (letter.nodeValue?.trim().length === 1) letter.nodeValue = '•'
}

/** A column that just holds the small letters of a spreadsheet would break each word of a note's larger ones. */
function dropFixedWidth(part: HTMLElement) {
  if (!part.getAttribute('width')?.endsWith('%')) part.removeAttribute('width')
  if (!part.style.width.endsWith('%')) part.style.removeProperty('width')
  if (!part.getAttribute('style')) part.removeAttribute('style')
}

/** Ink and paper of a page, by day or by night, say nothing, and would be boxes or unseen words in the other look. */
function dropPageColors(part: HTMLElement) {
  const { style } = part
  const { color, backgroundColor: ground } = style
  const ink = greyOf(color)
  const paper = greyOf(ground)
  style.removeProperty('background') // a note stores the colour alone, and none for cells and paragraphs
  const isPaper = paper >= 250 || (paper < 50 && ink >= 200)
  if (!isPaper && part.matches('span, font, table')) style.backgroundColor = ground
  if ((ink < 100 || ink >= 200) && !part.closest('[style*="background-color"]')) style.removeProperty('color')
  if (!style.length) part.removeAttribute('style')
}

let paint: OffscreenCanvasRenderingContext2D | null | undefined

/**
 * From 0 for black to 255 for white and for none; NaN for a colour, also a dark one such as the navy blue of office
 * programs. Pages name even black in many notations, all of which a canvas knows.
 */
function greyOf(color: string): number {
  paint ??= new OffscreenCanvas(1, 1).getContext('2d', { willReadFrequently: true })
  if (!paint) return Number.NaN
  paint.clearRect(0, 0, 1, 1)
  paint.fillStyle = 'transparent' // stays when the next names no colour
  paint.fillStyle = color
  paint.fillRect(0, 0, 1, 1)
  const [red = 0, green = 0, blue = 0, alpha] = paint.getImageData(0, 0, 1, 1).data
  const least = Math.min(red, green, blue)
  if (!alpha) return 255
  return Math.max(red, green, blue) - least < 32 ? least : Number.NaN
}

/** A merged cell keeps its first place and empty cells take the others, so that all stay under their heads. */
function unmergeCells(table: HTMLTableElement) {
  const rows = [...table.rows]
  const grid = rows.map((): (Element | 'covered')[] => [])
  let width = 0
  for (const [top, row] of rows.entries()) {
    let left = 0
    for (const cell of row.cells) {
      while (grid[top]?.[left]) left++
      // a span ends with its part of the table, and 0 means all of it
      const covered = grid
        .slice(top, cell.rowSpan ? top + cell.rowSpan : undefined)
        .filter((_places, down) => rows[top + down]?.parentNode === row.parentNode)
      for (const places of covered) for (let right = 0; right < cell.colSpan; right++) places[left + right] = 'covered'
      covered[0]?.splice(left, 1, cell)
      // Pages write colspan="100" for "the whole row": columns in which no cell begins are not added at the end.
      width = Math.max(width, left + 1)
      cell.removeAttribute('colspan')
      cell.removeAttribute('rowspan')
    }
  }
  for (const [top, row] of rows.entries()) {
    const cells = Array.from({ length: width }, (_none, left) => grid[top]?.[left])
    row.replaceChildren(
      ...cells.map((cell) => (typeof cell === 'object' ? cell : row.ownerDocument.createElement('td'))),
    )
  }
}

/** 10⁶ and H₂O where there are such characters, else x^k and a_(i,j). */
function spellOutShift(element: HTMLElement) {
  const shift = element.tagName === 'SPAN' ? element.style.verticalAlign : element.localName
  const text = element.textContent.trim()
  if (!/^su(?:p|per|b)$/.test(shift) || !text || SAME_ON_THE_LINE.test(text)) return
  const { prefix } = shiftOf(shift)
  const spelled = shiftedSigns(text, shiftOf(shift))
  if (spelled) (element.querySelector('a') ?? element).textContent = spelled
  else if (text.length === 1) element.prepend(prefix)
  else {
    element.prepend(`${prefix}(`)
    element.append(')')
  }
}

/** Numbering counts from 1 unless a start was set by hand. */
function keepStartNumber(list: HTMLOListElement) {
  const isDeeperLine = list.parentElement && isWrapperItem(list.parentElement)
  if (list.start <= 1 || isDeeperLine || contentList(list) !== list || list.start === numberAfterEarlier(list)) return
  list.setAttribute('data-custom-start', String(list.start))
  list.classList.add(STORED_CLASS.MANUAL_START)
}

function numberAfterEarlier(list: Element): number {
  for (let earlier = list.previousElementSibling; isListElement(earlier); earlier = earlier.previousElementSibling) {
    if (earlier.tagName === 'OL' && contentList(earlier) === earlier)
      return Number(earlier.getAttribute('start') ?? 1) + earlier.childElementCount
  }
  return 1
}
