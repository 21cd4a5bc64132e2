import { BLOCK_TYPE } from '../../../base/stored_html.ts'
import { escapeAttribute } from '../inline/escape_html.ts'
import { renderInline } from '../inline/tags.ts'
import type { MarkdownConverterOptions } from '../options.ts'
import type { CodeToken, InlineRule, MarkdownBlockRule, ParsedBlock } from '../tokens.ts'
import { MarkdownBlockType } from '../tokens.ts'

const FENCE = /^```+/

export class CodeBlockRule implements MarkdownBlockRule<CodeToken> {
  private readonly lineCache = new LineCache()
  private readonly isInItems: boolean

  constructor({ isFromModel = false }: MarkdownConverterOptions = {}) {
    this.isInItems = isFromModel
  }

  parse(lines: readonly string[], index: number): ParsedBlock<CodeToken> | undefined {
    const opening = lines[index]?.trim() ?? ''
    // a longer one holds code that has fences of its own
    const fence = FENCE.exec(opening)?.[0]
    if (!fence) return undefined
    let end = index + 1
    while (end < lines.length && !lines[end]?.trimStart().startsWith(fence)) end++
    let codeLines = lines.slice(index + 1, end)
    // the item's indentation is not the code's
    if (this.isInItems) {
      const blanks = new RegExp(`^\\s{0,${lines[index]?.search(/\S/) ?? 0}}`)
      codeLines = codeLines.map((line) => line.replace(blanks, ''))
    }
    const content = { codeLines, lang: opening.slice(fence.length).trim() || 'plaintext' }
    return { token: { type: MarkdownBlockType.Code, text: '', content }, index: Math.min(end, lines.length - 1) }
  }

  render({ content, startLine = 0 }: CodeToken, inlineRules: readonly InlineRule[]): string {
    const lines = this.lineCache.render(content.codeLines, inlineRules).map((line) => `${line}\n`)
    const language = escapeAttribute(content.lang)
    return `<pre data-start-line="${startLine}"><code class="language-${language}">${lines.join('')}</code></pre>`
  }
}

/** Shows code as one paragraph for each line. */
export class CodeParagraphRule implements MarkdownBlockRule<CodeToken> {
  private readonly lineCache = new LineCache()

  render({ content, startLine = 0 }: CodeToken, inlineRules: readonly InlineRule[]): string {
    const lines = content.codeLines.length ? this.lineCache.render(content.codeLines, inlineRules) : ['']
    const open = `<p data-mce-type="${BLOCK_TYPE.CODE_LINE}" data-start-line="${startLine}">`
    return lines.map((line) => `${open}${line || '<br>'}</p>`).join('')
  }
}

/** The lines of the block rendered last: a block that is still being received is rendered again with each piece. */
class LineCache {
  private lines: readonly string[] = []
  private html: string[] = []

  render(lines: readonly string[], inlineRules: readonly InlineRule[]): readonly string[] {
    const known = this.lines
    const html = this.html
    this.html = lines.map((line, index) =>
      line === known[index] ? (html[index] ?? '') : renderInline(line, inlineRules),
    )
    this.lines = lines
    return this.html
  }
}
