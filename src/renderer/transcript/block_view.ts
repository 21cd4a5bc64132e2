import type { Block } from './blocks.ts'
import { findBlock } from './span_helpers.ts'
import { createBlock, readBlock } from './transcript_dom.ts'

export interface ShownBlock {
  readonly element: Element
  readonly block: Block
}

/** Keeps the container's children and their `Block` records in step, rereading only what an edit has touched. */
export class BlockView {
  private readonly container: HTMLElement
  private readonly onEdit: () => void
  private readonly observer = new MutationObserver((records) => this.noteEdits(records))
  private readonly known = new WeakMap<Element, Block>()
  private readonly edited = new Set<Element>()
  private current: readonly ShownBlock[] | null = []

  constructor(container: HTMLElement, onEdit: () => void) {
    this.container = container
    this.onEdit = onEdit
    // Not attributes: the playing mark is no edit.
    this.observer.observe(container, { subtree: true, childList: true, characterData: true })
  }

  /** Reports edits now that the observer would report after this task. */
  flush(): void {
    this.noteEdits(this.observer.takeRecords())
  }

  shown(): readonly ShownBlock[] {
    this.flush()
    this.current ??= [...this.container.children].map((element) => {
      const before = this.known.get(element)
      const block = before && !this.edited.has(element) ? before : readBlock(element, before)
      if (block !== before) this.known.set(element, block)
      return { element, block }
    })
    this.edited.clear()
    return this.current
  }

  blocks(): Block[] {
    return this.shown().map(({ block }) => block)
  }

  /** Shows another transcript, which is no edit. */
  load(blocks: readonly Block[]): void {
    this.flush()
    const fragment = new DocumentFragment()
    for (const block of blocks) fragment.append(this.draw(block))
    this.container.replaceChildren(fragment)
    this.observer.takeRecords()
    this.current = null
  }

  /** Goes to another state of this transcript. Blocks that both states share keep their elements. */
  restore(blocks: readonly Block[]): void {
    const wanted = new Set(blocks)
    const kept = new Map(this.shown().flatMap(({ block, element }) => (wanted.has(block) ? [[block, element]] : [])))
    const keptElements = new Set<Node>(kept.values())
    for (const node of Array.from(this.container.childNodes)) if (!keptElements.has(node)) node.remove()

    let next = this.container.firstElementChild
    for (const block of blocks) {
      const element = kept.get(block) ?? this.draw(block)
      if (element === next) next = next.nextElementSibling
      else this.container.insertBefore(element, next)
    }
  }

  destroy(): void {
    this.observer.disconnect()
    this.container.replaceChildren()
    this.current = []
  }

  private draw(block: Block): Element {
    const element = createBlock(block)
    this.known.set(element, block)
    return element
  }

  private noteEdits(records: readonly MutationRecord[]): void {
    if (records.length === 0) return
    for (const { target } of records) {
      const element = findBlock(target)
      if (element) this.edited.add(element)
    }
    this.current = null
    this.onEdit()
  }
}
