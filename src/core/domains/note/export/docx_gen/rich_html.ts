/** What the editor stores, as nodes of a Word document. */
import { BLOCK_TYPE, STORED_CLASS, dropEscapedLineBreaks } from '../../../../../base/stored_html.ts'
import { type HtmlElement, type HtmlNode, hasClass, parseHtml, stylesOf } from './html_tree.ts'
import { normalizeInlineImages } from './inline_images.ts'
import { CODE_PAPER, wordColour } from './word_colour.ts'
import type {
  ImageNode,
  ListKind,
  ParagraphLayout,
  RunStyle,
  TableRowNode,
  TextNode,
  WordJsonNode,
} from './word_json.ts'

/**
 * Base and align are also how a table passes the look of a cell on to the walker that reads that
 * cell.
 */
interface RichHtmlOptions {
  /** Finds the file of a picture; undefined when there is none. */
  readonly picture: (image: HtmlElement) => Promise<ImageNode | undefined>
  /** The width in pixels that pictures side by side fill. */
  readonly inlineImageMaxWidth?: number | undefined
  /** What text looks like before its tags change it. */
  readonly base?: RunStyle
  /** How the blocks of a cell stand that say nothing themselves. */
  readonly align?: string | undefined
  /** In pixels, added above each paragraph. */
  readonly paragraphGap?: number
  /** 1 unless the text counts in real pixels. */
  readonly pointsPerPixel?: number
  /** Elsewhere they are left out. */
  readonly keepsEmptyLines?: boolean
}

/** Fails with a message for the user when there is no HTML to read. */
export async function richHtml2WordJson(html: unknown, options: RichHtmlOptions): Promise<WordJsonNode[]> {
  // Null and undefined count as empty text; only other values that are not strings fail.
  const text = html ?? ''
  if (typeof text !== 'string') throw new Error('内容解析异常，请重新编辑')
  const walker = new RichHtmlWalker(options)
  await walker.walk(parseHtml(dropEscapedLineBreaks(text)).children, walker.plain)
  // The last texts are still waiting when the walk is over, and end() turns them into nodes.
  return walker.end()
}

const PLAIN: RunStyle = { font_size: 11, font_face: '黑体' }
const CODE: RunStyle = { font_size: 10, font_face: 'Consolas' }
const ROW_WIDTH = 540
/**
 * Only these three become Word headings; h4 to h6 are treated as ordinary text blocks.
 */
const HEADING_SIZES = { h1: 18, h2: 16, h3: 14 } as const

/** The list around an item. */
interface OpenList {
  /**
   * A task list does not yet say which box is drawn; markerOf decides that for each item.
   */
  readonly kind: 'number' | 'bullet' | 'task'
  /**
   * Counts from 1 for the outermost list, as ListNumbering.place expects.
   */
  readonly level: number
  /** What the next numbered item shows. */
  next: number
}

/**
 * A node still without its children; close() adds them from the collected content.
 */
type OpenBlock =
  | { readonly type: 'text'; readonly lopt: ParagraphLayout }
  | (Omit<Extract<WordJsonNode, { type: 'item' }>, 'children' | 'lopt'> & { readonly lopt: ParagraphLayout })
  | { readonly type: 'h1' | 'h2' | 'h3'; readonly id?: string; readonly lopt: ParagraphLayout }

/**
 * Walks the tree depth first and keeps one open block together with the texts and pictures
 * collected for it. open() finishes the previous block before it starts another, and close() turns
 * block and content into nodes. Style and list travel down as arguments, while block, content and
 * flags are shared by the whole walk, so children must be awaited one after another; walking them
 * at the same time would mix their content.
 */
class RichHtmlWalker {
  private readonly options: RichHtmlOptions
  private readonly nodes: WordJsonNode[] = []
  /** What the texts and pictures that come now belong to. */
  private block: OpenBlock = { type: 'text', lopt: {} }
  private content: Inline[] = []
  /**
   * True inside pre, where line breaks and runs of blanks are kept.
   */
  private isPreformatted = false
  private isQuoted = false
  readonly plain: RunStyle

