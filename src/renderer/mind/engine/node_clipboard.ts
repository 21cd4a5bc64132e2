/*
 * Turns the selected nodes into trees for the clipboard, and what is found there back into nodes.
 * Copying ends in startWrite, which keeps the running write in `written`; read waits for that
 * promise, so a paste straight after a copy finds the new content. Target nodes are collected
 * before the wait and filtered again after it, by insert and pastePicture. The changes to the map
 * itself run as its commands.
 */
import {
  clipboardContent,
  indentedTextToTrees,
  levelsToTree,
  parseNodeData,
  splitLines,
  writeNodeData,
} from '../data/clipboard_text.ts'
import { mapMarkdownToTrees } from '../data/markdown.ts'
import { deepCopy, type MindMapNode } from '../data/mind_map_node.ts'
import type { DrawnNode } from './drawn_node.ts'
import type { MindMap } from './mind_map.ts'
import { MindMapErrorTypes, MindMapOptions } from './options.ts'
import {
  type ClipboardReading,
  loadPastedPicture,
  readClipboardText,
  type SystemClipboard,
  writeClipboard,
} from './system_clipboard.ts'
import { topmostNodes } from './tree_edits.ts'

type Nodes = readonly DrawnNode[]

/** Of a text that a map has written. */
const ownTrees = (text: string): MindMapNode[] | undefined => parseNodeData(text) ?? mapMarkdownToTrees(text)

/**
 * Copy, cut, paste and duplicate. The `elc` operations go through the system clipboard, as the desktop does; `copy` and
 * `paste` also keep the nodes in the engine, since the notebook's page may have no clipboard.
 */
export class NodeClipboard {
  private readonly mindMap: MindMap
  /** Whether the last write arrived; a paste waits for it. */
  private written = Promise.resolve(true)
  /**
   * Replaced by a new array on each successful copy, so comparing it by identity with
   * lastBeingCopyData shows whether a copy was made since the last paste.
   */
  private beingCopyData: MindMapNode[] | undefined
  private lastBeingCopyData: MindMapNode[] | undefined
  /** What the last `paste` found on the system clipboard. */
  private lastReading = ''
  /**
   * Kept between pastes: when neither source has changed, the next paste uses the same one again.
   */
  private currentBeingPasteType: 'CLIP_BOARD' | 'CANVAS' = 'CLIP_BOARD'

  constructor(mindMap: MindMap) {
    this.mindMap = mindMap
    const { command, keyCommand, opt } = mindMap
    const isDesktop = opt.deviceType === 'electron'
    command.add('CUT_NODE', (done) => this.cutNode(done))
    command.add('PASTE_NODE', (trees, asSiblings) => this.insert(this.targets(), trees, asSiblings))
    keyCommand.addShortcut('Control+c', () => (isDesktop ? void this.elcCopy() : this.copy()))
    keyCommand.addShortcut('Control+v', () => void (isDesktop ? this.elcPaste() : this.paste()))
    // Cutting does not fill beingCopyData, so what was cut comes back through the system clipboard
    // on every device.
    keyCommand.addShortcut('Control+x', () => this.cut())
    keyCommand.addShortcut('Control+d', () => void this.duplicate())
  }

  /** A selected node takes all its children along, unless some of them are selected: then only those. */
  elcCopy(): Promise<boolean> {
    const { renderer } = this.mindMap
    renderer.textEdit.hideEditTextBox()
    const selected = new Set(renderer.activeNodeList.filter((node) => !node.isGeneralization))
    const treeOf = (node: DrawnNode): MindMapNode => {
      const chosen = node.children.filter((child) => selected.has(child))
      // With A and its child B selected but not its child C, A is copied with B alone, while B,
      // having no selected child, brings its whole subtree.
      return chosen.length ? { data: node.data, children: chosen.map(treeOf) } : node.nodeData
    }
    // Filtering renderer.nodes, not the selection, gives the copies the order of that list,
    // whatever order the nodes were selected in.
    const tops = renderer.nodes.filter((node) => selected.has(node) && !(node.parent && selected.has(node.parent)))
    return this.write(tops.map(treeOf))
  }

  cut(): void {
    // The callback runs after the removal and gets just the nodes that were taken out; if there
    // were none, write leaves the clipboard as it is.
    this.mindMap.execCommand('CUT_NODE', (removed) => void this.write(removed.map((node) => node.nodeData)))
  }

  /**
   * The default for `targets` is evaluated at the call, before the clipboard is awaited, so a
   * selection changed meanwhile does not redirect the paste.
   */
  async elcPaste(asSiblings = false, targets = this.targets()): Promise<void> {
    if (!targets.length) return
    const { nodes, plainText } = await this.read()
    this.insert(targets, nodes ?? ownTrees(plainText) ?? indentedTextToTrees(plainText), asSiblings)
  }

  /** The copies follow the last selected node; the clipboard is left empty. */
  async duplicate(): Promise<void> {
    const last = this.targets().at(-1)
    // A failed write stops here; otherwise the paste below would insert whatever the clipboard
    // held before.
    if (!last || last.isRoot || !(await this.elcCopy())) return
    await this.elcPaste(true, [last])
    await this.system.writeText('').catch((error: unknown) => console.warn('Failed to clear clipboard:', error))
  }

