import { Parser } from 'htmlparser2'
import { BLOCK_TYPE, STORED_CLASS, dropEscapedLineBreaks } from '../../base/stored_html.ts'
import { visibleText } from './html_text.ts'

type Attributes = Readonly<Record<string, string>>
type Kind = 'text' | 'item' | 'quote' | 'code' | 'row'

/**
 * Stored HTML as Markdown, for readers that cannot see it: ticks, numbers, levels and columns stay, and a text that was
 * made from Markdown gets its line ends back.
 */
export function markdownOfHtml(html: string): string {
  const writer = new MarkdownWriter()
  const closing: (() => void)[] = []
  const parser = new Parser({
    onopentag: (tag, attributes) => void closing.push(writer.open(tag, attributes)),
    onclosetag: () => closing.pop()?.(),
    ontext: (text) => writer.text(text),
  })
  parser.end(dropEscapedLineBreaks(html))
  return writer.end()
}

interface Block {
  readonly kind: Kind
  text: string
  /** Where it began in the Markdown that the HTML was made from; what was typed since has the line of what precedes it. */
  readonly sourceLine: number
}

/** What the first line begins with, and what the others do. */
interface OpenBlock {
  readonly kind: Kind
  readonly start: string
  readonly more: string
  /** Also counts when it is empty. */
  readonly isLine?: boolean
}

interface OpenList {
  readonly isTask: boolean
  /** What the next numbered item shows. */
  next?: number
}

const PARAGRAPH: OpenBlock = { kind: 'text', start: '', more: '' }
const PARAGRAPHS = new Set('p div blockquote section article header footer aside figure figcaption dl dt dd'.split(' '))
const MARKS: Readonly<Record<string, string>> = {
  strong: '**',
  b: '**',
  em: '*',
  i: '*',
  s: '~~',
  del: '~~',
  strike: '~~',
  code: '`',
  u: '<u>',
}
const nothing = (): void => {}

class MarkdownWriter {
  private readonly blocks: Block[] = []
  private readonly lists: OpenList[] = []
  /** The block that is being written. */
  private block = PARAGRAPH
  private line = ''
  private sourceLine = 0
  private openedSourceLine = 0
  private cells: string[] | undefined
  private isInCell = false
  private isNewTable = false
  private isHidden = false

  /** Gives what is to be done when the element ends. */
  open(tag: string, attributes: Attributes): () => void {
    this.openedSourceLine = Number(attributes['data-start-line'] ?? this.openedSourceLine) || 0
    const mark = markOf(tag, attributes)
    if (mark) return this.mark(mark)
    const level = /^h([1-6])$/.exec(tag)?.[1]
    if (level) return this.begin({ ...PARAGRAPH, start: `${'#'.repeat(Number(level))} ` })
    if (PARAGRAPHS.has(tag)) return this.paragraph(tag, attributes)
    switch (tag) {
      case 'ul':
      case 'ol':
        return this.list(tag, attributes)
      case 'li':
        return this.begin(this.item(attributes))
      case 'pre':
        return this.begin({ kind: 'code', start: '', more: '' })
      case 'table':
        this.isNewTable = true
        return this.begin(PARAGRAPH)
      case 'tr':
        return this.row()
      case 'td':
      case 'th':
        return this.cell()
      case 'br':
        this.breakLine()
        return nothing
      case 'hr':
        this.begin(PARAGRAPH)
        this.line = '---'
        this.finish()
        return nothing
      case 'img':
        this.line += `[图片${attributes['alt'] || attributes['data-title'] || ''}]`
        return nothing
      case 'a':
        return this.link(attributes['href'] ?? '')
      case 'script':
      case 'style':
        this.isHidden = true
        return () => (this.isHidden = false)
      default:
        return nothing
    }
  }

  text(text: string): void {
    if (this.isHidden) return
    const visible = visibleText(text)
    const isCode = this.block.kind === 'code'
    const words = isCode ? visible : visible.replace(/[\t\n\f\r ]+/g, ' ')
    this.line += isCode || (this.line && !/\s$/.test(this.line)) ? words : words.trimStart()
  }

  end(): string {
    this.finish()
    let markdown = ''
    let nextLine = 0
    for (const [place, block] of this.blocks.entries()) {
      const text = block.kind === 'code' ? fenced(block) : block.text
      const isNextLine = block.sourceLine > (this.blocks[place - 1]?.sourceLine ?? 0) && block.sourceLine <= nextLine
      markdown += (place ? (isNextLine ? '\n' : '\n\n') : '') + text
      // a list or table may have grown since, and would take in what stands right below it
      nextLine = block.sourceLine + (block.kind === 'code' ? text.split('\n').length : 1)
    }
    return markdown
  }

  private begin(block: OpenBlock): () => void {
    if (this.isInCell) return this.blank()
    this.finish()
    this.block = block
    this.sourceLine = this.openedSourceLine
    return () => this.finish()
  }

  private finish(): void {
    const { block, line } = this
    if (this.isInCell) return
    if (line.trim() || block.isLine) this.push(block.kind, (block.start + line).trimEnd())
    this.line = ''
    // what follows in an item belongs to it
    this.block = block.kind === 'item' && this.lists.length ? { ...block, start: block.more } : PARAGRAPH
  }

