import { parseNodeData } from '../data/clipboard_text.ts'
import { getNodeDisplayText, type MindMapNode, type NodeData } from '../data/mind_map_node.ts'
import { uidMap } from '../data/snapshots.ts'
import { limitChange } from '../data/text_limit.ts'
import type { DrawnNode } from './drawn_node.ts'
import { caretOffset, insertPlainTextAtSelection, placeCaret, readBoxText, writeBoxText } from './edit_box.ts'
import { isComposingKey } from './key_command.ts'
import type { MindMap } from './mind_map.ts'
import { MindMapOptions } from './options.ts'
import { fieldsAfterEdit, writeFields } from './text_commit.ts'
import { LINE_HEIGHT } from './theme.ts'

/** However far the map is zoomed out, the text being typed can be read. */
const MIN_BOX_SCALE = 0.3

/**
 * Edits a node's text in a box that lies over it. The selected node has the box already, unseen and with its text
 * selected: an input method needs a focused field before the first key, and the first change shows the box.
 * The tree changes only when the box closes.
 */
export class InlineTextEditor {
  readonly textEditNode = document.createElement('div')
  currentNode: DrawnNode | undefined
  private readonly mindMap: MindMap
  private isVisible = false
  private isComposing = false
  /** The focus that a closing box hands to the container must not open it again. */
  private isClosing = false
  private openedText = ''
  /** The last text within the length limit. */
  private acceptedText = ''

  constructor(mindMap: MindMap) {
    this.mindMap = mindMap
    this.createBox()
    const commit = () => this.hideEditTextBox()
    // Moving the view must not cut a word that is being composed.
    const commitUnlessComposing = () => !this.isComposing && commit()
    for (const name of ['svg_mousedown', 'expand_btn_click', 'before_node_active', 'save_edit_status'] as const)
      mindMap.on(name, commit)
    for (const name of ['scale', 'mousewheel'] as const) mindMap.on(name, commitUnlessComposing)
    for (const name of ['node_tree_render_end', 'view_data_change'] as const)
      mindMap.on(name, () => this.updateTextPosition())
    mindMap.on('body_mousedown', commit)
    mindMap.on('node_active', () => this.followSelection())
    mindMap.on('node_dblclick', (node) => this.show(node))
    mindMap.el.addEventListener('focus', () => this.followSelection(), { signal: mindMap.signal })
  }

  /** True for the unseen box too. */
  isShowTextEdit(): boolean {
    return !!this.currentNode
  }

  /** The box is seen, and the keys are the text's. */
  isEditing(): boolean {
    return this.isVisible
  }

  getEditText(): string {
    return readBoxText(this.textEditNode)
  }

  /** A text was changed and its box is still open, so the tree does not have it yet. */
  hasUncommittedText(): boolean {
    return !!this.uncommittedFields()
  }

  /** Writes the text into a copy of the tree, as far as it is typed; a word that is being composed is not. */
  writeUncommittedText(copy: MindMapNode): void {
    const fields = this.uncommittedFields()
    if (this.currentNode && fields) writeFields(this.currentNode, fields, ({ uid }) => uidMap(copy).get(uid)?.data)
  }

  /** Opens the box visibly, with the caret at that place or behind the text. */
  show(node: DrawnNode, caret?: number): void {
    if (this.mindMap.opt.readonly) return
    if (node !== this.mindMap.renderer.onlyActiveNode) this.mindMap.renderer.select([node])
    if (this.currentNode !== node) this.open(node)
    this.textEditNode.focus({ preventScroll: true })
    if (!this.isVisible) placeCaret(this.textEditNode, caret ?? this.openedText.length)
    this.reveal()
  }

  /** Shows a text that is being written elsewhere, and gives the box that it stands in. The keyboard stays where it is. */
  showDraft(node: DrawnNode, text: string): HTMLElement {
    if (!text && this.isVisible) this.clearTextEditNode()
    if (this.currentNode !== node) this.layOver(node)
    if (text) {
      writeBoxText(this.textEditNode, text)
      this.reveal()
    } else this.mindMap.render()
    return this.textEditNode
  }

  /** Commits the text. While the map has the keyboard, the node stays ready for typing. */
  hideEditTextBox(): void {
    const node = this.currentNode
    if (!node || !this.isVisible) return
    // Leaving the field makes the input method hand over its word.
    if (this.isComposing) this.mindMap.el.focus({ preventScroll: true })
    const text = this.getEditText()
    const fields = text === this.openedText ? undefined : fieldsAfterEdit(node, text)
    const { image, imageSize } = node.data
    if (fields && image && node.isShowImage())
      node._lastImageData = { width: imageSize?.width ?? 0, height: imageSize?.height ?? 0, baseUrl: image }
    this.clearTextEditNode()
    if (fields) this.mindMap.execCommand('SET_NODE_DATA', node, fields)
    else this.mindMap.render()
    this.mindMap.emit('hide_text_edit', this.textEditNode, this.mindMap.renderer.activeNodeList, node)
    this.followSelection()
  }

  /** Closes the box without writing anything. */
  clearTextEditNode(): void {
    const box = this.textEditNode
    const hadFocus = document.activeElement === box
    if (this.currentNode && this.isVisible)
      Object.assign(this.currentNode, { draftText: undefined, content: undefined })
    this.currentNode = undefined
    this.isVisible = this.isComposing = false
    this.isClosing = true
    if (hadFocus) this.mindMap.el.focus({ preventScroll: true })
    this.isClosing = false
    box.style.display = 'none'
    box.replaceChildren()
  }

