import { renderInline } from '../inline/tags.ts'
import type { MarkdownConverterOptions } from '../options.ts'
import type { InlineRule, MarkdownBlockRule, ParsedBlock, TableToken } from '../tokens.ts'
import { MarkdownBlockType } from '../tokens.ts'
import { getAligns, isDividerRow, isTableLine, parseStrictCells, parseStrictRow } from './strict_table.ts'
import { trimCells } from './table_cells.ts'

const TODO_MATCH = ['待办', '任务']
const ACTION_PLACEHODLER = '--action--'
export const ACTION_HEADER = '操作'

/** Tables between pipes; the rich-text editor reads a stricter form, which the other converters would not. */
export class TableRule implements MarkdownBlockRule<TableToken> {
  protected readonly options: MarkdownConverterOptions
  private readonly isStrict: boolean
  private readonly cellCache = new Map<string, string>()
  private isIncremental = false

  constructor(options: MarkdownConverterOptions = {}) {
    this.options = options
    this.isStrict = options.isRichEditor === true
  }

  /** While a text is being received, a blank last line is the start of what may become the next row. */
  setIncrementalMode(isIncremental: boolean): void {
    this.isIncremental = isIncremental
  }

  parse(lines: readonly string[], index: number): ParsedBlock<TableToken> | undefined {
    let end = index
    while (end < lines.length && (this.isRow(lines[end] ?? '', end > index) || this.beginsRow(lines, end, index))) end++
    if (end === index) return undefined
    const [header = [], ...rows] = lines.slice(index, end).map((line) => this.parseCells(line))
    const content = this.isStrict
      ? strictContent(header, lines.slice(index + 1, end), this.options.isFromModel)
      : basicContent(header, rows)
    if (this.options.eableTableSchedule && header.some(namesTasks)) {
      content.header.push(ACTION_HEADER)
      for (const row of content.rows) row.push(ACTION_PLACEHODLER)
    }
    const last = this.takesBlankLine(lines, end) ? end : end - 1
    return { token: { type: MarkdownBlockType.Table, text: '', content }, index: last }
  }

  parseCells(line: string): string[] {
    // models write a backslash before a "|" that is text
    return this.isStrict || this.options.isFromModel ? parseStrictCells(line) : trimCells(line.trim().split('|'))
  }

  render({ content, startLine = 0 }: TableToken, inlineRules: readonly InlineRule[]): string {
    const cell = (name: string, text: string, column: number) =>
      `<${name} style="text-align: ${content.align[column] ?? 'center'}">${text}</${name}>`
    const header = content.header.map((text, column) => cell('th', this.renderCell(text, inlineRules), column))
    const rows = content.rows.map((row) => {
      const cells = row.map((text, column) => {
        const isAction = text === ACTION_PLACEHODLER
        return cell(
          'td',
          isAction ? '<span class="jmq-action-btn"></span>' : this.renderCell(text, inlineRules),
          column,
        )
      })
      return `<tr>${cells.join('')}</tr>`
    })
    return (
      `<table class="mce-item-table" data-start-line="${startLine}"><thead><tr>${header.join('')}</tr></thead>` +
      `<tbody>${rows.join('')}</tbody></table>`
    )
  }

  protected takesBlankLine(lines: readonly string[], end: number): boolean {
    return this.isIncremental && end === lines.length - 1 && !lines[end]?.trim()
  }

  protected keepsTags(): boolean {
    return this.options.eableHtmlTag === true
  }

  /** What has come of a row: taken for a paragraph, it would end the table. */
  private beginsRow(lines: readonly string[], end: number, start: number): boolean {
    return this.isIncremental && end > start && end === lines.length - 1 && !!lines[end]?.trimStart().startsWith('|')
  }

  private isRow(line: string, isOpen: boolean): boolean {
    if (this.isStrict) return isTableLine(line)
    const text = line.trimStart()
    return text.startsWith('|') && (isOpen || text.includes('|', 1))
  }

  /** A table that is being received is rendered with each piece, so the cells stay known. */
  private renderCell(text: string, inlineRules: readonly InlineRule[]): string {
    const known = this.cellCache.get(text)
    if (known !== undefined) return known
    const html = renderInline(text, inlineRules, this.keepsTags())
    if (this.cellCache.size >= 20_000) this.cellCache.clear()
    this.cellCache.set(text, html)
    return html
  }
}

function namesTasks(cell: string): boolean {
  const name = cell.replaceAll('*', '')
  return TODO_MATCH.some((word) => name.includes(word))
}

function basicContent(header: string[], [divider = [], ...rows]: string[][]): TableToken['content'] {
  return { header, align: getAligns(divider), rows }
}

function strictContent(header: string[], lines: readonly string[], isFromModel?: boolean): TableToken['content'] {
  const first = parseStrictCells(lines[0] ?? '')
  const hasDivider = isDividerRow(first, isFromModel)
  const align = hasDivider ? getAligns(first) : header.map(() => 'left' as const)
  return { header, align, rows: lines.slice(hasDivider ? 1 : 0).map((line) => parseStrictRow(line, header.length)) }
}
