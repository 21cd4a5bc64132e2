import type { MarkdownConverterOptions } from './options.ts'
import { BulletListRule, NumberedListRule, TaskListRule } from './rules/list_rules.ts'
import { CodeBlockRule } from './rules/code_rules.ts'
import { FileUriRule } from './rules/file_uri_rule.ts'
import { FormulaRule } from './rules/formula_rule.ts'
import { FrontMatterRule } from './rules/front_matter_rule.ts'
import { HeadingRule, HorizontalLineRule, ParagraphRule, QuoteRule } from './rules/line_rules.ts'
import { indentOf, ListLevels } from './list_levels.ts'
import { NOTE_ITEM_MARKER, NoteItemRule } from './rules/note_item_rule.ts'
import { ImageRule, MultimodalRule } from './rules/object_rules.ts'
import { splitBlockLine } from './split_lines.ts'
import { TableRule } from './rules/table_rule.ts'
import type { MarkdownBlockRule, MarkdownToken } from './tokens.ts'
import { MarkdownBlockType } from './tokens.ts'

/** Cuts a text into blocks. Every line belongs to exactly one; the first rule that takes a line wins. */
export class MarkdownTokenizer {
  protected readonly options: MarkdownConverterOptions
  private readonly frontMatter = new FrontMatterRule()
  private readonly paragraph: ParagraphRule
  private readonly table: TableRule | undefined
  private readonly rules: readonly MarkdownBlockRule[]
  private readonly levels: ListLevels

  constructor(options: MarkdownConverterOptions = {}) {
    this.options = options
    this.levels = new ListLevels(options.isFromModel)
    this.paragraph = new ParagraphRule(options)
    this.table = options.eableTable === false ? undefined : this.createTableRule()
    this.rules = this.createRules(this.table)
  }

  tokenize(lines: readonly string[], offset = 0): MarkdownToken[] {
    return this.tokenizeByMode(lines, offset, false)
  }

  /** For the tail of a text that is still being received. `previous` is the block before it, whose list may go on. */
  tokenizeIncremental(lines: readonly string[], offset = 0, previous?: MarkdownToken): MarkdownToken[] {
    return this.tokenizeByMode(lines, offset, true, previous)
  }

  beautifyListLevels(tokens: readonly MarkdownToken[], previous?: MarkdownToken): void {
    this.levels.beautify(tokens, previous)
  }

  /** Index of the first block that more text could still change. */
  findOpenToken(tokens: readonly MarkdownToken[]): number {
    const startOf = (index: number) => tokens[index]?.startLine ?? 0
    let open = Math.max(tokens.length - 1, 0)
    if (this.options.eableNoteItemBlock) {
      // a marker alone opens a note as soon as a text follows, whatever blank lines stand between
      let index = open
      while (index > 0 && isParagraph(tokens[index], '')) index--
      if (isParagraph(tokens[index], NOTE_ITEM_MARKER)) open = index
    }
    // the last line may hold several blocks and become one
    while (open > 0 && startOf(open - 1) === startOf(open)) open--
    return open
  }

  protected createTableRule(): TableRule {
    return new TableRule(this.options)
  }

  protected createRules(table: TableRule | undefined): MarkdownBlockRule[] {
    const { options } = this
    return [
      new HeadingRule(options),
      new TaskListRule(),
      new HorizontalLineRule(),
      new BulletListRule(),
      new NumberedListRule(),
      ...(options.showsPictures ? [] : [new ImageRule()]),
      ...(options.eableFormula ? [new FormulaRule()] : []),
      ...(options.eableQuote ? [new QuoteRule()] : []),
      ...(options.eableNoteItemBlock ? [new NoteItemRule(options)] : []),
      ...(options.eableFileUriLine ? [new FileUriRule()] : []),
      new MultimodalRule(),
      ...(table ? [table] : []),
      ...(options.eableCode ? [new CodeBlockRule(options)] : []),
    ]
  }

  private tokenizeByMode(
    source: readonly string[],
    offset: number,
    isIncremental: boolean,
    previous?: MarkdownToken,
  ): MarkdownToken[] {
    this.table?.setIncrementalMode(isIncremental)
    const tokens: MarkdownToken[] = []
    let lines = source
    let ownLines: string[] | undefined
    let index = 0
    while (index < lines.length) {
      const startLine = index + offset
      const pieces = splitBlockLine(lines[index] ?? '', this.options)
      const last = pieces.pop() ?? ''
      for (const piece of pieces) tokens.push({ ...this.parseBlock([piece], 0, -1).token, startLine })
      if (pieces.length) {
        lines = ownLines ??= [...source]
        ownLines[index] = last
      }
      const block = this.parseBlock(lines, index, offset)
      const indent = this.options.isFromModel && indentOf(lines[index])
      tokens.push({ ...block.token, startLine, ...(indent ? { indent } : undefined) })
      index = block.index + 1
    }
    if (this.options.listsBeautify) this.beautifyListLevels(tokens, previous)
    return tokens
  }

  private parseBlock(lines: readonly string[], index: number, offset: number) {
    if (this.options.eableFront && index === 0 && offset === 0) {
      const block = this.frontMatter.parse(lines, index)
      if (block) return block
    }
    for (const rule of this.rules) {
      const block = rule.parse?.(lines, index, this.options.isFusion)
      if (block) return block
    }
    return this.paragraph.parse(lines, index)
  }
}

function isParagraph(token: MarkdownToken | undefined, text: string): boolean {
  return token?.type === MarkdownBlockType.Paragraph && token.text.trim() === text
}