  constructor(options: RichHtmlOptions) {
    this.options = options
    this.plain = options.base ?? PLAIN
  }

  async walk(children: readonly HtmlNode[], style: RunStyle, list?: OpenList): Promise<void> {
    for (const child of children)
      if (typeof child === 'string') this.addText(child, style)
      else await this.element(child, style, list)
  }

  end(): WordJsonNode[] {
    this.close()
    return this.nodes
  }

  private addText(text: string, style: RunStyle): void {
    // Preformatted text skips the folding of line breaks below, which would destroy its lines and
    // indents.
    if (this.isPreformatted) {
      this.content.push({ val: sanitizeWordText(text), opt: style })
      return
    }
    // between two tags a line break only separates source lines
    if (/^\s*\n\s*$/.test(text)) return
    // "a \n  b" becomes "a b"; blanks without a line break among them stay as they are.
    const val = sanitizeWordText(text).replace(/\s*\n\s*/g, ' ')
    if (val) this.content.push({ val, opt: style })
  }

  private async element(element: HtmlElement, style: RunStyle, list?: OpenList): Promise<void> {
    const { tag, children } = element
    if (hasClass(element, KEY_POINT_TEXT)) return undefined
    switch (tag) {
      case 'h1':
      case 'h2':
      case 'h3':
        this.open({ type: tag, ...bookmarkOf(element), lopt: layoutOf(element) })
        // A heading starts from the plain style and not from the text around it, and its own
        // colour or size is ignored; tags inside it can still change the style.
        await this.walk(children, { ...this.plain, bold: true, font_size: HEADING_SIZES[tag], color: '000000' })
        return this.close()
      case 'ul':
      case 'ol':
        // Closing first puts out the text of the surrounding item before the items of the nested
        // list.
        this.close()
        // The items start from the plain style again, so bold or colour around the list does not
        // reach them.
        await this.walk(children, this.plain, openList(element, list))
        return this.close()
      case 'li':
        return this.item(element, this.styleOf(element, style), list)
      case 'table':
        this.close()
        // Captions become paragraphs above the table.
        for (const caption of elementsOf(element, 'caption')) await this.textBlock(caption, style, list)
        return this.addTable(element)
      case 'pre':
        this.open({ type: 'text', lopt: { ...layoutOf(element), look: 'code' } })
        this.isPreformatted = true
        // The code font and size come last and win over what the element says, while its colours
        // remain.
        await this.walk(children, { ...this.styleOf(element, style), ...CODE })
        this.isPreformatted = false
        return this.close()
      case 'hr':
        this.close()
        this.nodes.push({ type: 'horizontalline' })
        return undefined
      case 'br':
        return this.lineBreak(style)
      case 'img': {
        const picture = await this.options.picture(element)
        // A picture that was not found leaves nothing behind, so its neighbours may end up side by
        // side.
        if (picture) this.content.push(picture)
        return undefined
      }
      case 'blockquote': {
        // The earlier value is restored so that the end of an inner quote does not end the outer
        // one.
        const wasQuoted = this.isQuoted
        this.isQuoted = true
        await this.textBlock(element, style, list)
        this.isQuoted = wasQuoted
        return undefined
      }
      case 'script':
      case 'style':
        return undefined
      default:
        // Any other tag only changes the style, and its text joins the block that is open.
        if (!BLOCKS.has(tag)) return this.walk(children, this.styleOf(element, style), list)
        return this.textBlock(element, style, list)
    }
  }

