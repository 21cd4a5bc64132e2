import { BLOCK_TYPE } from '../../../base/stored_html.ts'
import type { DomElement } from '../../dom.ts'
import { withoutTags } from '../inline/tags.ts'
import type { MarkdownConverterOptions } from '../options.ts'
import { DEFAULT_OPTIONS } from '../options.ts'
import type { LevelToken, MarkdownBlockRule, ParagraphToken, ParsedBlock, Written } from '../tokens.ts'
import { MarkdownBlockType } from '../tokens.ts'
import { MAX_DEPTH, oneLine, ownText, trimBreaks } from './written_lists.ts'

const HEADING = /^(#{1,5})\s+([^]*)$/
const PADDING = /(?:^|;)\s*padding-left\s*:\s*(\d+(?:\.\d+)?|\.\d+)px/i

export class HeadingRule implements MarkdownBlockRule<LevelToken> {
  private readonly options: MarkdownConverterOptions

  constructor(options: MarkdownConverterOptions = {}) {
    this.options = options
  }

  parse(lines: readonly string[], index: number): ParsedBlock<LevelToken> | undefined {
    const found = HEADING.exec(lines[index] ?? '')
    if (!found) return undefined
    const [, marks = '', text = ''] = found
    return { token: { type: MarkdownBlockType.Heading, text, level: marks.length }, index }
  }

  render({ text, level, startLine = 0 }: LevelToken): string {
    const html = this.options.eableHeadingInline ? text : withoutTags(text)
    // editors have three levels and keep the attribute
    const deep = level > 3 ? ` data-level="${level}"` : ''
    return `<h${level}${deep} data-start-line="${startLine}">${html}</h${level}>`
  }

  serialize(element: DomElement, text: string): Written | undefined {
    const shown = /^H(\d+)$/.exec(element.tagName)?.[1]
    if (!shown) return undefined
    const level = Number((shown === '3' && element.getAttribute('data-level')) || shown)
    return { text: `${'#'.repeat(Math.min(level, 5))} ${oneLine(ownText(element, text))}\n` }
  }
}

export class HorizontalLineRule implements MarkdownBlockRule<LevelToken> {
  parse(lines: readonly string[], index: number): ParsedBlock<LevelToken> | undefined {
    const line = lines[index] ?? ''
    if (!/^\s*[*_-]/.test(line)) return undefined
    const marks = line.replace(/\s/g, '')
    if (marks.length < 3 || marks !== marks.charAt(0).repeat(marks.length)) return undefined
    return { token: { type: MarkdownBlockType.Horizontal, text: '', level: 1 }, index }
  }

  render({ startLine = 0 }: LevelToken): string {
    return `<hr data-start-line="${startLine}" contenteditable="false"/>`
  }

  serialize(element: DomElement): Written | undefined {
    return element.tagName === 'HR' ? { text: '---\n' } : undefined
  }
}

export class QuoteRule implements MarkdownBlockRule<LevelToken> {
  parse(lines: readonly string[], index: number): ParsedBlock<LevelToken> | undefined {
    const line = lines[index] ?? ''
    let rest = line.trimStart()
    if (!rest.startsWith('>')) return undefined
    let start = line.length - rest.length
    let level = -1
    for (; start < line.length && /[>\s]/.test(line.charAt(start)); start++) if (line[start] === '>') level++
    rest = line.slice(start)
    return { token: { type: MarkdownBlockType.Quote, text: rest, level }, index }
  }

  render({ text, level, startLine = 0 }: LevelToken): string {
    return (
      `<p data-mce-type="${BLOCK_TYPE.QUOTE}" data-level="${level}" data-start-line="${startLine}"` +
      ` style="--quote-level:${level};">${text}</p>`
    )
  }

  serialize(element: DomElement, text: string): Written | undefined {
    if (element.tagName !== 'P' || element.getAttribute('data-mce-type') !== BLOCK_TYPE.QUOTE) return undefined
    const level = Number.parseInt(element.getAttribute('data-level') ?? '', 10) || 0
    const marks = '>'.repeat(Math.min(Math.max(level, 0), MAX_DEPTH) + 1)
    return writeLines(`${marks} `, ownText(element, text))
  }
}

/** Takes every line. */
export class ParagraphRule implements MarkdownBlockRule<ParagraphToken> {
  private readonly indents: boolean
  private readonly indentPx: number

  constructor(options: MarkdownConverterOptions = {}) {
    const { indentPx = 0 } = options
    this.indents = options.enableIndent === true
    this.indentPx = Number.isFinite(indentPx) && indentPx > 0 ? indentPx : DEFAULT_OPTIONS.indentPx
  }

  parse(lines: readonly string[], index: number): ParsedBlock<ParagraphToken> {
    const line = lines[index] ?? ''
    const indentLevel = this.indents ? (/^\t*/.exec(line)?.[0].length ?? 0) : 0
    const token: ParagraphToken = { type: MarkdownBlockType.Paragraph, text: line.slice(indentLevel) }
    if (indentLevel) token.content = { indentLevel }
    return { token, index }
  }

  render({ text, startLine = 0, content }: { text: string; startLine?: number; content?: unknown }): string {
    const width = this.indents ? readIndentLevel(content) * this.indentPx : 0
    const style = width ? ` style="padding-left: ${width}px;"` : ''
    return `<p data-start-line="${startLine}"${style}>${text || '<br>'}</p>`
  }

  serialize(element: DomElement, text: string): Written | undefined {
    if (element.tagName !== 'P') return undefined
    const padding = this.indents ? Number(PADDING.exec(element.getAttribute('style') ?? '')?.[1] ?? 0) : 0
    // a scaled page gives the width back with a rounding error
    const tabs = Math.floor((padding + 0.0001) / this.indentPx)
    return writeLines('\t'.repeat(Math.min(tabs, MAX_DEPTH)), ownText(element, text))
  }
}

/** A break within a paragraph begins a new line of the note. */
function writeLines(start: string, text: string): Written {
  return { text: trimBreaks(text).replace(/^/gm, start) + '\n' }
}

function readIndentLevel(content: unknown): number {
  const level = typeof content === 'object' && content && 'indentLevel' in content ? Number(content.indentLevel) : 0
  return Number.isFinite(level) ? Math.max(0, Math.floor(level)) : 0
}