  /** Lays the box over its node, and keeps the unseen one true to the node's text. */
  updateTextPosition(): void {
    const node = this.currentNode
    if (!node?.content) return
    const { renderer, view, opt } = this.mindMap
    const isStale = renderer.findNodeByUid(node.uid) !== node || getNodeDisplayText(node.data) !== this.openedText
    if (isStale && !this.isVisible) return this.followSelection()
    const { style } = node.content.source
    const anchor = node.content.text ?? { left: 0, top: 0, width: node.width, height: node.height }
    const { left, top } = view.toScreen({ ...anchor, left: node.left + anchor.left, top: node.top + anchor.top })
    const scale = Math.max(view.scale, MIN_BOX_SCALE)
    this.textEditNode.className = `qtx-node-edit-wrap qtx-level-${node.level}`
    this.textEditNode.dir = opt.isUseLeft ? 'rtl' : 'ltr'
    Object.assign(this.textEditNode.style, {
      display: 'block',
      left: `${left}px`,
      top: `${top}px`,
      minWidth: `${Math.max(2, anchor.width * scale)}px`,
      maxWidth: `${(MindMapOptions.textAutoWrapWidth - style.fontSize) * scale}px`,
      font: `${style.fontWeight} ${style.fontSize * scale}px/${LINE_HEIGHT} ${style.fontFamily}`,
      opacity: this.isVisible ? '1' : '0',
      zIndex: this.isVisible ? String(MindMapOptions.nodeTextEditZIndex) : '-1',
      pointerEvents: this.isVisible ? 'auto' : 'none',
    })
  }

  private uncommittedFields(): NodeData | undefined {
    const node = this.currentNode
    const isChanged = this.isVisible && this.acceptedText !== this.openedText
    return node && isChanged ? fieldsAfterEdit(node, this.acceptedText) : undefined
  }

  /** Puts the unseen box on the one selected node, while the map has the keyboard. */
  private followSelection(): void {
    if (this.isVisible || this.isClosing) return
    const { renderer, opt, el } = this.mindMap
    const node = renderer.onlyActiveNode
    if (node && !opt.readonly && el.contains(document.activeElement)) this.open(node)
    else if (this.currentNode) this.clearTextEditNode()
  }

  private open(node: DrawnNode): void {
    this.layOver(node)
    this.textEditNode.focus({ preventScroll: true })
    getSelection()?.selectAllChildren(this.textEditNode)
  }

  private layOver(node: DrawnNode): void {
    this.currentNode = node
    this.openedText = this.acceptedText = getNodeDisplayText(node.data)
    writeBoxText(this.textEditNode, this.openedText)
    this.updateTextPosition()
  }

  /** Shows the box; its node grows with the text. */
  private reveal(): void {
    const node = this.currentNode
    if (!node) return
    if (!this.isVisible) node.content = undefined
    this.isVisible = true
    node.draftText = this.getEditText()
    this.mindMap.emit('before_show_text_edit')
    this.mindMap.render()
    this.mindMap.view.reveal(node)
  }

  private onInput(): void {
    const [node, box] = [this.currentNode, this.textEditNode]
    if (!node) return
    if (!this.isComposing) {
      const typed = this.getEditText()
      const { text, caret } = limitChange(this.acceptedText, typed, caretOffset(box))
      this.acceptedText = text
      if (text !== typed) {
        writeBoxText(box, text)
        placeCaret(box, caret)
      }
    }
    this.reveal()
    this.mindMap.emit('node_text_edit_change', { node, text: this.getEditText() })
  }

  /** Keys that are not stopped here go on to the map's shortcuts. */
  private onKeydown(event: KeyboardEvent): void {
    if (isComposingKey(event)) return event.stopPropagation()
    const { keyCommand } = this.mindMap
    const isLineBreak =
      event.key === 'Enter' && keyCommand.hasCombinationKey(event) && (this.isVisible || !event.shiftKey)
    if (isLineBreak) {
      if (!this.isVisible) placeCaret(this.textEditNode, this.openedText.length)
      document.execCommand('insertLineBreak')
    } else if (!this.isVisible) {
      // Space grabs the canvas; typed, it would replace the text.
      if (event.key === ' ') event.preventDefault()
      return
    } else if (['Enter', 'Escape', 'Tab'].includes(event.key)) this.hideEditTextBox()
    else return
    event.preventDefault()
    if (event.key !== 'Tab') event.stopPropagation()
  }

  private onPaste(event: ClipboardEvent): void {
    const text = firstNodeText(event.clipboardData?.getData('text') ?? '')
    if (!text) return event.preventDefault()
    insertPlainTextAtSelection(event, text)
    this.onInput()
  }

  private onComposition(isComposing: boolean): void {
    this.isComposing = isComposing
    if (!isComposing) this.onInput()
  }

  private createBox(): void {
    const box = this.textEditNode
    Object.assign(box, { contentEditable: 'plaintext-only', tabIndex: -1, spellcheck: false })
    box.style.display = 'none'
    box.addEventListener('keydown', (event) => this.onKeydown(event))
    box.addEventListener('input', () => this.onInput())
    box.addEventListener('paste', (event) => this.onPaste(event))
    box.addEventListener('compositionstart', () => this.onComposition(true))
    box.addEventListener('compositionend', () => this.onComposition(false))
    for (const name of ['mousedown', 'click', 'dblclick'])
      box.addEventListener(name, (event) => event.stopPropagation())
    this.mindMap.el.append(box)
  }
}

/** Of copied nodes the first one's text; any other text as it is. */
function firstNodeText(text: string): string {
  const nodes = parseNodeData(text)
  return nodes ? (nodes[0]?.data.text ?? '') : text
}