  /** Lines of one list, quotation, table or piece of code follow each other. */
  private push(kind: Kind, text: string, isFirst = false): void {
    const { blocks, sourceLine } = this
    const last = blocks.at(-1)
    if (last?.kind === kind && kind !== 'text' && last.sourceLine === sourceLine && !isFirst) last.text += `\n${text}`
    else blocks.push({ kind, text, sourceLine })
  }

  private paragraph(tag: string, attributes: Attributes): () => void {
    const type = attributes['data-mce-type']
    if (type === BLOCK_TYPE.CODE_LINE) return this.begin({ kind: 'code', start: '', more: '', isLine: true })
    if (type === BLOCK_TYPE.QUOTE || tag === 'blockquote') {
      const start = '> '.repeat(Math.min(Number.parseInt(attributes['data-level'] ?? '', 10) || 0, 9) + 1)
      return this.begin({ kind: 'quote', start, more: start, isLine: tag === 'p' })
    }
    // the paragraph of an item or a quotation is its own text
    const { kind } = this.block
    return kind === 'item' || kind === 'quote' ? this.begin(this.block) : this.begin(PARAGRAPH)
  }

  private list(tag: 'ul' | 'ol', attributes: Attributes): () => void {
    const done = this.begin(PARAGRAPH)
    const isTask = hasClass(attributes, STORED_CLASS.TASK_LIST)
    const start = Number.parseInt(attributes['start'] ?? '', 10)
    this.lists.push({ isTask, ...(tag === 'ol' && { next: Number.isNaN(start) ? 1 : start }) })
    return () => {
      done()
      this.lists.pop()
      if (!this.lists.length) this.block = PARAGRAPH
    }
  }

  private item(attributes: Attributes): OpenBlock {
    const list = this.lists.at(-1)
    const indent = '  '.repeat(Math.min(Math.max(this.lists.length - 1, 0), 20))
    let marker = '- '
    // an item without a sign of its own only carries a nested list
    if (/list-style-type:\s*none/.test(attributes['style'] ?? '')) marker = ''
    else if (list?.isTask) marker = hasClass(attributes, STORED_CLASS.DONE) ? '- [x] ' : '- [ ] '
    else if (list?.next !== undefined) marker = `${list.next++}. `
    return { kind: 'item', start: indent + marker, more: `${indent}  ` }
  }

  private row(): () => void {
    if (this.isInCell) return nothing
    this.finish()
    this.cells = []
    return () => {
      const cells = this.cells ?? []
      this.cells = undefined
      if (!cells.length) return
      const isFirst = this.isNewTable
      this.isNewTable = false
      this.push('row', `| ${cells.join(' | ')} |`, isFirst)
      if (isFirst) this.push('row', `|${' --- |'.repeat(cells.length)}`)
    }
  }

  private cell(): () => void {
    if (this.isInCell || !this.cells) return this.blank()
    this.isInCell = true
    this.line = ''
    return () => {
      this.cells?.push(this.line.trim().replaceAll('|', String.raw`\|`))
      this.isInCell = false
      this.line = ''
    }
  }

  private blank(): () => void {
    const add = () => void (this.line += this.line && !this.line.endsWith(' ') ? ' ' : '')
    add()
    return add
  }

  private breakLine(): void {
    if (this.isInCell) this.blank()
    else if (this.line) this.line += `\n${this.block.more}`
  }

  /** Signs around words; blanks stay outside of them. */
  private mark(mark: string): () => void {
    const { kind, start: opening } = this.block
    if (kind === 'code' || (opening.startsWith('#') && mark === '**')) return nothing
    this.line += mark
    const start = this.line.length
    return () => {
      const words = this.line.slice(start)
      const before = this.line.slice(0, start - mark.length)
      // its block has ended meanwhile
      if (this.line.length < start || !this.line.slice(0, start).endsWith(mark)) return
      const blanks = /\s*$/.exec(words)?.[0] ?? ''
      this.line = words.trim()
        ? `${before}${mark}${words.trimEnd()}${mark.replace('<', '</')}${blanks}`
        : before + words
    }
  }

  private link(address: string): () => void {
    const start = this.line.length
    return () => {
      const words = this.line.slice(start)
      // one without a scheme leads from one Markdown file to the next
      if (!/^(?:(?:https?|mailto|strivo):|[^:]+$)/i.test(address) || !words.trim() || words.trim() === address) return
      this.line = `${this.line.slice(0, start)}[${words}](${address})`
    }
  }
}

function fenced({ text }: Block): string {
  let fence = '```'
  while (text.includes(fence)) fence += '`'
  return `${fence}\n${text}\n${fence}`
}

function markOf(tag: string, attributes: Attributes): string | undefined {
  if (tag !== 'span') return Object.hasOwn(MARKS, tag) ? MARKS[tag] : undefined
  if (attributes['data-mce-type'] === BLOCK_TYPE.INLINE_CODE) return '`'
  const style = attributes['style'] ?? ''
  if (/line-through/.test(style)) return '~~'
  return /font-weight:\s*(?:bold|[6-9]00)/.test(style) ? '**' : undefined
}

const hasClass = (attributes: Attributes, name: string): boolean =>
  (attributes['class'] ?? '').split(/\s+/).includes(name)