  copy(): void {
    const { renderer } = this.mindMap
    renderer.textEdit.hideEditTextBox()
    // The deep copy freezes the nodes as they are now, so later edits do not alter what a paste
    // inserts.
    const trees = topmostNodes(renderer.activeNodeList, renderer.nodes).map((node) => deepCopy(node.nodeData))
    if (!trees.length) return
    this.beingCopyData = trees
    this.startWrite(() => this.system.writeText(writeNodeData(trees)))
  }

  /** From the source that changed last; a new copy in the engine wins over the system clipboard. */
  async paste(asSiblings = false): Promise<void> {
    const targets = this.targets()
    if (!targets.length) return
    const { plainText, picture, nodes } = await this.read()
    const reading = `${picture?.size ?? 0} ${plainText}`
    // Copy in the engine, then paste: the text is new, but the next check sees a new array and
    // chooses CANVAS. Paste again and nothing has changed, so CANVAS stays. Once another program
    // copies "abc", the reading becomes "0 abc" and CLIP_BOARD takes over. An empty reading does
    // not switch the source.
    if (reading !== this.lastReading && (plainText || picture)) this.currentBeingPasteType = 'CLIP_BOARD'
    if (this.beingCopyData !== this.lastBeingCopyData) this.currentBeingPasteType = 'CANVAS'
    this.lastReading = reading
    this.lastBeingCopyData = this.beingCopyData
    if (this.currentBeingPasteType === 'CANVAS') return this.insert(targets, this.beingCopyData ?? [], asSiblings)
    if (picture && !plainText) return this.pastePicture(targets, picture)
    // Blank lines are dropped and every line gets level 0, so here, unlike in elcPaste,
    // indentation does not set the depth.
    const lines = splitLines(plainText).flatMap((text) => (text ? [{ level: 0, text }] : []))
    this.insert(targets, nodes ?? ownTrees(plainText) ?? levelsToTree(lines))
  }

  private get system(): SystemClipboard {
    return this.mindMap.opt.clipboard ?? navigator.clipboard
  }

  private cutNode(done?: (removed: Nodes) => void): void {
    // Taken before CLEAR_ACTIVE_NODE empties the selection that targets reads. The root is never
    // cut.
    const removed = this.targets().filter((node) => !node.isRoot)
    if (removed.length) this.mindMap.execCommand('REMOVE_NODE', removed)
    this.mindMap.execCommand('CLEAR_ACTIVE_NODE')
    done?.(removed)
  }

  /** The selected nodes that may be changed. */
  private targets(): DrawnNode[] {
    const { renderer, opt } = this.mindMap
    renderer.textEdit.hideEditTextBox()
    return opt.readonly ? [] : topmostNodes(renderer.activeNodeList, renderer.nodes)
  }

  /** While the clipboard was read, the nodes may have gone, or the whole map. */
  private stillShown(nodes: Nodes): Nodes {
    // Compared by identity, since another map may hold a different node under the same uid.
    return nodes.filter((node) => this.mindMap.renderer.findNodeByUid(node.uid) === node)
  }

  private insert(targets: Nodes, trees: readonly MindMapNode[], asSiblings = false): void {
    const { renderer, view } = this.mindMap
    const at = this.stillShown(targets)
    if (!at.length || !trees.length) return
    this.mindMap.execCommand(asSiblings ? 'INSERT_MULTI_NODE' : 'INSERT_MULTI_CHILD_NODE', at, trees)
    // Read after the command, so the view moves to what the insertion left selected.
    if (renderer.activeNodeList[0]) view.reveal(renderer.activeNodeList[0])
  }

  private async pastePicture(targets: Nodes, picture: Blob): Promise<void> {
    try {
      const image = { ...(await loadPastedPicture(picture)), title: '' }
      // The filter runs after the picture has loaded, as nodes may also go during that wait.
      for (const node of this.stillShown(targets)) this.mindMap.execCommand('SET_NODE_IMAGE', node, image)
    } catch (error) {
      MindMapOptions.errorHandler(MindMapErrorTypes.LOAD_CLIPBOARD_IMAGE_ERROR, error)
    }
  }

  private async write(trees: readonly MindMapNode[]): Promise<boolean> {
    if (!trees.length) return false
    this.startWrite(() => writeClipboard(this.system, clipboardContent(trees)))
    return this.written
  }

  private startWrite(write: () => Promise<void>): void {
    // Calling `write` inside the executor turns an immediate throw, as when the page has no
    // navigator.clipboard, into a rejection. Both outcomes become a boolean, so waiting for
    // `written` never throws.
    this.written = new Promise<void>((resolve) => resolve(write())).then(
      () => true,
      (error: unknown) => {
        console.warn('[mind_map] the clipboard was not written', error)
        return false
      },
    )
  }

  private async read(): Promise<ClipboardReading> {
    await this.written
    try {
      return await readClipboardText(this.system)
    } catch (error) {
      // A failed read is reported and then counts as an empty clipboard, so paste can still insert
      // what the engine keeps.
      MindMapOptions.errorHandler(MindMapErrorTypes.READ_CLIPBOARD_ERROR, error)
      return { plainText: '' }
    }
  }
}
