import { isRecord } from '../../../base/is_record.ts'
import { createNodeRecord, type MindMapNode } from '../data/mind_map_node.ts'
import { limitChange, MAX_NODE_TEXT_LENGTH } from '../data/text_limit.ts'
import type { HistoryEntry } from '../engine/command_registry.ts'
import { isComposingKey } from '../engine/key_command.ts'
import type { MindMap } from '../engine/mind_map.ts'
import * as edits from './outline_edits.ts'
import { type OutlineRange, OutlineRenderer } from './outline_renderer.ts'
import { isOutlineText, parsePastedOutline, serializeOutlineItems } from './outline_text.ts'

type Selected =
  | { readonly kind: 'text'; readonly item: edits.Item; readonly from: number; readonly to: number }
  | { readonly kind: 'items'; readonly items: readonly edits.Item[] }

/**
 * The outline's editor. The browser only moves the caret and composes; every other input is cancelled, made in the
 * map's live tree, and drawn from there, so the two cannot differ.
 */
export class OutlineView {
  readonly renderer = new OutlineRenderer()
  private readonly mindMap: MindMap
  private readonly life = new AbortController()
  /** The item, or the title, in which an input method is composing. */
  private composingUid: string | undefined
  private isCtrlShiftV = false

  constructor(mindMap: MindMap) {
    this.mindMap = mindMap
    const { main, title, content } = this.renderer
    const isReadonly = !!mindMap.opt.readonly
    Object.assign(title, { readOnly: isReadonly, maxLength: MAX_NODE_TEXT_LENGTH })
    content.contentEditable = isReadonly ? 'false' : 'plaintext-only'
    this.reload()
    mindMap.el.after(main)
    if (!isReadonly) this.bind()
  }

  reload(): void {
    this.composingUid = undefined
    this.renderer.loadData(this.root)
  }

  /** The tree has changed elsewhere; whoever writes here goes on. */
  update(): void {
    const range = this.renderer.getRangeInfo()
    this.reload()
    if (range) this.renderer.applyRangeInfo(range)
  }

  remove(): void {
    this.commit()
    this.life.abort()
    this.renderer.main.remove()
  }

  /** Leaving the field makes the input method hand over its word. */
  commit(): void {
    const { activeElement: field } = document
    if (this.composingUid === undefined || !(field instanceof HTMLElement)) return
    field.blur()
    this.endComposition()
  }

  undo(): void {
    this.restore(this.mindMap.command.backOutline())
  }

  redo(): void {
    this.restore(this.mindMap.command.forwardOutline())
  }

  private get root(): MindMapNode | undefined {
    return this.mindMap.renderer.renderTree
  }

  private bind(): void {
    const { main, title, content } = this.renderer
    const options = { signal: this.life.signal }
    document.addEventListener('selectionchange', () => this.onSelectionChange(), options)
    main.addEventListener('keydown', (event) => this.onKeyDown(event), options)
    main.addEventListener('compositionstart', () => this.startComposition(), options)
    main.addEventListener('compositionend', () => this.endComposition(), options)
    title.addEventListener('input', () => this.composingUid === undefined && this.updateRootText(), options)
    content.addEventListener('focus', () => !this.root?.children?.length && this.insertFirstItem(), options)
    content.addEventListener('mousedown', (event) => this.onMousedown(event), options)
    content.addEventListener('dblclick', () => this.onDoubleClick(), options)
    content.addEventListener('beforeinput', (event) => this.onBeforeInput(event), options)
    for (const name of ['copy', 'cut', 'paste'] as const)
      content.addEventListener(name, (event) => this.onClipboard(event), options)
    for (const name of ['dragstart', 'dragover', 'drop'])
      content.addEventListener(name, (event) => event.preventDefault(), options)
  }

  private selected(): Selected | undefined {
    const range = this.renderer.getRangeInfo()
    if (!range || !this.root) return undefined
    const { start, end } = range
    const items = edits.branchesBetween(edits.listItems(this.root), start.uid, end.uid)
    const [item] = items
    if (!item) return undefined
    if (start.uid !== end.uid) return { kind: 'items', items }
    return { kind: 'text', item, from: Math.min(start.offset, end.offset), to: Math.max(start.offset, end.offset) }
  }

  /** Draws and records a change of the tree, or of one text only. Without a place for the caret there was none. */
  private finish(place: edits.Caret | OutlineRange | undefined, onlyTextOf?: MindMapNode): void {
    if (!place || !this.root) return
    const range = 'uid' in place ? { start: place, end: place } : place
    if (onlyTextOf) this.renderer.loadText(onlyTextOf)
    else this.renderer.loadData(this.root)
    this.renderer.applyRangeInfo(range)
    this.mindMap.command.addHistory('', range)
  }

  private restore(entry: HistoryEntry | undefined): void {
    if (!entry) return
    const before = this.renderer.getRangeInfo()
    this.mindMap.renderer.restore(entry.data)
    this.reload()
    this.renderer.applyRangeInfo(isOutlineRange(entry.range) ? entry.range : before)
  }

  private onSelectionChange(): void {
    const range = this.renderer.getRangeInfo()
    const selected = range?.start.uid === range?.end.uid ? undefined : this.selected()
    this.renderer.markItems(selected?.kind === 'items' ? selected.items.map(({ node }) => node.data.uid ?? '') : [])
  }

  /** The browser's triple click reaches into the next item, which Backspace would then remove as well. */
  private onMousedown(event: MouseEvent): void {
    const text = event.target instanceof Element && event.target.closest('.outline-node')?.firstElementChild
    if (event.detail < 3 || !text) return
    event.preventDefault()
    getSelection()?.selectAllChildren(text)
  }

