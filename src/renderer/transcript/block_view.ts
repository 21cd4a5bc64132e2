import type { Block } from './blocks.ts'
import { findBlock } from './span_helpers.ts'
import { createBlock, readBlock, rewordParagraph } from './transcript_dom.ts'

/** So many words are drawn in one task; the first share fills the view. */
const WORDS_PER_TASK = 1500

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
  /** The end of a long transcript, while it is still being drawn. */
  private undrawn: readonly Block[] = []
  private timer: ReturnType<typeof setTimeout> | undefined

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

  /** All blocks with their elements; what was still undrawn is drawn now. */
  shown(): readonly ShownBlock[] {
    this.drawRest()
    return this.drawn()
  }

  blocks(): Block[] {
    return [...this.drawn().map(({ block }) => block), ...this.undrawn]
  }

  drawRest(): void {
    if (this.undrawn.length > 0) this.drawNext(Infinity)
  }

  /** Shows another transcript, which is no edit. */
  load(blocks: readonly Block[]): void {
    this.flush()
    this.container.replaceChildren()
    this.observer.takeRecords()
    this.undrawn = blocks
    this.drawNext(WORDS_PER_TASK)
  }

  /**
   * Goes to another state of this transcript. Blocks that both states share keep their elements, and so does an edited
   * paragraph: the browser lays out a new one twice.
   */
  restore(blocks: readonly Block[]): void {
    const wanted = new Set(blocks)
    const shown = this.shown()
    const kept = new Map(shown.flatMap(({ block, element }) => (wanted.has(block) ? [[block, element]] : [])))
    if (shown.length === blocks.length)
      shown.forEach(({ block, element }, index) => {
        const next = blocks[index]
        if (!next || next === block || wanted.has(block) || kept.has(next) || !rewordParagraph(element, block, next))
          return
        this.known.set(element, next)
        kept.set(next, element)
      })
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
    clearTimeout(this.timer)
    this.undrawn = []
    this.observer.disconnect()
    this.container.replaceChildren()
    this.current = []
  }

  private drawn(): readonly ShownBlock[] {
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

  private drawNext(maxWords: number): void {
    clearTimeout(this.timer)
    this.flush()
    const fragment = new DocumentFragment()
    let [count, words] = [0, 0]
    for (const block of this.undrawn) {
      if (words >= maxWords) break
      fragment.append(this.draw(block))
      count += 1
      words += block.kind === 'paragraph' ? block.words.length : 1
    }
    this.container.append(fragment)
    this.observer.takeRecords()
    this.current = null
    this.undrawn = this.undrawn.slice(count)
    if (this.undrawn.length > 0) this.timer = setTimeout(() => this.drawNext(WORDS_PER_TASK))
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
