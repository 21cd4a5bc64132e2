import type { Editor } from 'hugerte'
import { padEmptyBlock } from './selection.ts'

export type UndoLevel = Editor['undoManager']['data'][number]

const WORKING = '[data-mce-bogus="all"]'
/** The marks of what is selected are no part of the note. */
const PASSING = ['data-mce-selected', 'data-mce-first-selected', 'data-mce-last-selected']
export const CARET = 'format-caret'

/**
 * Reads the note as a list of its blocks' HTML. Only blocks that changed since the last reading are written out
 * again, so that a level of a long note costs no more than that of a short one.
 */
export class NoteSnapshots {
  private readonly editor: Editor
  private readonly known = new WeakMap<Node, string>()
  private readonly observer: MutationObserver
  private latest: readonly string[] | undefined

  constructor(editor: Editor) {
    this.editor = editor
    this.observer = new MutationObserver((records) => this.note(records))
    this.observer.observe(editor.getBody(), {
      subtree: true,
      childList: true,
      characterData: true,
      attributes: true,
    })
    editor.on('remove', () => this.observer.disconnect())
  }

  /** The same array as before while nothing has changed. */
  read(): readonly string[] {
    this.note(this.observer.takeRecords())
    if (this.latest) return this.latest
    const blocks: string[] = []
    for (const node of this.editor.getBody().childNodes) {
      let html = this.known.get(node)
      if (html === undefined) {
        html = blockHtml(node)
        this.known.set(node, html)
      }
      if (html) blocks.push(html)
    }
    this.latest = blocks
    return blocks
  }

  /** The reading of some of the note's blocks. */
  of(nodes: readonly Node[]): string[] {
    this.read()
    return nodes.flatMap((node) => this.known.get(node) || [])
  }

  /** Brings the note back to a reading; blocks that are the same stay as they are. */
  write(blocks: readonly string[]): void {
    const now = this.read()
    const body = this.editor.getBody()
    const nodes = [...body.childNodes].filter((node) => this.known.get(node))
    let start = 0
    while (start < now.length && start < blocks.length && now[start] === blocks[start]) start++
    let end = 0
    while (end < now.length - start && end < blocks.length - start && now.at(-1 - end) === blocks.at(-1 - end)) end++
    const template = body.ownerDocument.createElement('template')
    template.innerHTML = blocks.slice(start, blocks.length - end).join('')
    const fresh = body.ownerDocument.importNode(template.content, true)
    const behind = nodes[nodes.length - end] ?? null
    for (const node of nodes.slice(start, nodes.length - end)) node.remove()
    const added = [...fresh.children]
    body.insertBefore(fresh, behind)
    for (const block of added) if (/^(P|H[1-6])$/.test(block.tagName)) padEmptyBlock(block)
  }

  private note(records: readonly MutationRecord[]) {
    const body = this.editor.getBody()
    for (const { target, type, attributeName } of records) {
      if (target === body && type === 'attributes') continue
      if (attributeName && PASSING.includes(attributeName)) continue
      this.latest = undefined
      if (target === body) continue
      let block: Node | null = target
      while (block && block.parentNode !== body) block = block.parentNode
      if (block) this.known.delete(block)
    }
  }
}

function blockHtml(node: Node): string {
  if (node.nodeType === Node.TEXT_NODE)
    return (node.nodeValue ?? '').replaceAll('\uFEFF', '').replaceAll('&', '&amp;').replaceAll('<', '&lt;')
  if (node.nodeType !== Node.ELEMENT_NODE) return ''
  const element = node as Element
  if (element.matches(WORKING)) return ''
  const html = element.outerHTML.replaceAll('\uFEFF', '')
  if (![...PASSING, CARET, 'data-mce-bogus="all"'].some((mark) => html.includes(mark))) return html
  const copy = element.cloneNode(true) as Element
  for (const working of copy.querySelectorAll(WORKING)) working.remove()
  // Marks that wait at the caret for the next letter are no part of the note yet.
  for (const caret of copy.querySelectorAll(`[data-mce-type="${CARET}"]`)) {
    if (/[^\uFEFF\u200B]/.test(caret.textContent)) caret.replaceWith(...caret.childNodes)
    else caret.remove()
  }
  for (const name of PASSING)
    for (const marked of [copy, ...copy.querySelectorAll(`[${name}]`)]) marked.removeAttribute(name)
  return copy.outerHTML.replaceAll('\uFEFF', '')
}

/**
 * True when both readings show the same. Breaks that only hold an empty line open do not count, nor does the address
 * under which a picture of the note was found.
 */
export function isSameNote(one: readonly string[], other: readonly string[]): boolean {
  if (one === other) return true
  return (
    one.length === other.length &&
    one.every((html, index) => html === other[index] || plain(html) === plain(other[index]))
  )
}

function plain(html: string | undefined) {
  return html
    ?.replace(/<br data-mce-bogus="1">|<br>(?=<\/)/g, '')
    .replace(/<img [^>]*data-mce-jmq-id=[^>]*>/g, (image) => image.replace(/ (?:data-mce-)?src="[^"]*"/g, ''))
}
