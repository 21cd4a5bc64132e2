/** Tables as sentences: a model that gets a page's words in reading order cannot tell the columns of a table. */
import { fieldsOf } from '../../../base/is_record.ts'

const SEPARATOR = /^:?-{3,}:?$/
const EMPTY = '无'
const [NUMBER, ITEM] = ['序号', '待办事项']

/** The text with one sentence for each row of its tables. */
export function normalizeMarkdownTables(markdown: string): string {
  const out: string[] = []
  let table: string[] = []
  const endTable = () => {
    const sentences = table.length ? toSentences(table) : []
    out.push(...(sentences.length ? sentences : table))
    table = []
  }
  for (const line of markdown.split('\n')) {
    if (isTableLine(line)) table.push(line)
    else {
      endTable()
      out.push(line)
    }
  }
  endTable()
  return out.join('\n')
}

/** The same for a table that was parsed already. */
export function serializeTableTokenContent(content: unknown): string {
  const { header, rows } = fieldsOf(content)
  if (!Array.isArray(header) || !header.length || !Array.isArray(rows)) return ''
  const names = named(header.map(String))
  return rows
    .filter((row) => Array.isArray(row))
    .map((row, place) => formatSemanticTableRow(names, resized(row.map(String), names.length), place))
    .join('\n')
}

function isTableLine(line: string): boolean {
  const text = line.trim()
  return text.startsWith('|') && text.endsWith('|') && text.split('|').length >= 3
}

function toSentences(lines: readonly string[]): string[] {
  const [header, ...body] = lines.map(parseMarkdownTableRow).filter((row) => !isSeparator(row))
  if (!header || !body.length) return []
  const width = Math.max(header.length, ...body.map((row) => row.length))
  const clean = (row: readonly string[]) => resized(row.map(sanitizeTableCell), width)
  const names = named(clean(header))
  return body.map((row, place) => formatSemanticTableRow(names, clean(row), place))
}

const parseMarkdownTableRow = (line: string): string[] =>
  line
    .trim()
    .replace(/^\|/, '')
    .replace(/\|$/, '')
    .replaceAll(String.raw`\|`, '|')
    .split('|')
    .map((cell) => cell.trim())

function isSeparator(row: readonly string[]): boolean {
  const cells = row.filter(Boolean)
  return cells.length > 0 && cells.every((cell) => SEPARATOR.test(cell))
}

const sanitizeTableCell = (cell: string): string => cell.replaceAll(/\*\*|`|\\/g, '').trim()

const resized = (row: readonly string[], width: number): string[] =>
  Array.from({ length: width }, (_, place) => row[place] ?? '')

const named = (header: readonly string[]): string[] => header.map((name, place) => name || `列${place + 1}`)

function formatSemanticTableRow(header: readonly string[], row: readonly string[], place: number): string {
  const pairs = header.map((name, column) => `${name}：${row[column] || EMPTY}`)
  if (header[0] !== NUMBER || header[1] !== ITEM) return `表格第${place + 1}行：${pairs.join('；')}`
  return [`第${row[0] || place + 1}项：${row[1] || '未命名事项'}`, ...pairs.slice(2)].join('；')
}
