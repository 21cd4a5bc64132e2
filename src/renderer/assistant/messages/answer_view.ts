import { MarkdownConverter } from '../../../note_format/markdown/markdown_converter.ts'
import { HtmlCleaner } from '../../shared/html/clean_html.ts'

const OPTIONS = {
  eableNoteItemBlock: true,
  // until a card can be opened beside the chat, the note in it is read here
  eableNoteItemBlockFullRender: true,
  eableCode: true,
  eableFormula: true,
  eableHtmlTag: true,
  eableQuote: true,
  eableTable: true,
  eableFileUriLine: true,
}
const LINK_EVENTS = {
  note: 'open-note__detail',
  schedule: 'open-schedule__detail',
  thing: 'open-thing__detail',
} as const

const cleaner = new HtmlCleaner({ withoutAttributes: ['contenteditable'] })

/** Draws an answer into an element. A text that grows costs only its new blocks and the one that is still open. */
export class AnswerView {
  private readonly root: HTMLElement
  private converter = new MarkdownConverter(OPTIONS)
  private drawn = ''
  private openNodes: ChildNode[] = []

  constructor(root: HTMLElement) {
    this.root = root
  }

  drawWhole(text: string): void {
    this.converter.parse(text)
    this.root.replaceChildren(clean(this.converter.render()))
  }

  drawGrown(text: string): void {
    if (!text.startsWith(this.drawn)) {
      this.converter = new MarkdownConverter(OPTIONS)
      this.drawn = ''
      this.root.replaceChildren()
    }
    const finished = cleanNodes(this.converter.renderAppendByDom(text.slice(this.drawn.length)))
    const open = cleanNodes(this.converter.renderAppendByDomGetLast())
    for (const node of this.openNodes) node.remove()
    this.openNodes = [...open.childNodes]
    this.root.append(finished, open)
    this.drawn = text
  }
}

/** A link never loads into the page: ours open their note, schedule or to-do, those of the web the browser. */
export function followAnswerLink(event: MouseEvent): void {
  const url = event.target instanceof Element ? event.target.closest('a')?.getAttribute('href') : undefined
  if (!url) return
  event.preventDefault()
  const target = URL.parse(url)
  const own = Object.entries(LINK_EVENTS).find(([kind]) => target?.protocol === 'strivo:' && kind === target.host)
  const id = target?.pathname.slice(1)
  if (own && id) shell.send('notify_main', { event: own[1], data: { id, url, source_page: 'tessary' } })
  else if (/^https?:/i.test(url)) shell.openExternal(url)
}

const cleanNodes = (nodes: readonly unknown[]): DocumentFragment =>
  clean(nodes.map((node) => (node instanceof Element ? node.outerHTML : '')).join(''))

function clean(html: string): DocumentFragment {
  const content = cleaner.fragment(html)
  for (const paragraph of content.querySelectorAll('p'))
    if (!paragraph.textContent.trim() && !paragraph.querySelector(':not(br)')) paragraph.remove()
  // A picture would be fetched unasked, with whatever a page that the agent has read put into its address.
  for (const picture of content.querySelectorAll('img')) {
    const link = Object.assign(document.createElement('a'), { textContent: picture.alt || picture.getAttribute('src') })
    link.setAttribute('href', picture.getAttribute('src') ?? '')
    if (!picture.getAttribute('src')?.startsWith('data:')) picture.replaceWith(link)
  }
  return content
}
