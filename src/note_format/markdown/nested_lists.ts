import type { DomElement, DomNode, HtmlParser } from '../dom.ts'
import { isElement, isText } from '../dom.ts'
import { isList, isWrapper } from './rules/written_lists.ts'

const BLOCKS = new Set(
  'P DIV H1 H2 H3 H4 H5 H6 UL OL LI TABLE CAPTION THEAD TBODY TFOOT TR TD TH HR PRE BLOCKQUOTE'.split(' '),
)

/** Lists within an item move behind it, in their order; nothing else of the item changes. */
export function normalizeNestedListHtml(html: string, parser: HtmlParser): string {
  const { body } = parser.parseFromString(`<body>${html}</body>`, 'text/html')
  dropEscapedBreaks(body)
  for (const item of Array.from(body.querySelectorAll('li')).toReversed()) {
    if (!isList(item.parentElement) || isWrapper(item)) continue
    const lists = Array.from(item.children).filter(isList)
    if (lists.length) item.after(...lists)
  }
  return body.innerHTML
}

/** A line break that was escaped on its way here and stands alone between two blocks; within a text it is the text. */
function dropEscapedBreaks(parent: DomElement): void {
  if (!parent.textContent?.includes(String.raw`\n`)) return
  for (const node of Array.from(parent.childNodes)) {
    if (isElement(node)) dropEscapedBreaks(node)
    else if (isText(node) && standsBetweenBlocks(node) && /^(?:\s*\\n)+\s*$/.test(node.textContent ?? ''))
      node.textContent = ''
  }
}

function standsBetweenBlocks({ previousSibling, nextSibling }: DomNode): boolean {
  const isBorder = (node: DomNode | null) => !node || BLOCKS.has(node.nodeName)
  return isBorder(previousSibling) && isBorder(nextSibling) && (previousSibling ?? nextSibling) !== null
}
