import { parseStrivoLink, STRIVO_LINK_EVENTS, type StrivoLink } from '../../../base/strivo_links.ts'
import { isLocalPath, linkedFileAddress } from '../../../base/utils/path_text.ts'
import { MarkdownConverter } from '../../../note_format/markdown/markdown_converter.ts'
import { HtmlCleaner } from '../../shared/html/clean_html.ts'
import { enhanceMessageCodeBlocks } from './code_blocks.ts'
import { ensureFileOpenWithButtons } from './file_cards.ts'

const OPTIONS = {
  eableNoteItemBlock: true,
  eableCode: true,
  keepsCode: true,
  eableFormula: true,
  showsPictures: true,
  eableHtmlTag: true,
  eableQuote: true,
  eableTable: true,
  eableFileUriLine: true,
  listsBeautify: true,
  isFromModel: true,
  showsItemDepth: true,
}
const QUOTE = '[data-mce-type="quoteList"]'
/** So short that a step cannot hold a frame for long. */
const STEP_LENGTH = 200
const BLOCKS_IN_PART = 40

const cleaner = new HtmlCleaner({ withoutAttributes: ['contenteditable'] })

/** Draws an answer into an element, also while it grows: only new blocks and the one that is still open cost anything. */
export class AnswerView {
  private readonly root: HTMLElement
  private converter = new MarkdownConverter(OPTIONS)
  private openNodes: ChildNode[] = []
  /** How much of the text stands in the element. */
  drawn = ''

  constructor(root: HTMLElement) {
    this.root = root
  }

  /** One step towards this text. True while more of it is to be drawn: a long text would hold the page. */
  draw(text: string): boolean {
    if (!text.startsWith(this.drawn)) {
      this.converter = new MarkdownConverter(OPTIONS)
      this.drawn = ''
      this.root.replaceChildren()
    }
    const piece = text.slice(this.drawn.length, this.drawn.length + STEP_LENGTH)
    const finished = cleanNodes(this.converter.renderAppendByDom(piece))
    const open = cleanNodes(this.converter.renderAppendByDomGetLast())
    for (const node of this.openNodes) node.remove()
    this.openNodes = [...open.childNodes]
    if (finished.hasChildNodes()) {
      const blocks = [...finished.children]
      this.openPart().append(finished)
      for (const block of blocks) {
        separateQuotes(block)
        enhance(block)
      }
    }
    this.root.append(open)
    for (const node of this.openNodes) if (node instanceof Element) separateQuotes(node)
    this.drawn += piece
    return this.drawn.length < text.length
  }

  /** The text is whole, so its last block is too. */
  finish(): void {
    for (const node of this.openNodes) if (node instanceof Element) enhance(node)
  }

  /** The browser passes over all parts but the first while they are not on screen: a long answer stays as quick as a short one. */
  private openPart(): Element {
    const last = this.root.lastElementChild
    if (last?.matches('.answer-part') && last.childElementCount < BLOCKS_IN_PART) return last
    const part = Object.assign(document.createElement('div'), { className: 'answer-part' })
    this.root.append(part)
    return part
  }

  /** Goes on in another element, to which everything moves that is drawn. */
  moveTo(root: HTMLElement, text: string): AnswerView {
    root.append(...this.root.childNodes)
    const { converter, openNodes, drawn } = this
    return Object.assign(new AnswerView(root), { converter, openNodes, drawn: text.slice(0, drawn.length) })
  }
}