  private async textBlock(element: HtmlElement, style: RunStyle, list?: OpenList): Promise<void> {
    const { tag, children, attributes } = element
    const kind = attributes['data-mce-type']
    const isCode = kind === BLOCK_TYPE.CODE_LINE
    // the first paragraph of an item is the item's own text
    if (this.block.type !== 'item' || this.content.length) {
      const { paragraphGap: gap = 0 } = this.options
      // Code wins over quote when a code line stands inside a quote.
      const look = isCode ? 'code' : this.isQuoted || kind === BLOCK_TYPE.QUOTE ? 'quote' : undefined
      const lopt: ParagraphLayout = {
        ...layoutOf(element),
        ...(gap > 0 && tag === 'p' && !isCode && { gap }),
        ...(look && { look }),
      }
      this.open({ type: 'text', lopt })
      // close() drops a text block without content, so an empty line has to be pushed here
      // directly.
      if (this.options.keepsEmptyLines && isEmptyLine(element))
        return void this.nodes.push({ type: 'text', children: [], lopt })
    }
    const plain = isCode ? { ...this.plain, ...CODE } : this.plain
    // A p starts from the plain style and takes nothing from around it or from its own styling;
    // other blocks pass both on.
    await this.walk(children, tag === 'p' ? plain : this.styleOf(element, style), list)
    // This ends an item too, so its second paragraph becomes ordinary text without a marker or a
    // number.
    this.close()
  }

  private async item(element: HtmlElement, style: RunStyle, list?: OpenList): Promise<void> {
    this.close()
    // An li outside a list, or one without a marker, opens no item, and its content becomes
    // ordinary text.
    const kind = list && markerOf(element, list)
    if (list && kind) {
      // The counter belongs to the list and is raised for its next item: a list starting at 3
      // gives 3, then 4. Items without a marker use up no number.
      const number = kind === 'number' ? { number: list.next++ } : {}
      this.open({ type: 'item', list: kind, level: list.level, ...number, lopt: layoutOf(element) })
    }
    await this.walk(element.children, style, list)
    this.close()
  }

  /** An item stays one paragraph, so that the next one counts on; elsewhere each line becomes a paragraph. */
  private lineBreak(style: RunStyle): void {
    if (this.block.type === 'item') this.content.push({ val: '\n', opt: style })
    else this.open({ ...this.block })
  }

  private async addTable(table: HtmlElement): Promise<void> {
    const rows: TableRowNode[] = []
    for (const { row, isHead } of rowsOf(table)) {
      const cells = []
      for (const cell of elementsOf(row, 'td', 'th')) {
        // As the base of the cell's walker, bold also reaches paragraphs in a head cell, which
        // start from that base.
        const base = cell.tag === 'th' ? { ...this.plain, bold: true } : this.plain
        // The cell's style wins over its align attribute. With neither, the value is undefined and
        // replaces the alignment of an outer cell, so a nested table does not inherit it.
        const align = layoutOf(cell).align ?? cell.attributes['align']
        // Each cell gets its own walker, so its blocks cannot mix with the open block or the nodes
        // of the text outside.
        const walker = new RichHtmlWalker({ ...this.options, base, align })
        await walker.walk(cell.children, base)
        cells.push({ children: walker.end(), colSpan: spanOf(cell, 'colspan'), rowSpan: spanOf(cell, 'rowspan') })
      }
      // A row without cells is dropped; a single th is enough to make a row a head row, even
      // outside thead.
      if (cells.length) rows.push({ isHead: isHead || elementsOf(row, 'th').length > 0, cells })
    }
    if (rows.length) this.nodes.push({ type: 'table', rows })
  }

  /** What an element adds to the style of the text around it. */
  private styleOf(element: HtmlElement, around: RunStyle): RunStyle {
    const { pointsPerPixel = 1 } = this.options
    const styles = stylesOf(element)
    // Only px and pt sizes count; 1.5em finds nothing and keeps the size around it. With 0.75
    // points per pixel, 16px becomes 12.
    const size = /^\d+(?:\.\d+)?(?=px\b|pt\b)/i.exec(styles.get('font-size') ?? '')?.[0]
    // Either property can add a line, but none can take one away: text-decoration: none leaves an
    // inherited underline in place.
    const line = `${styles.get('text-decoration') ?? ''} ${styles.get('text-decoration-line') ?? ''}`
    const color = wordColour(styles.get('color'))
    const back = wordColour(styles.get('background-color') ?? styles.get('background'))
    const link = element.tag === 'a' ? normalizeWordLinkHref(element.attributes['href']) : undefined
    // Later entries win: the element's own styles over those of its tag, and these over the
    // surrounding ones. A value that is not given must be left out rather than set to undefined,
    // or it would wipe out the inherited one.
    return {
      ...around,
      ...TAG_STYLES[element.tag],
      ...(hasClass(element, KEY_POINT_TIME) && { bold: true }),
      ...(element.attributes['data-mce-type'] === BLOCK_TYPE.INLINE_CODE && { ...CODE, back: CODE_PAPER }),
      ...(Number(size) > 0 && { font_size: Number(size) * pointsPerPixel }),
      ...(line.includes('line-through') && { strikethrough: true }),
      ...(line.includes('underline') && { underline: true }),
      ...(color && { color }),
      ...(back && { back }),
      ...(link && { link }),
    }
  }

