import type { DomElement, DomNode, HtmlParser } from '../dom.ts'
import { pageParser } from '../dom.ts'
import type { MarkdownRenderer } from './markdown_renderer.ts'
import type { MarkdownSerializer } from './markdown_serializer.ts'
import { GROUP_TYPE } from './markdown_serializer.ts'
import type { MarkdownTokenizer } from './markdown_tokenizer.ts'
import { normalizeNestedListHtml } from './nested_lists.ts'
import type { MarkdownConverterOptions } from './options.ts'
import type { FrontMatter, MarkdownToken } from './tokens.ts'
import { MarkdownBlockType } from './tokens.ts'

interface Dialect {
  readonly tokenizer: MarkdownTokenizer
  readonly renderer: MarkdownRenderer
  readonly serializer: MarkdownSerializer
}

/** One text of a dialect, whole or while it is being received: as blocks, as HTML, and back from the editor. */
export abstract class TextConverter {
  readonly options: MarkdownConverterOptions
  protected tokens: MarkdownToken[] = []
  private readonly dialect: Dialect
  private noteInfo: FrontMatter | null = null
  private lines: string[] = []
  private blocks: string[] = []
  private domParser: HtmlParser | undefined
  /** The tokens before this index were handed out as finished. */
  private domParserIndex = 0

  /** Without a parser of the caller's the page's own serves; parsing and rendering need none. */
  constructor(options: MarkdownConverterOptions, dialect: Dialect, domParser?: HtmlParser) {
    this.options = options
    this.dialect = dialect
    this.domParser = domParser
  }

  parse(markdown: string): MarkdownToken[] {
    this.clean()
    this.lines = markdown.split('\n')
    this.tokens = this.dialect.tokenizer.tokenize(this.lines)
    this.readNoteInfo()
    return this.tokens
  }

  /** The HTML of the whole text. */
  render(): string {
    return this.renderBlocks().join('')
  }

  /** The HTML of each block that shows. */
  renderBlocks(): readonly string[] {
    this.blocks = this.dialect.renderer.render(this.tokens)
    return this.blocks
  }

  /** Takes the next piece of the text; the HTML of all that has come so far. */
  renderAppend(piece: string): string {
    const kept = this.append(piece)
    const hidden = this.tokens[0]?.type === MarkdownBlockType.FrontMatter ? 1 : 0
    this.blocks.length = Math.min(this.blocks.length, Math.max(kept - hidden, 0))
    const fresh = this.tokens.slice(this.blocks.length + hidden)
    for (const block of this.dialect.renderer.render(fresh)) this.blocks.push(block)
    return this.blocks.join('')
  }

  /** Takes the next piece of the text; the nodes of the blocks that are finished now. */
  renderAppendByDom(piece: string): DomNode[] {
    this.append(piece)
    const open = this.dialect.tokenizer.findOpenToken(this.tokens)
    const finished = this.tokens.slice(this.domParserIndex, open)
    this.domParserIndex = open
    return this.renderNodes(finished, GROUP_TYPE.RENDERED)
  }

  /** Takes the next piece of the text; the HTML of the blocks that are finished now, and of those that may change. */
  renderPiece(piece: string): { finished: string; open: string } {
    this.append(piece)
    const open = this.dialect.tokenizer.findOpenToken(this.tokens)
    const html = (from: number, to?: number) => this.dialect.renderer.render(this.tokens.slice(from, to)).join('')
    const finished = html(this.domParserIndex, open)
    this.domParserIndex = open
    return { finished, open: html(open) }
  }

  /** What is still open at the end of the text, to be shown until the next piece comes. */
  renderAppendByDomGetLast(): DomNode[] {
    const open = this.dialect.tokenizer.findOpenToken(this.tokens)
    return this.renderNodes(this.tokens.slice(open), GROUP_TYPE.PREVIEW)
  }

  createNode(html: string): DomNode | undefined {
    return this.createBlockNodes(html)[0]
  }

  createNodes(html: string): DomNode[] {
    return Array.from(this.parseHtml(html).root?.childNodes ?? [])
  }

  /** The nodes of a block; several come in one element that does not show. */
  createBlockNodes(html: string, groupType: string = GROUP_TYPE.RENDERED): DomNode[] {
    const { document, root } = this.parseHtml(html)
    const nodes = Array.from(root?.childNodes ?? [])
    if (nodes.length < 2) return nodes
    const group = document.createElement('div')
    group.setAttribute('data-mce-type', groupType)
    group.setAttribute('style', 'display: contents;')
    for (const node of nodes) group.append(node)
    return [group]
  }

  clean(): void {
    this.tokens = []
    this.noteInfo = null
    this.lines = []
    this.blocks = []
    this.domParserIndex = 0
  }

  /** The editor's element as text, behind the front matter that was read. The element stands in the page's body. */
  seiralize(root: DomElement): string {
    const { serializer } = this.dialect
    const content = serializer.serializeContent(root)
    // a line of three dashes at the start would make the note a front matter, which shows nothing
    const isMisread = this.options.eableFront && !this.noteInfo && content.startsWith('---\n')
    const text = serializer.serializeFront(this.noteInfo) + (isMisread ? '-' : '') + content
    // Reading finds an empty line behind the last line end. Written with an end of its own, it would become two.
    return text === '\n' || text.endsWith('\n\n') ? text.slice(0, -1) : text
  }

  getNoteInfo(): FrontMatter | null {
    return this.noteInfo
  }

  formatHtml(html: string): string {
    return normalizeNestedListHtml(html, this.parser())
  }

  /** Reads the text anew from its first open block on; the number of blocks that stay as they are. */
  protected append(piece: string): number {
    const { tokenizer } = this.dialect
    const kept = tokenizer.findOpenToken(this.tokens)
    const fromLine = this.tokens[kept]?.startLine ?? 0
    const [first = '', ...rest] = piece.split('\n')
    this.lines.push((this.lines.pop() ?? '') + first)
    for (const line of rest) this.lines.push(line)
    this.tokens.length = kept
    const fresh = tokenizer.tokenizeIncremental(this.lines.slice(fromLine), fromLine, this.tokens.at(-1))
    for (const token of fresh) this.tokens.push(token)
    if (fromLine === 0) this.readNoteInfo()
    return kept
  }

  protected parser(): HtmlParser {
    this.domParser ??= pageParser()
    if (!this.domParser) throw new Error('This process has no HTML parser: hand one to the converter')
    return this.domParser
  }

  private readNoteInfo(): void {
    const first = this.tokens[0]
    this.noteInfo = first?.type === MarkdownBlockType.FrontMatter ? first.content : null
  }

  private renderNodes(tokens: readonly MarkdownToken[], groupType: string): DomNode[] {
    return this.dialect.renderer.render(tokens).flatMap((block) => this.createBlockNodes(block, groupType))
  }

  private parseHtml(html: string) {
    const document = this.parser().parseFromString(`<div id='child'>${html}</div>`, 'text/html')
    return { document, root: document.getElementById('child') }
  }
}