/** What may become an item, a heading, a quote or a table. */
const OPEN_LINE = /^(?:[-*+](?:\s+\[[ x]?\]?)?|\d{1,3}\.?|#{1,5}|>|\|[^|]*)?$/
const OPEN_ADDRESS = /(?<=\])\([^()]*$/

/** What can be shown of an answer that still grows: signs without their end would stand there as text, and then jump. */
export function readyPart(text: string): string {
  const start = text.lastIndexOf('\n') + 1
  const line = text.slice(start)
  return text.slice(0, start) + (OPEN_LINE.test(line.trim()) ? '' : line.replace(OPEN_ADDRESS, ''))
}

/** The answer that has just ended: its message takes over what is drawn. */
let ended: AnswerView | undefined

export function releaseAnswer(view: AnswerView): void {
  ended = view
  setTimeout(() => (ended = ended === view ? undefined : ended))
}

export function viewOfAnswer(root: HTMLElement, text: string): AnswerView {
  const drawn = ended?.drawn.trimEnd()
  return drawn && text.startsWith(drawn) && ended ? ended.moveTo(root, text) : new AnswerView(root)
}

/** A link never loads into the page: ours open their note, schedule or to-do, those of the web the browser. */
export function followAnswerLink(event: MouseEvent): void {
  const url = event.target instanceof Element ? event.target.closest('a')?.getAttribute('href') : undefined
  if (!url) return
  event.preventDefault()
  const link = parseStrivoLink(url)
  if (link) openItem(link, url)
  else if (/^(?:https?|mailto|tel):/i.test(url)) shell.openExternal(url)
}

function openItem({ target, id }: StrivoLink, url: string): void {
  if (target !== 'note') {
    const fields = { schedule_type: target === 'thing' ? 'task' : 'event', entry_source: 'tessary_result' }
    globalThis.VexoCollector?.onEvent('schedule_create_click', fields, 'schedule')
  }
  shell.send('notify_main', { event: STRIVO_LINK_EVENTS[target], data: { id, url, source_page: 'tessary' } })
}

/** Each quoted line is an element of its own. What stood between two quotes was an empty line, which is not drawn. */
function separateQuotes(block: Element): void {
  const sibling = block.previousElementSibling
  const before = sibling?.matches('.answer-part') ? sibling.lastElementChild : sibling
  if (!block.matches(QUOTE) || !before?.matches(QUOTE)) return
  const lineOf = (element: Element) => Number(element.getAttribute('data-start-line'))
  block.classList.toggle('starts-quote', lineOf(block) > lineOf(before) + 1)
}

function enhance(block: Element): void {
  enhanceMessageCodeBlocks(block)
  ensureFileOpenWithButtons(block)
}

const cleanNodes = (nodes: readonly unknown[]): DocumentFragment =>
  clean(nodes.map((node) => (node instanceof Element ? node.outerHTML : '')).join(''))

function clean(html: string): DocumentFragment {
  // only the editor's caret needs a place behind inline code; who copies the answer would paste it
  const content = cleaner.fragment(html.replaceAll('\u200B<span></span>', ''), { allowsFile: isLocalFile })
  for (const card of content.querySelectorAll('.note-item')) card.classList.add('iconfont', 'icon-notes')
  for (const link of content.querySelectorAll<HTMLElement>('a[data-md-href]:not([href])')) {
    const target = link.dataset.mdHref ?? ''
    if (isLocalPath(target)) link.setAttribute('href', linkedFileAddress(target))
  }
  for (const table of content.querySelectorAll('table')) {
    const scroll = Object.assign(document.createElement('div'), { className: 'table-scroll' })
    table.replaceWith(scroll)
    scroll.append(table)
  }
  for (const block of content.querySelectorAll<HTMLElement>('[data-item-depth]')) indentBlock(block)
  for (const paragraph of content.querySelectorAll('p'))
    if (!paragraph.textContent.trim() && !paragraph.querySelector(':not(br)')) paragraph.remove()
  // A picture would be fetched unasked, with whatever a page that the agent has read put into its address.
  for (const picture of content.querySelectorAll('img')) {
    const link = Object.assign(document.createElement('a'), { textContent: picture.alt || picture.getAttribute('src') })
    link.setAttribute('href', picture.getAttribute('src') ?? '')
    if (!/^(?:data:|file:\/\/\/)/.test(picture.getAttribute('src') ?? '')) picture.replaceWith(link)
  }
  return content
}

/** What belongs to a list's item stands below its words. */
function indentBlock(block: HTMLElement): void {
  const outer = block.closest<HTMLElement>('.table-scroll') ?? block
  outer.classList.add('in-item')
  outer.style.setProperty('--item-depth', block.dataset.itemDepth ?? '')
}

/** What the assistant has drawn or written. A host in the address, or a second slash, would be another computer. */
function isLocalFile(address: string, element: Element): boolean {
  const { host, pathname = '' } = URL.parse(address) ?? {}
  const isHere = /^file:\/\/\/(?!\/)/.test(address) && !host && !/^\/(?:\/|%2f|%5c)/i.test(pathname)
  return isHere && ['img', 'a'].includes(element.localName)
}
