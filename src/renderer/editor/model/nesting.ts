/**
 * Marks of words lie inside blocks and list text inside items. Foreign HTML often has it the other way round, and then
 * reads differently each time it is parsed.
 */

/** Blocks that notes do not have; each is a paragraph here. */
const FOREIGN =
  'DIV PRE BLOCKQUOTE ADDRESS SECTION ARTICLE HEADER FOOTER MAIN ASIDE NAV FIGURE FIGCAPTION CENTER DETAILS SUMMARY ' +
  'DL DT DD FORM FIELDSET'
export const FOREIGN_SELECTOR = FOREIGN.toLowerCase().replaceAll(' ', ',')
export const BLOCKS = new Set(
  `P H1 H2 H3 H4 H5 H6 UL OL LI TABLE TBODY THEAD TFOOT TR TD TH CAPTION HR ${FOREIGN}`.split(' '),
)
export const BLOCK_SELECTOR = [...BLOCKS].join(',')
const MARKS = 'a,em,i,strong,b,span,u,s,strike,del,samp,font,code,sub,sup,small,big,mark,q,cite'
const RENAMED = { strong: 'b', em: 'i', s: 'del', h3: 'h4,h5,h6' }
const SPAN_ATTRIBUTE = /^(?:data-.*|aria-.*|style|class|id)$/
const TEXT_BLOCKS = new Set(`P H1 H2 H3 H4 H5 H6 LI ${FOREIGN}`.split(' '))
const TEXT_BLOCK_SELECTOR = `p,h1,h2,h3,h4,h5,h6,${FOREIGN_SELECTOR}`
/** Elements that hold only certain others; blank text between these is not text. */
const FRAMES = new Set('UL OL DL TABLE TBODY THEAD TFOOT TR PICTURE'.split(' '))

export function straightenNesting(root: Element): void {
  unnameFormFields(root)
  keepTableRows(root)
  for (const block of root.querySelectorAll<HTMLElement>('pre,[style*="white-space"]'))
    if (block.tagName === 'PRE' || /^(?:pre|pre-wrap|break-spaces)$/.test(block.style.whiteSpace)) breakLines(block)
  for (const [name, other] of Object.entries(RENAMED))
    for (const mark of root.querySelectorAll(other)) rename(mark, name)
  for (const font of root.querySelectorAll('font')) styleAsSpan(font)
  for (const picture of root.querySelectorAll('picture')) ungroupMixed(picture)
  for (const span of root.querySelectorAll('span')) dropBareSpan(span)
  for (const mark of root.querySelectorAll(MARKS)) if (mark.querySelector(BLOCK_SELECTOR)) moveInside(mark)
  for (const image of root.querySelectorAll('img')) takeOutOfMarks(image)
  dropEmptyMarks(root)
  for (const block of root.querySelectorAll(TEXT_BLOCK_SELECTOR)) if (block.querySelector(BLOCK_SELECTOR)) lift(block)
  for (const block of root.querySelectorAll(FOREIGN_SELECTOR)) rename(block, 'p')
  wrapLooseWords(root)
  for (const list of root.querySelectorAll('ul,ol')) wrapLooseItems(list)
  for (const item of root.querySelectorAll('li')) splitIntoLines(item)
}

/** A note's table has one part; the core would delete the rows of a head or a foot with their words. */
export function keepTableRows(root: Element): void {
  for (const table of root.querySelectorAll<HTMLTableElement>('table:has(> thead, > tfoot)')) {
    const rows = [...table.rows]
    const parts = table.querySelectorAll(':scope > :is(thead, tbody, tfoot)')
    table.appendChild(table.ownerDocument.createElement('tbody')).append(...rows)
    for (const part of parts) part.remove()
  }
}

/** A form's field named "attributes" or "childNodes" hides the form's own member of that name. */
function unnameFormFields(root: Element) {
  if (!root.querySelector('form')) return
  for (const field of root.querySelectorAll('input,button,select,textarea,fieldset,object,output,img')) {
    field.removeAttribute('name')
    field.removeAttribute('id')
  }
}

