import { Parser } from 'htmlparser2'
import { BLOCK_TYPE, STORED_CLASS, dropEscapedLineBreaks } from '../../base/stored_html.ts'
import { visibleText } from './html_text.ts'

type Attributes = Readonly<Record<string, string>>
type Kind = 'text' | 'item' | 'quote' | 'code' | 'row'

/** Stored HTML as Markdown, for readers that cannot see it: ticks, numbers, levels and columns stay. */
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
  readonly text: string
  /** Begins a table, also right behind another one. */
  readonly isFirst?: boolean
}

interface OpenList {
  readonly isTask: boolean
  /** What the next numbered item shows. */
  next?: number
}

const PARAGRAPH = { kind: 'text', start: '', more: '' } as const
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
}
const nothing = (): void => {}

class MarkdownWriter {
  private readonly blocks: Block[] = []
  private readonly lists: OpenList[] = []
  /** The block that is being written: what its first line begins with, and what the others do. */
  private block: { readonly kind: Kind; readonly start: string; readonly more: string } = PARAGRAPH
  private line = ''
  private cells: string[] | undefined
  private isInCell = false
  private isNewTable = false
  private isHidden = false

  /** Gives what is to be done when the element ends. */
  open(tag: string, attributes: Attributes): () => void {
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
    for (const [place, { kind, text, isFirst }] of this.blocks.entries()) {
      const before = this.blocks[place - 1]?.kind
      const isGoingOn = kind === before && kind !== 'text' && !isFirst
      if (before === 'code' && !isGoingOn) markdown += '\n```'
      if (before) markdown += isGoingOn ? '\n' : '\n\n'
      if (kind === 'code' && !isGoingOn) markdown += '```\n'
      markdown += text
    }
    return this.blocks.at(-1)?.kind === 'code' ? `${markdown}\n\`\`\`` : markdown
  }

  private begin(block: MarkdownWriter['block']): () => void {
    if (this.isInCell) return this.blank()
    this.finish()
    this.block = block
    return () => this.finish()
  }

  private finish(): void {
    const { block, line } = this
    if (this.isInCell) return
    if (line.trim()) this.blocks.push({ kind: block.kind, text: block.start + line.trimEnd() })
    this.line = ''
    // what follows in an item belongs to it
    this.block = block.kind === 'item' && this.lists.length ? { ...block, start: block.more } : PARAGRAPH
  }

  private paragraph(tag: string, attributes: Attributes): () => void {
    const type = attributes['data-mce-type']
    if (type === BLOCK_TYPE.CODE_LINE) return this.begin({ kind: 'code', start: '', more: '' })
    if (type === BLOCK_TYPE.QUOTE || tag === 'blockquote') {
      const start = '> '.repeat(Math.min(Number.parseInt(attributes['data-level'] ?? '', 10) || 0, 9) + 1)
      return this.begin({ kind: 'quote', start, more: start })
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

  private item(attributes: Attributes): MarkdownWriter['block'] {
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
      this.blocks.push({ kind: 'row', text: `| ${cells.join(' | ')} |`, isFirst })
      if (isFirst) this.blocks.push({ kind: 'row', text: `|${' --- |'.repeat(cells.length)}` })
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
      this.line = words.trim() ? `${before}${mark}${words.trimEnd()}${mark}${blanks}` : before + words
    }
  }

  private link(address: string): () => void {
    const start = this.line.length
    return () => {
      const words = this.line.slice(start)
      if (!/^(?:https?|mailto|strivo):/i.test(address) || !words.trim() || words.trim() === address) return
      this.line = `${this.line.slice(0, start)}[${words}](${address})`
    }
  }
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