  /** Behind a text the browser selects the line break, which also reaches into the next item. */
  private onDoubleClick(): void {
    const selection = getSelection()
    if (this.selected()?.kind === 'items' && !selection?.toString().trim()) selection?.collapseToStart()
  }

  private onKeyDown(event: KeyboardEvent): void {
    if (isComposingKey(event)) return
    const isControl = event.ctrlKey || event.metaKey
    this.isCtrlShiftV = isControl && event.shiftKey && event.key.toLowerCase() === 'v'
    const action = this.actionFor(event, isControl)
    if (!action) return
    event.preventDefault()
    event.stopPropagation()
    action()
  }

  private actionFor({ key, shiftKey, target }: KeyboardEvent, isControl: boolean): (() => void) | undefined {
    if (isControl && key.toLowerCase() === 'z') return () => (shiftKey ? this.redo() : this.undo())
    if (isControl && key.toLowerCase() === 'y') return () => this.redo()
    if (target === this.renderer.title) return key === 'Enter' ? () => this.insertFirstItem() : undefined
    const isQuick = isControl && shiftKey
    if (key === 'Enter') return () => this.enter()
    if (key === 'Backspace') return () => this.delete(isQuick ? edits.dissolveItem : edits.deleteBackward, isQuick)
    if (key === 'Delete') return () => this.delete(edits.deleteForward)
    if (key === 'Tab') return () => this.moveItem(shiftKey ? edits.moveItemLeft : edits.moveItemRight)
    if (isQuick && key === 'ArrowUp') return () => this.moveItem((item) => edits.moveItemBy(item, -1))
    if (isQuick && key === 'ArrowDown') return () => this.moveItem((item) => edits.moveItemBy(item, 1))
    return undefined
  }

  private insertFirstItem(): void {
    if (this.root) this.finish(edits.insertTrees(this.root, 0, [createNodeRecord()]))
  }

  private enter(): void {
    const selected = this.selected()
    if (selected?.kind === 'text') this.finish(edits.splitItem(selected.item, selected.from, selected.to))
  }

  /** Removes what is selected; `atCaret` acts when nothing is, or always within one item if `takesItem`. */
  private delete(atCaret?: (item: edits.Item, offset: number) => edits.Caret | undefined, takesItem = false): void {
    const selected = this.selected()
    if (!selected) return
    if (selected.kind === 'items') return this.finish(edits.deleteItems(selected.items))
    const { item, from, to } = selected
    this.finish(from === to || takesItem ? atCaret?.(item, from) : edits.replaceText(item.node, from, to, ''))
  }

  private moveItem(move: (item: edits.Item) => boolean): void {
    const [selected, range] = [this.selected(), this.renderer.getRangeInfo()]
    if (selected?.kind === 'text' && move(selected.item)) this.finish(range)
  }

  /** Typing never replaces a selection of several items. */
  private onBeforeInput(event: InputEvent): void {
    if (!event.cancelable) return
    event.preventDefault()
    const selected = this.selected()
    if (selected?.kind !== 'text' || event.inputType !== 'insertText') return
    const { item, from, to } = selected
    this.finish(edits.replaceText(item.node, from, to, event.data ?? ''), item.node)
  }

  private startComposition(): void {
    // A composition cannot be cancelled, and would replace the selected items.
    if (this.selected()?.kind === 'items') getSelection()?.collapseToEnd()
    this.composingUid = this.renderer.getRangeInfo()?.end.uid
  }

  private endComposition(): void {
    const uid = this.composingUid
    this.composingUid = undefined
    if (uid === undefined || !this.root) return
    if (uid === this.root.data.uid) return this.updateRootText()
    const node = edits.listItems(this.root).find((item) => item.node.data.uid === uid)?.node
    const composed = this.renderer.shownText(uid)
    if (!node || composed === undefined) return
    const offset = this.renderer.getRangeInfo()?.end.offset ?? composed.length
    const { text, caret } = limitChange(edits.getNodeText(node), composed, offset)
    edits.setNodeText(node, text)
    const place = edits.caretIn(node, caret)
    if (document.activeElement === this.renderer.content) return this.finish(place)
    this.renderer.loadData(this.root)
    this.mindMap.command.addHistory('', { start: place, end: place })
  }

  private updateRootText(): void {
    if (!this.root) return
    edits.setNodeText(this.root, this.renderer.title.value)
    this.mindMap.command.addHistory('', this.renderer.getRangeInfo())
  }

  private onClipboard(event: ClipboardEvent): void {
    event.preventDefault()
    event.stopPropagation()
    const [selected, data] = [this.selected(), event.clipboardData]
    if (!selected || !data) return
    if (event.type === 'paste') return this.finish(this.paste(selected, data.getData('text/plain')))
    const text =
      selected.kind === 'text'
        ? edits.getNodeText(selected.item.node).slice(selected.from, selected.to)
        : serializeOutlineItems(selected.items.map(({ node }) => node))
    if (text) data.setData('text/plain', text)
    if (event.type === 'cut') this.delete()
  }

  private paste(selected: Selected, text: string): edits.Caret | undefined {
    const asSiblings = this.isCtrlShiftV
    this.isCtrlShiftV = false
    if (selected.kind === 'text')
      return isOutlineText(text)
        ? edits.pasteItem(selected.item, parsePastedOutline(text))
        : edits.replaceText(selected.item.node, selected.from, selected.to, text.replace(/\r?\n$/, ''))
    const [anchor] = selected.items
    if (!anchor) return undefined
    const trees = parsePastedOutline(text)
    return asSiblings
      ? edits.insertTrees(anchor.parent, anchor.index + 1, trees)
      : edits.insertTrees(anchor.node, Infinity, trees)
  }
}

function isOutlineRange(range: unknown): range is OutlineRange {
  return isRecord(range) && isRecord(range.start) && isRecord(range.end)
}