function rename(element: Element, name: string) {
  const renamed = element.ownerDocument.createElement(name)
  for (const attribute of element.attributes) renamed.setAttribute(attribute.name, attribute.value)
  renamed.append(...element.childNodes)
  element.replaceWith(renamed)
}

/** Where coloured words are typed over, the browser writes their colour in this old way. */
function styleAsSpan(font: HTMLFontElement) {
  const { color, style } = font
  if (color) style.color = color
  if (!style.length) return font.replaceWith(...font.childNodes)
  const span = font.ownerDocument.createElement('span')
  span.style.cssText = style.cssText
  span.append(...font.childNodes)
  font.replaceWith(span)
}

/** Words directly in the note are a paragraph. */
function wrapLooseWords(root: Element) {
  let paragraph: Element | undefined
  const nodes = [...root.childNodes]
  for (const node of nodes) {
    const isOwn = node.nodeType === Node.ELEMENT_NODE && (node as Element).matches('[data-mce-type="bookmark"]')
    if (BLOCKS.has(node.nodeName) || node.nodeType === Node.COMMENT_NODE || isOwn) paragraph = undefined
    else if (paragraph) paragraph.append(node)
    else if (node.nodeType !== Node.TEXT_NODE || /[^ \t\r\n]/.test(node.nodeValue ?? '')) {
      paragraph = root.ownerDocument.createElement('p')
      node.replaceWith(paragraph)
      paragraph.append(node)
    }
  }
}

/** Lines of preformatted text are lines of the note, with their indentation. */
function breakLines(block: Element) {
  const text = block.ownerDocument.createTreeWalker(block, NodeFilter.SHOW_TEXT)
  const nodes: Text[] = []
  while (text.nextNode()) nodes.push(text.currentNode as Text)
  for (const node of nodes) {
    const lines = node.data.replace(/\r\n?/g, '\n').split('\n')
    const isBetweenBlocks = [node.previousSibling, node.nextSibling].some((one) => BLOCKS.has(one?.nodeName ?? ''))
    if (isBetweenBlocks && !node.data.trim()) continue
    const isFirst = node === block.firstChild
    const kept = lines.map((line, index) =>
      line
        .replaceAll('\t', '    ')
        .replace(index || isFirst ? /^ +| {2,}/g : / {2,}/g, (run) => '\u00A0'.repeat(run.length)),
    )
    node.replaceWith(
      ...kept.flatMap((line, index) => (index ? [block.ownerDocument.createElement('br'), line] : [line])),
    )
  }
}

/** Spans and emphasis hold no pictures: they are split around them. */
function takeOutOfMarks(image: Element) {
  const group = image.closest('picture') ?? image
  let outer: Element | undefined
  for (
    let node = group.parentElement;
    node && !BLOCKS.has(node.tagName) && node.tagName !== 'BODY';
    node = node.parentElement
  )
    if (/^(?:SPAN|EM|I)$/.test(node.tagName)) outer = node
  if (!outer) return
  const before = image.ownerDocument.createRange()
  before.setStartBefore(outer)
  before.setEndBefore(group)
  outer.before(before.extractContents(), group)
  for (const mark of [outer.previousElementSibling?.previousElementSibling, outer])
    if (mark?.matches(MARKS) && !mark.textContent && !mark.querySelector('img,br')) mark.remove()
}

/** A span that says nothing a note keeps. */
function dropBareSpan(span: Element) {
  for (const name of span.getAttributeNames()) if (!SPAN_ATTRIBUTE.test(name)) span.removeAttribute(name)
  if (!span.attributes.length) span.replaceWith(...span.childNodes)
}

export function dropEmptyMarks(root: Element): void {
  for (const mark of [...root.querySelectorAll(MARKS)].toReversed()) if (isEmptyMark(mark)) mark.remove()
}

/** Bookmarks and the place of the caret are the core's own and stay. */
function isEmptyMark(mark: Element): boolean {
  return !mark.hasChildNodes() && !/^(?:bookmark|format-caret)$/.test(mark.getAttribute('data-mce-type') ?? '')
}

