/** Fills a chapter's element. What comes from the book is cleaned here, whatever its plugin has done. */
import { HtmlCleaner } from '../../shared/html/clean_html.ts'
import type { Chapter } from '../types.ts'

interface ContentOptions {
  /** Only pictures below this address are the book's own. */
  readonly bookAddress: string
  /** Gets the target of a link that was clicked. */
  readonly onLink: (target: string) => void
}

let textCleaner: HtmlCleaner | undefined
let htmlCleaner: HtmlCleaner | undefined
let paragraphs = 0

export function fillText(content: HTMLElement, { title, content: text }: Chapter): void {
  const heading = document.createElement('div')
  heading.className = 'chapter-renderer-title'
  heading.textContent = title
  const lines = text.split(/\r?\n/).map((line) => {
    const paragraph = document.createElement('p')
    paragraph.className = 'chapter-renderer-p'
    paragraph.id = `chapter-p-${(paragraphs += 1)}`
    if (/[<&]/.test(line))
      paragraph.append((textCleaner ??= new HtmlCleaner({ moreAttributes: ['id'] })).fragment(line))
    else paragraph.textContent = line
    return paragraph
  })
  content.append(heading, ...lines)
}

/** The chapter lies in a tree of its own, so that its styles and ids touch nothing else. */
export function fillHtml(content: HTMLElement, chapter: Chapter, { bookAddress, onLink }: ContentOptions): void {
  const body = document.createElement('div')
  body.className = 'book-body'
  htmlCleaner ??= new HtmlCleaner({ keepsDrawings: true, keepsIds: true, moreAttributes: ['id'] })
  body.append(
    htmlCleaner.fragment(chapter.content, {
      allowsFile: (address, element) =>
        element.localName === 'a' || Boolean(URL.parse(address)?.href.startsWith(bookAddress)),
      edit: rememberTargets,
    }),
  )
  content.classList.toggle('has-page-size', !!chapter.styles?.some((sheet) => sheet.includes('--page-height')))
  const tree = content.attachShadow({ mode: 'open' })
  tree.adoptedStyleSheets = [...(chapter.styles ?? []).map(sheetOf), (overrides ??= sheetOf(OVERRIDES))]
  tree.append(body)
  tree.addEventListener('click', (event) => {
    const link = linkOf(event)
    if (!link) return
    event.preventDefault()
    event.stopPropagation()
    onLink(link.dataset['target'] ?? '')
  })
  // the middle button would open a window
  tree.addEventListener('auxclick', (event) => linkOf(event) && event.preventDefault())
}

/** Where the chapter's own elements are. */
export const treeOf = (content: Element): Element | ShadowRoot => content.shadowRoot ?? content

/** Words in tables stay whole, except where a table would be wider for it. The chapter has to be in the page already. */
export function fitTables(content: Element): void {
  const tables = [...treeOf(content).querySelectorAll<HTMLElement>('table:not(table table)')].filter(
    // the width of one that a book makes a block says nothing about its cells
    (table) => getComputedStyle(table).display === 'table',
  )
  const widths = (wrap: string) => {
    for (const { style } of tables) style.overflowWrap = wrap
    // the offset width of a table that goes on in other columns includes them
    return tables.map((table) => getComputedStyle(table).width)
  }
  const [narrow, wide] = [widths('anywhere'), widths('break-word')]
  for (const [place, { style }] of tables.entries()) if (wide[place] !== narrow[place]) style.overflowWrap = 'anywhere'
}

/** No link leads anywhere by itself. */
function rememberTargets(body: DocumentFragment): void {
  for (const link of body.querySelectorAll<HTMLAnchorElement | SVGAElement>('a')) {
    const target = link.getAttribute('href') ?? link.getAttribute('xlink:href')
    link.removeAttribute('xlink:href')
    link.removeAttribute('target')
    if (target === null) continue
    link.dataset['target'] = target
    link.setAttribute('href', '#')
  }
}

function linkOf(event: Event): HTMLElement | undefined {
  const element = event.composedPath()[0]
  return (element instanceof Element && element.closest<HTMLElement>('a[data-target]')) || undefined
}

function sheetOf(text: string): CSSStyleSheet {
  const sheet = new CSSStyleSheet()
  sheet.replaceSync(text)
  return sheet
}

let overrides: CSSStyleSheet | undefined

/** The reader's choices hold over the book's: font, colours by night, and nothing wider than a page. */
const OVERRIDES = `
  :where(h1, h2, h3, h4, h5, h6) { text-align: start; break-inside: avoid; break-after: avoid; }
  .book-body {
    all: unset;
    display: block;
    overflow-wrap: anywhere;
  }
  /* The pages of a picture book are as high as the book says, and shrink to the column. */
  :host-context(.html_scroll) .book-body {
    min-height: var(--page-height, 0);
    zoom: if(style(--page-height): min(1, 100cqw / var(--page-width)));
  }
  .book-body :is(p, div, span, li, dd, dt, td, th, blockquote, a, em, i, b, strong, section):not(pre *, code *) {
    font-family: inherit !important;
  }
  .book-body > :is(div, section, article, main) {
    background: none !important;
  }
  @container style(--renderer-theme: paper) {
    .book-body :is(div, section, article, main, p) {
      background-color: transparent !important;
    }
  }
  p {
    padding-bottom: var(--renderer-paragraph-space, 0) !important;
  }
  pre {
    text-align: start;
    white-space: pre-wrap !important;
    overflow: visible !important;
  }
  table {
    max-width: 100% !important;
  }
  img, svg {
    max-width: 100% !important;
    max-height: var(--renderer-picture-height, none) !important;
  }
  img {
    height: auto;
    object-fit: contain;
  }
  a[data-target] {
    color: var(--accent);
    text-decoration: none;
  }
  :focus {
    outline: none;
  }
  a:focus {
    background: var(--accent-soft) !important;
  }
  @container style(--renderer-theme: dark) {
    .book-body * {
      border-color: var(--line) !important;
      background-color: transparent !important;
      color: inherit !important;
    }
    .book-body a[data-target] {
      color: var(--accent) !important;
    }
    img {
      filter: brightness(0.82);
    }
  }
`
