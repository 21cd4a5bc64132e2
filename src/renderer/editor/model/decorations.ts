/** CSS has only `text-decoration` for underline and strike-through; the user switches them separately. */
interface Flags {
  readonly underline: boolean
  readonly lineThrough: boolean
}

const NONE: Flags = { underline: false, lineThrough: false }
const WORKING = '[data-mce-type="format-caret"],[data-mce-type="bookmark"]'

/** Every span carries all decorations that its text shows. */
export function mergeDecorations(block: Element): void {
  for (const span of block.querySelectorAll('span')) {
    if (span.matches(WORKING)) continue
    let flags = decorationsOf(span)
    for (let parent = span.parentElement; parent && parent !== block; parent = parent.parentElement)
      flags = union(flags, decorationsOf(parent))
    setDecoration(span, flags)
    const outer = span.parentElement
    if (outer && isShell(outer)) outer.replaceWith(span)
  }
}

/** A span with nothing but decorations around one element, which by now has them too. */
function isShell(element: HTMLElement): boolean {
  return (
    element.tagName === 'SPAN' &&
    element.childNodes.length === 1 &&
    element.getAttributeNames().every((name) => name === 'style' || name === 'data-mce-style') &&
    [...element.style].every((name) => name.startsWith('text-decoration'))
  )
}

/** Each decoration stands alone on the outermost span that needs it, so that either can be taken away. */
export function separateDecorations(block: Element): void {
  separate(block, NONE)
}

function separate(element: Element, inherited: Flags) {
  const own = decorationsOf(element)
  const shown = union(own, inherited)
  const children = [...element.children]
  for (const child of children) separate(child, shown)
  if (element.tagName !== 'SPAN' || element.matches(WORKING)) return
  const span = element as HTMLElement
  const needed: Flags = {
    underline: own.underline && !inherited.underline,
    lineThrough: own.lineThrough && !inherited.lineThrough,
  }
  if (needed.underline && needed.lineThrough) {
    const inner = span.ownerDocument.createElement('span')
    inner.append(...span.childNodes)
    span.append(inner)
    setDecoration(inner, { underline: false, lineThrough: true })
    setDecoration(span, { underline: true, lineThrough: false })
  } else if (own.underline || own.lineThrough) {
    setDecoration(span, needed)
    if (!span.attributes.length) span.replaceWith(...span.childNodes)
  }
}

export function decorationsOf(element: Element): Flags {
  const line = (element as HTMLElement).style?.textDecorationLine ?? ''
  return {
    underline: element.tagName === 'U' || line.includes('underline'),
    lineThrough: /^(S|STRIKE|DEL)$/.test(element.tagName) || line.includes('line-through'),
  }
}

function union(one: Flags, other: Flags): Flags {
  return { underline: one.underline || other.underline, lineThrough: one.lineThrough || other.lineThrough }
}

function setDecoration(span: HTMLElement, { underline, lineThrough }: Flags) {
  const value = [underline && 'underline', lineThrough && 'line-through'].filter(Boolean).join(' ')
  if (value === span.style.textDecorationLine) return
  if (value) span.style.textDecoration = value
  else span.style.removeProperty('text-decoration')
  // The core keeps its own copy of the style and saves that one.
  const text = span.style.cssText
  if (text) span.setAttribute('data-mce-style', text)
  else for (const name of ['style', 'data-mce-style']) span.removeAttribute(name)
}
