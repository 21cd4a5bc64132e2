import type { DomElement } from '../dom.ts'
import { InlineCodeRule, renderCodeBlock } from '../markdown/inline/inline_code_rule.ts'
import { serializeMark } from '../markdown/inline/marks.ts'
import type { MarkdownConverterOptions } from '../markdown/options.ts'
import { TaskListRule } from '../markdown/rules/list_rules.ts'
import { TableRule } from '../markdown/rules/table_rule.ts'
import type { CodeToken, ListToken, MarkdownBlockRule, ParsedBlock, Written } from '../markdown/tokens.ts'
import { MarkdownBlockType } from '../markdown/tokens.ts'

const OPEN_OR_DONE = /^\s*-\s?\[[x\s]\]\s/

/** Page text knows neither the older markers nor a capital "X". */
export class PageTaskListRule extends TaskListRule {
  override parse(lines: readonly string[], index: number): ParsedBlock<ListToken> | undefined {
    return OPEN_OR_DONE.test(lines[index] ?? '') ? super.parse(lines, index) : undefined
  }
}

/** Empty cells vanish, and the blank line behind a table belongs to it. */
export class PageTableRule extends TableRule {
  override parseCells(line: string): string[] {
    return line
      .split('|')
      .map((cell) => cell.trim())
      .filter(Boolean)
  }

  protected override takesBlankLine(lines: readonly string[], end: number): boolean {
    return end < lines.length && !lines[end]?.trim()
  }

  protected override keepsTags(): boolean {
    return false
  }
}

/** Lines behind four blanks or a tab are code. */
export class IndentedCodeRule implements MarkdownBlockRule<CodeToken> {
  private readonly tabsIndent: boolean

  constructor(options: MarkdownConverterOptions = {}) {
    this.tabsIndent = options.enableIndent === true
  }

  parse(lines: readonly string[], index: number): ParsedBlock<CodeToken> | undefined {
    const first = lines[index] ?? ''
    if (this.tabsIndent && first.startsWith('\t')) return undefined
    if (readCodeLine(first) === undefined) return undefined
    const codeLines: string[] = []
    let end = index
    for (; end < lines.length; end++) {
      const line = lines[end] ?? ''
      const code = readCodeLine(line) ?? (line.trim() ? undefined : '')
      if (code === undefined) break
      codeLines.push(code)
    }
    const token: CodeToken = { type: MarkdownBlockType.Code, text: '', content: { codeLines, lang: 'plaintext' } }
    return { token, index: end - 1 }
  }
}

/** Corner brackets mark code like backticks do, in any pairing. */
export class PageInlineCodeRule extends InlineCodeRule {
  protected override renderSingle(text: string): string {
    let html = ''
    let done = 0
    const lastBracket = text.lastIndexOf('」')
    let backtick = 0
    for (let open = findOpening(text, 0); open >= 0; open = findOpening(text, open)) {
      if (backtick >= 0 && backtick <= open) backtick = text.indexOf('`', open + 1)
      const end = backtick < 0 ? lastBracket : backtick
      if (end <= open + 1) {
        open++
        continue
      }
      html += text.slice(done, open) + renderCodeBlock(text.slice(open + 1, end))
      done = open = end + 1
    }
    return html + text.slice(done)
  }
}

/** Inline elements of page text; links and code give their words. */
export function serializePageElement(element: DomElement, childrenText: string): Written | undefined {
  const text = childrenText || (element.textContent ?? '')
  switch (element.tagName) {
    case 'TH':
    case 'TD':
      return { text: `|${text}${element.nextSibling ? '' : '|\n'}` }
    case 'THEAD':
      return { text: `${text}${'|-'.repeat(element.querySelector('tr')?.children.length ?? 0)}|\n` }
    default:
      return serializeMark(element, text, { keepsStyle: true, readsCode: false })
  }
}

function readCodeLine(line: string): string | undefined {
  if (line.startsWith('    ')) return line.slice(4)
  return line.startsWith('\t') ? line.slice(1) : undefined
}

function findOpening(text: string, from: number): number {
  for (let index = from; index < text.length; index++) if (text[index] === '`' || text[index] === '「') return index
  return -1
}