  private open(block: OpenBlock): void {
    // The collected content belongs to the old block, so it must be put out before the block is
    // replaced.
    this.close()
    this.block = block
  }

  /** An item or a heading takes the text at its beginning; pictures have paragraphs of their own. */
  private close(): void {
    const { content } = this
    const { align } = this.options
    // The alignment from the options is only a default; one that the block has itself overrides
    // it.
    const block = align ? { ...this.block, lopt: { align, ...this.block.lopt } } : this.block
    // Block and content are reset before anything is put out, so closing twice in a row adds
    // nothing the second time.
    this.block = { type: 'text', lopt: {} }
    this.content = []
    const parts = partsOf(content)
    const head = parts[0]?.every(isText) ? parts.shift() : undefined
    const children = withoutLastBreak(head?.filter(isText) ?? [])
    // An empty item is still pushed, so that its marker or number shows; an empty paragraph or
    // heading disappears.
    if (children.length || block.type === 'item') this.nodes.push({ ...block, children })
    // An item holding "a", a picture and "b" gives the item "a", then the picture, then an
    // ordinary paragraph "b" with the item's layout.
    for (const part of parts)
      if (part.every(isText)) this.nodes.push({ type: 'text', children: withoutLastBreak(part), lopt: block.lopt })
      else
        this.nodes.push(
          ...normalizeInlineImages(
            part.filter(isPicture),
            this.options.inlineImageMaxWidth ?? ROW_WIDTH,
            block.lopt.align,
          ),
        )
  }
}

type Inline = TextNode | ImageNode

/**
 * Pictures are told apart by having a type at all, so a text node must never carry that field.
 */
const isPicture = (one: Inline): one is ImageNode => 'type' in one
const isText = (one: Inline): one is TextNode => !isPicture(one)

/** Texts and pictures in turn. Blanks beside pictures count as nothing. */
function partsOf(content: readonly Inline[]): Inline[][] {
  const parts = inTurn(content)
  if (parts.length < 2) return parts
  // Two pictures with a blank between them are three groups; the blank one is dropped and the rest
  // grouped again, which leaves one group of two that can become a row. Content of a single group
  // is returned above, so blanks alone survive.
  return inTurn(parts.filter((part) => part.some((one) => isPicture(one) || one.val.trim())).flat())
}

function inTurn(content: readonly Inline[]): Inline[][] {
  const parts: Inline[][] = []
  for (const one of content) {
    const last = parts.at(-1)
    // A group is never empty, so its first entry tells the kind of the whole group.
    if (last?.[0] && isPicture(last[0]) === isPicture(one)) last.push(one)
    else parts.push([one])
  }
  return parts
}

function withoutLastBreak(texts: readonly TextNode[]): readonly TextNode[] {
  const last = texts.at(-1)
  if (!last?.val.endsWith('\n')) return texts
  // Only one break goes: "a\n\n" keeps its first, and a text that was nothing but a break is
  // removed. The given nodes are not changed.
  const val = last.val.slice(0, -1)
  return [...texts.slice(0, -1), ...(val ? [{ ...last, val }] : [])]
}

/**
 * A p with no children counts too, but any text in it, even a blank, or any tag other than br does
 * not.
 */
const isEmptyLine = ({ tag, children }: HtmlElement): boolean =>
  tag === 'p' && children.every((child) => typeof child !== 'string' && child.tag === 'br')

const BLOCKS: ReadonlySet<string> = new Set(
  'p div blockquote section article header footer aside figure figcaption h4 h5 h6 dl dt dd address'.split(' '),
)