/** A text block around other blocks: these stand on their own, the words between them keep the outer kind. */
function lift(outer: Element) {
  let wrapper: Element | undefined
  const nodes = [...outer.childNodes]
  const shell = outer.cloneNode(false) as Element
  for (const name of ['id', 'data-id']) shell.removeAttribute(name)
  for (const node of nodes) {
    if (BLOCKS.has(node.nodeName)) wrapper = undefined
    else if (wrapper) wrapper.append(node)
    else if (node.textContent?.trim() || node.nodeName === 'IMG' || node.nodeName === 'PICTURE') {
      wrapper = shell.cloneNode(false) as Element
      node.replaceWith(wrapper)
      wrapper.append(node)
    }
  }
  outer.replaceWith(...outer.childNodes)
}

/** A group of pictures holds nothing else; the core would delete the rest. Words between pictures stay there. */
function ungroupMixed(picture: Element) {
  const isGroup = [...picture.childNodes].every((node) => node.nodeName === 'IMG' || isBlank(node))
  if (!isGroup || !picture.firstElementChild) picture.replaceWith(...picture.childNodes)
}

/** An item is one line: a paragraph or heading inside it is its text, the next one an item of its own. */
function splitIntoLines(item: Element) {
  if (![...item.children].some((child) => TEXT_BLOCKS.has(child.tagName))) return
  const nodes = [...item.childNodes]
  item.replaceChildren()
  let line = item
  let isClosed = false
  for (const node of nodes) {
    // line breaks between the tags
    if (isClosed && node.nodeType === Node.TEXT_NODE && !/[^ \t\r\n]/.test(node.nodeValue ?? '')) continue
    const isBlock = TEXT_BLOCKS.has(node.nodeName)
    const isList = node.nodeName === 'UL' || node.nodeName === 'OL'
    if (!isList && (isClosed || isBlock) && line.textContent.trim()) {
      const next = item.cloneNode(false) as Element
      for (const name of ['id', 'data-id', 'data-thing-id']) next.removeAttribute(name)
      line.after(next)
      line = next
    }
    isClosed = isBlock
    line.append(...(isBlock ? node.childNodes : [node]))
  }
}

/** Puts a mark that lies around blocks around the words in them. */
function moveInside(mark: Element) {
  const shell = mark.cloneNode(false) as Element
  for (const name of ['id', 'data-id']) shell.removeAttribute(name)
  wrapWords(mark, shell)
  mark.replaceWith(...mark.childNodes)
}

function wrapWords(container: Element, shell: Element) {
  let wrapper: Element | undefined
  const nodes = [...container.childNodes]
  for (const node of nodes) {
    const holdsBlocks = node.nodeType === Node.ELEMENT_NODE && (node as Element).querySelector(BLOCK_SELECTOR) !== null
    if (BLOCKS.has(node.nodeName) || holdsBlocks) {
      wrapper = undefined
      wrapWords(node as Element, shell)
    } else if (wrapper) {
      wrapper.append(node)
    } else if (!isBlank(node) && node.nodeName !== 'BR') {
      wrapper = shell.cloneNode(false) as Element
      node.replaceWith(wrapper)
      wrapper.append(node)
    }
  }
}

/** Whatever a list holds beside items and lists becomes an item. */
function wrapLooseItems(list: Element) {
  let item: Element | undefined
  const nodes = [...list.childNodes]
  for (const node of nodes) {
    if (node.nodeName === 'LI' || node.nodeName === 'UL' || node.nodeName === 'OL') item = undefined
    else if (item) item.append(node)
    else if (!isBlank(node)) {
      item = list.ownerDocument.createElement('li')
      node.replaceWith(item)
      item.append(node)
    }
  }
}

function isBlank(node: Node): boolean {
  if (node.nodeType === Node.COMMENT_NODE) return true
  return (
    node.nodeType === Node.TEXT_NODE &&
    !/[^ \t\r\n]/.test(node.nodeValue ?? '') &&
    FRAMES.has(node.parentNode?.nodeName ?? '')
  )
}
