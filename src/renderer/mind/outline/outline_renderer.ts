import type { MindMapNode } from '../data/mind_map_node.ts'
import './outline.css'
import { type Caret, getNodeText } from './outline_edits.ts'

/** A selection; `end` is the end that moves, and may lie before `start`. */
export interface OutlineRange {
  readonly start: Caret
  readonly end: Caret
}

interface Row {
  readonly item: HTMLElement
  readonly text: HTMLElement
  /** The item's children; it follows the item while there are any. */
  block?: HTMLElement
}

/** The outline's elements, kept in step with a tree, and the selection in them. */
export class OutlineRenderer {
  readonly main = createDiv('outline-view')
  readonly title = Object.assign(document.createElement('input'), {
    className: 'outline-view-title',
    placeholder: '请输入标题',
    spellcheck: false,
  })
  readonly content = Object.assign(createDiv('outline-view-content'), { spellcheck: false })
  private readonly topBlock = createDiv('outline-node-warper')
  private rows = new Map<string, Row>()
  private marked = new Set<HTMLElement>()
  private rootUid = ''

  constructor() {
    this.content.setAttribute('placeholder', '• 点击创建节点')
    this.main.append(this.title, this.content)
  }

  /** Touches only the elements that differ, so that a key in a long outline costs little. */
  loadData(root: MindMapNode | undefined): void {
    const rows = new Map<string, Row>()
    const fill = (block: HTMLElement, nodes: readonly MindMapNode[]): HTMLElement => {
      const elements = nodes.flatMap((node) => {
        const uid = node.data.uid ?? ''
        const row = this.rows.get(uid) ?? createRow(uid)
        rows.set(uid, row)
        writeText(row.text, getNodeText(node))
        if (!node.children?.length) return [row.item]
        row.block ??= createDiv('outline-node-warper')
        return [row.item, row.block]
      })
      // From the top down: a block may now belong inside one that it held before.
      setChildren(block, elements)
      for (const { data, children } of nodes) {
        const inner = rows.get(data.uid ?? '')?.block
        if (inner) fill(inner, children ?? [])
      }
      return block
    }
    fill(this.topBlock, root?.children ?? [])
    setChildren(this.content, rows.size ? [this.topBlock] : [])
    this.rows = rows
    this.rootUid = root?.data.uid ?? ''
    const title = root ? getNodeText(root).replaceAll('\n', ' ') : ''
    if (this.title.value !== title) this.title.value = title
  }

  /** When only this node's text has changed. */
  loadText(node: MindMapNode): void {
    const row = this.rows.get(node.data.uid ?? '')
    if (row) writeText(row.text, getNodeText(node))
  }

  /** As the page has it, which is ahead of the tree while an input method composes. */
  shownText(uid: string): string | undefined {
    return this.rows.get(uid)?.text.textContent
  }

  getRangeInfo(): OutlineRange | undefined {
    if (document.activeElement === this.title) {
      const caret = { uid: this.rootUid, offset: this.title.selectionEnd ?? 0 }
      return { start: caret, end: caret }
    }
    const selection = getSelection()
    const start = selection && this.caretAt(selection.anchorNode, selection.anchorOffset)
    const end = selection && this.caretAt(selection.focusNode, selection.focusOffset)
    return start && end ? { start, end } : undefined
  }

  /** The title takes the focus when the items are not there. */
  applyRangeInfo(range: OutlineRange | undefined): void {
    const [start, end] = [range?.start, range?.end].map((caret) => caret && this.pointOf(caret))
    if (!range || !start || !end) {
      const offset = range?.end.uid === this.rootUid ? range.end.offset : this.title.value.length
      this.title.focus()
      this.title.setSelectionRange(offset, offset)
      return
    }
    getSelection()?.setBaseAndExtent(...start, ...end)
    if (document.activeElement !== this.content) this.content.focus({ preventScroll: true })
    this.rows.get(range.end.uid)?.item.scrollIntoView({ block: 'nearest' })
  }

  /** Shows these items, with their children, as selected. */
  markItems(uids: readonly string[]): void {
    const rows = uids.flatMap((uid) => this.rows.get(uid) ?? [])
    const marked = new Set(rows.flatMap(({ item, block }) => (block ? [item, block] : [item])))
    for (const element of [...this.marked, ...marked]) element.classList.toggle('select', marked.has(element))
    this.marked = marked
  }

  private pointOf({ uid, offset }: Caret): [Node, number] | undefined {
    const element = this.rows.get(uid)?.text
    const text = element?.firstChild
    return text instanceof Text ? [text, Math.min(offset, text.length)] : element && [element, 0]
  }

  private caretAt(node: Node | null, offset: number): Caret | undefined {
    const element = node instanceof Element ? node : node?.parentElement
    if (!node || !element || !this.content.contains(element)) return undefined
    const item = element.closest<HTMLElement>('.outline-node')
    if (item) {
      const before = new Range()
      before.setStart(item, 0)
      before.setEnd(node, offset)
      return { uid: item.dataset['uid'] ?? '', offset: before.toString().length }
    }
    // Between items: the start of the next one, or the end of the last.
    const next = element.children[offset]
    const first = next?.matches('.outline-node') ? next : next?.querySelector('.outline-node')
    if (first) return this.caretAt(first, 0)
    const last = [...element.querySelectorAll('.outline-node')].at(-1)
    return last && this.caretAt(last, last.childNodes.length)
  }
}

function createDiv(className: string): HTMLDivElement {
  return Object.assign(document.createElement('div'), { className })
}

function createRow(uid: string): Row {
  const [item, text] = [createDiv('outline-node'), createDiv('outline-node-text')]
  item.dataset['uid'] = uid
  item.append(text)
  return { item, text }
}

/** An empty line holds the caret only with a line break in it. */
function writeText(element: HTMLElement, text: string): void {
  const parts = (text ? 1 : 0) + (!text || text.endsWith('\n') ? 1 : 0)
  if (element.textContent === text && element.childNodes.length === parts) return
  element.textContent = text
  if (element.childNodes.length < parts) element.append(document.createElement('br'))
}

function setChildren(parent: HTMLElement, elements: readonly HTMLElement[]): void {
  const { childNodes } = parent
  if (childNodes.length === elements.length && elements.every((element, at) => childNodes[at] === element)) return
  const wanted = new Set<Node>(elements)
  for (const child of Array.from(childNodes)) if (!wanted.has(child)) child.remove()
  let next = parent.firstChild
  for (const [at, element] of elements.entries()) {
    // One that has moved down is taken out, so that those after it need not move.
    if (next && element !== next && element === next.nextSibling && elements[at + 1] !== next) {
      next.remove()
      next = element
    }
    if (element === next) next = next.nextSibling
    else parent.insertBefore(element, next)
  }
}