function openList(element: HtmlElement, around?: OpenList): OpenList {
  const level = (around?.level ?? 0) + 1
  if (element.tag === 'ol') {
    const start = Number.parseInt(element.attributes['start'] ?? '', 10)
    // A start that is missing, zero, negative or not a number becomes 1. Each list has its own
    // counter, so a nested one does not disturb the outer count.
    return { kind: 'number', level, next: start > 0 ? start : 1 }
  }
  return { kind: hasClass(element, STORED_CLASS.TASK_LIST) ? 'task' : 'bullet', level, next: 1 }
}

/** Undefined for an item that shows none, such as one that only carries a nested list. */
function markerOf(item: HtmlElement, { kind }: OpenList): ListKind | undefined {
  if (/\bnone\b/.test(stylesOf(item).get('list-style-type') ?? '')) return undefined
  if (kind !== 'task') return kind
  // A task list may hold items that are not tasks; they get no box.
  if (!hasClass(item, STORED_CLASS.TASK_ITEM)) return undefined
  return hasClass(item, STORED_CLASS.DONE) ? 'doTask' : 'undoTask'
}

function layoutOf(element: HtmlElement): ParagraphLayout {
  const styles = stylesOf(element)
  // Only the leading whole number is read, so 24px gives 24; a missing or zero indent is left out
  // below.
  const [align, indent] = [styles.get('text-align'), Number.parseInt(styles.get('padding-left') ?? '', 10)]
  return { ...(align && { align }), ...(indent > 0 && { indent }) }
}

/** Word takes no other names. */
const bookmarkOf = ({ attributes: { id = '' } }: HtmlElement) => (/^[a-z]\w{0,39}$/i.test(id) ? { id } : {})

/** The title of a live key point is a time and the name of the task that found it; readers need the time. */
const KEY_POINT_TEXT = 'ai_realtime_keypoint-item-title-text'
const KEY_POINT_TIME = 'ai_realtime_keypoint-item-title-time'

const TAG_STYLES: Readonly<Record<string, RunStyle>> = {
  u: { underline: true },
  s: { strikethrough: true },
  del: { strikethrough: true },
  strike: { strikethrough: true },
  em: { italic: true },
  i: { italic: true },
  strong: { bold: true },
  b: { bold: true },
}

/** Undefined for a link that would run a script. */
export function normalizeWordLinkHref(href: string | undefined): string | undefined {
  // A missing or blank address also ends as undefined, and styleOf then adds no link. The squeezed
  // copy below serves only the check; the address keeps its inner characters.
  const link = href?.trim()
  // browsers skip blanks and control characters within the scheme
  return link && !/^javascript:/i.test(link.replace(/[\0-\x20]/g, '')) ? link : undefined
}

/**
 * Zero-width characters are removed and no-break spaces become ordinary ones.
 */
const sanitizeWordText = (text: string): string => text.replace(/[\u200B\u200C\uFEFF]/g, '').replaceAll('\u00A0', ' ')

/**
 * Looks at direct children only, so the rows and cells of a nested table are not taken for those
 * of the outer one.
 */
const elementsOf = ({ children }: HtmlElement, ...tags: string[]): HtmlElement[] =>
  children.filter((child): child is HtmlElement => typeof child !== 'string' && tags.includes(child.tag))

/**
 * Rows keep their order in the source, whether they stand directly in the table or inside one of
 * its parts.
 */
const rowsOf = (table: HtmlElement): { row: HtmlElement; isHead: boolean }[] =>
  elementsOf(table, 'tr', 'thead', 'tbody', 'tfoot').flatMap((part) =>
    part.tag === 'tr'
      ? [{ row: part, isHead: false }]
      : elementsOf(part, 'tr').map((row) => ({ row, isHead: part.tag === 'thead' })),
  )

/**
 * A missing, unreadable, zero or negative span becomes 1, and 250 becomes 100.
 */
const spanOf = (cell: HtmlElement, name: string): number =>
  Math.min(Math.max(Number.parseInt(cell.attributes[name] ?? '', 10) || 1, 1), 100)
