import type { Block } from './blocks.ts'
import { type Cursor, placeCursor, readCursor } from './cursor.ts'
import type { TranscriptEditor } from './transcript_editor.ts'

const MAX_SNAPSHOTS = 50
const BURST_PAUSE_MS = 500

/** Snapshots share the blocks that did not change between them. */
interface UndoSnapshot {
  readonly blocks: readonly Block[]
  readonly cursor: Cursor | undefined
}

export class TranscriptUndoManager {
  private readonly editor: TranscriptEditor
  private past: UndoSnapshot[] = []
  private future: UndoSnapshot[] = []
  /** What the last undo or redo showed. Once the text differs from it, there is nothing to redo. */
  private restored: UndoSnapshot | undefined
  private lastInputAt = -Infinity

  constructor(editor: TranscriptEditor) {
    this.editor = editor
  }

  /** Call before a change that is an undo step of its own. */
  saveState(): void {
    const now = this.snapshot()
    if (isSameText(this.past.at(-1), now)) this.past.pop()
    this.past = [...this.past, now].slice(1 - MAX_SNAPSHOTS)
    this.lastInputAt = -Infinity
  }

  /** Call before each key's change: keys that follow each other quickly are one undo step. */
  saveStateDelay(): void {
    if (performance.now() - this.lastInputAt >= BURST_PAUSE_MS) this.saveState()
    this.lastInputAt = performance.now()
  }

  undo(): void {
    const now = this.snapshot()
    if (!isSameText(this.restored, now)) this.future = []
    while (isSameText(this.past.at(-1), now)) this.past.pop()
    this.move(now, this.past, this.future)
  }

  redo(): void {
    const now = this.snapshot()
    if (!isSameText(this.restored, now)) this.future = []
    if (this.future.length > 0 && isSameText(this.past.at(-1), now)) this.past.pop()
    this.move(now, this.future, this.past)
  }

  clear(): void {
    this.past = []
    this.future = []
    this.restored = undefined
    this.lastInputAt = -Infinity
  }

  private move(now: UndoSnapshot, from: UndoSnapshot[], to: UndoSnapshot[]): void {
    const target = this.editor.editable ? from.pop() : undefined
    this.lastInputAt = -Infinity
    this.editor.highlights.clearHighlight()
    if (!target) return
    to.push(now)
    this.restored = target
    this.applyState(target, now)
  }

  private snapshot(): UndoSnapshot {
    const { container, focused, view } = this.editor
    return { blocks: view.blocks(), cursor: focused ? readCursor(container) : undefined }
  }

  private applyState({ blocks, cursor }: UndoSnapshot, left: UndoSnapshot): void {
    const { container, view } = this.editor
    view.restore(blocks)
    container.focus({ preventScroll: true })
    if (!placeCursor(container, cursor)) {
      // Without a caret, as after a replacement, the view goes to the first block that changed.
      const changed = container.children[blocks.findIndex((block, index) => block !== left.blocks[index])]
      getSelection()?.collapse(changed ?? container, changed ? 0 : container.childNodes.length)
    }
    this.editor.revealCaret()
  }
}

const isSameText = (a: UndoSnapshot | undefined, b: UndoSnapshot): boolean =>
  a?.blocks.length === b.blocks.length && a.blocks.every((block, index) => block === b.blocks[index])
