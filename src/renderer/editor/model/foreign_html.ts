import { STORED_CLASS } from '../../../base/stored_html.ts'
import { contentList, isListElement, isWrapperItem } from './lists.ts'

const PLAIN_SIGNS = '0123456789+-−=()n'
const RAISED = { signs: '⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻⁻⁼⁽⁾ⁿ', prefix: '^' }
const LOWERED = { signs: '₀₁₂₃₄₅₆₇₈₉₊₋₋₌₍₎ₙ', prefix: '_' }
/** Footnote marks, ordinal endings and trade marks read the same on the line. */
const SAME_ON_THE_LINE = /^(?:\[.*\]|st|nd|rd|th|[®™©*†‡]+)$/

/** Says with the means of a note what HTML of other programs says with elements and attributes that a note lacks. */
export function keepMeaning(content: DocumentFragment): void {
  for (const anchor of content.querySelectorAll('a:not([href])')) anchor.replaceWith(...anchor.childNodes)
  for (const table of content.querySelectorAll<HTMLTableElement>('table:has([colspan], [rowspan])')) unmergeCells(table)
  for (const part of content.querySelectorAll<HTMLElement>('table, table :is(col, td, th)')) dropFixedWidth(part)
  const shifted = content.querySelectorAll<HTMLElement>('sup,sub,span[style*="vertical-align"]')
  for (const element of [...shifted].toReversed()) spellOutShift(element)
  for (const list of content.querySelectorAll<HTMLOListElement>('ol[start]')) keepStartNumber(list)
}

/** A column that just holds the small letters of a spreadsheet would break each word of a note's larger ones. */
function dropFixedWidth(part: HTMLElement) {
  if (!part.getAttribute('width')?.endsWith('%')) part.removeAttribute('width')
  if (!part.style.width.endsWith('%')) part.style.removeProperty('width')
  if (!part.getAttribute('style')) part.removeAttribute('style')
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
  const { signs, prefix } = shift === 'sub' ? LOWERED : RAISED
  const spelled = text.split('').map((sign) => signs[PLAIN_SIGNS.indexOf(sign)])
  if (spelled.every(Boolean)) (element.querySelector('a') ?? element).textContent = spelled.join('')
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
