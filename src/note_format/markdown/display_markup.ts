/*
 * Strips screen-only markup from rendered HTML in one of two ways. With a parser the HTML becomes
 * a tree, and a table loses its last heading only if it held an action button; without one, three
 * patterns cut the text, and each heading cell with the action title goes, whatever its table.
 */
import type { DomElement, HtmlParser } from '../dom.ts'
import { ACTION_HEADER } from './rules/table_rule.ts'

const ROOT_ID = 'jmq-filter-root'
const INDEX_MARK = /<span\s+class=(["'])jmq-index\1[^<>]*><\/span>/g
const ACTION_CELL = /<td[^<>]*>\s*<span\s+class=(["'])jmq-action-btn\1[^<>]*><\/span>\s*<\/td>/g
const ACTION_HEADER_CELL = new RegExp(`<th(?:\\s[^<>]*)?>\\s*${ACTION_HEADER}\\s*</th>`, 'g')

/** Takes out what rendered HTML has for the screen only: the marks of sources and the action column of to-do tables. */
export function stripIndexAndActionMarkup(html: string, parser?: HtmlParser): string {
  if (!html) return html
  if (!parser) return html.replace(INDEX_MARK, '').replace(ACTION_CELL, '').replace(ACTION_HEADER_CELL, '')
  const root = parser.parseFromString(`<div id="${ROOT_ID}">${html}</div>`, 'text/html').getElementById(ROOT_ID)
  if (!root) return html
  for (const mark of Array.from(root.querySelectorAll('.jmq-index'))) mark.remove()
  const tables = new Set<DomElement>()
  for (const button of Array.from(root.querySelectorAll('.jmq-action-btn'))) {
    // Looked up before the cell is removed, because a detached button has no table above it.
    const table = button.closest('table')
    if (table) tables.add(table)
    ;(button.closest('td') ?? button).remove()
  }
  for (const table of tables) {
    const header = Array.from(table.querySelectorAll('thead th')).at(-1)
    // A last column with another title stays.
    if (header?.textContent?.trim() === ACTION_HEADER) header.remove()
  }
  return root.innerHTML
}
