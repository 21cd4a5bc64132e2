/*
 * Keeps one node object for each uid that is on show, and rebuilds that set whenever the tree, its
 * folding or the fonts change. A full pass matches node objects to records, measures them, places
 * them and takes their bounds; painting and an event follow when the pass came through render.
 * Selection lives twice, as a flag in the records and as an ordered list here, and both are
 * changed together. A mere change of selection repaints without placing anything anew.
 */
import { generalizationText } from '../data/generalization.ts'
import { ensureUniqueUids, type MindMapNode, walkTree } from '../data/mind_map_node.ts'
import { DrawnNode } from './drawn_node.ts'
import { FloatButtonBar } from './float_button_bar.ts'
import { type Box, boundingBox, boxesMeet, type Point } from './geometry.ts'
import { InlineTextEditor } from './inline_text_editor.ts'
import { layOut } from './layout.ts'
import type { MindMap } from './mind_map.ts'
import { NodeClipboard } from './node_clipboard.ts'
import { Painter } from './painter.ts'
import { TextMeasure } from './text_measure.ts'

/** Holds the live tree and the selection, and turns them into placed nodes. Rendering is synchronous. */
export class Renderer {
  readonly mindMap: MindMap
  readonly painter: Painter
  readonly textEdit: InlineTextEditor
  readonly clipboard: NodeClipboard
  readonly floatBtn: FloatButtonBar
  renderTree: MindMapNode | undefined
  /** All that are not folded away, in the tree's order. */
  nodes: readonly DrawnNode[] = []
  /** In the order in which they were selected. */
  activeNodeList: readonly DrawnNode[] = []
  /** Around all nodes, in the units of the drawing. */
  bounds: Box | undefined
  /**
   * Drives reuse: a uid found here keeps its node object through the next pass. Summaries are
   * entered too, under a uid made from their branch's.
   */
  private byUid = new Map<string, DrawnNode>()
  private measure = new TextMeasure()
  private hasNewFonts = false

  constructor(mindMap: MindMap) {
    this.mindMap = mindMap
    this.painter = new Painter(mindMap)
    this.textEdit = new InlineTextEditor(mindMap)
    this.clipboard = new NodeClipboard(mindMap)
    this.floatBtn = new FloatButtonBar(mindMap)
    document.fonts.addEventListener('loadingdone', () => this.takeNewFonts(), { signal: mindMap.signal })
  }

  get root(): DrawnNode | undefined {
    return this.nodes[0]
  }

  get onlyActiveNode(): DrawnNode | undefined {
    return this.activeNodeList.length === 1 ? this.activeNodeList[0] : undefined
  }

  /** Takes another map, with the selection that is stored in it. Nothing of the one before is kept. */
  load(tree: MindMapNode | undefined): void {
    this.textEdit.clearTextEditNode()
    this.byUid.clear()
    this.activeNodeList = []
    if (tree) ensureUniqueUids(tree)
    this.renderTree = tree
    this.arrange()
  }

  /** Takes another state of the same map; the selection stays as far as its nodes do. */
  restore(tree: MindMapNode): void {
    this.textEdit.clearTextEditNode()
    const selected = new Set<string | undefined>(this.activeNodeList.map((node) => node.uid))
    // Only records that carry the flag or were selected are written to, so the others gain no
    // needless field. The flags must be right before render, which also selects every shown node
    // that is flagged.
    walkTree(tree, undefined, ({ data }) => {
      if (data.isActive || selected.has(data.uid)) data.isActive = selected.has(data.uid)
    })
    this.renderTree = tree
    this.render()
    this.emitNodeActiveEvent()
  }

  render(): void {
    this.arrange()
    this.painter.paint()
    this.mindMap.emit('node_tree_render_end')
  }

  findNodeByUid(uid: string): DrawnNode | undefined {
    return this.byUid.get(uid)
  }

  /** The node under a point of the container. */
  nodeAt(point: Point): DrawnNode | undefined {
    const { x, y } = this.mindMap.view.toDrawing(point)
    const spot = { left: x, top: y, width: 0, height: 0 }
    // Searched from the end, so where boxes overlap the node later in the tree's order wins.
    return this.nodes.findLast((node) => boxesMeet(node, spot))
  }

  /** Replaces the selection and announces it. */
  select(nodes: readonly DrawnNode[]): void {
    this.mindMap.emit('before_node_active')
    const previous = this.activeNodeList
    // Old flags are cleared before new ones are set, so a node in both lists ends up active.
    for (const node of previous) node.data.isActive = false
    for (const node of nodes) node.data.isActive = true
    this.activeNodeList = [...new Set(nodes)]
    this.painter.paint()
    this.emitNodeActiveEvent(previous)
  }

  addNodeToActiveList(node: DrawnNode): void {
    this.select([...this.activeNodeList, node])
  }

  removeNodeFromActiveList(node: DrawnNode): void {
    this.select(this.activeNodeList.filter((one) => one !== node))
  }

  /** Unfolds the node's ancestors and draws. */
  expandToNodeUid(uid: string): void {
    // A known uid is already on show, since only shown nodes are in the map.
    if (!this.renderTree || this.byUid.has(uid)) return
    walkTree(this.renderTree, undefined, (node, _parent, _isRoot, _layer, _index, ancestors) => {
      if (node.data.uid === uid) for (const above of ancestors) above.data.expand = true
    })
    this.render()
  }

  setRootNodeCenter(): void {
    const { view, width, height } = this.mindMap
    if (!this.root) return
    const box = view.toScreen(this.root)
    // Works in container pixels: with a width of 800 and a root 200 wide at left 100, the map
    // moves by 300 - 100 = 200.
    view.translateXY((width - box.width) / 2 - box.left, (height - box.height) / 2 - box.top)
  }

  private emitNodeActiveEvent(previous = this.activeNodeList): void {
    // The first argument is undefined for an empty selection and also for several nodes; listeners
    // that need them all must read the list.
    this.mindMap.emit('node_active', this.onlyActiveNode, previous)
  }

  private takeNewFonts(): void {
    this.measure = new TextMeasure()
    // Stays raised for one pass: each node's measure receives it, and arrange lowers it at the
    // end.
    this.hasNewFonts = true
    this.render()
  }

  private generalizationOf(branch: DrawnNode): DrawnNode | undefined {
    const text = generalizationText(branch.data)
    if (text === undefined) return undefined
    const uid = `${branch.uid}/generalization`
    // The previous pass's object is taken up again, so a summary keeps its identity while its
    // branch is shown and has a summary text.
    const node = this.byUid.get(uid) ?? new DrawnNode(uid, { data: { uid } })
    Object.assign(node, { isGeneralization: true, parent: branch, layerIndex: branch.layerIndex + 1 })
    node.data.text = text
    node.measure(this.mindMap.themeConfig, this.measure, this.hasNewFonts)
    return node
  }

  /** Matches the node objects to the tree, measures those that changed, and places all. */
  private arrange(): void {
    const { themeConfig, width, height, opt } = this.mindMap
    const byUid = new Map<string, DrawnNode>()
    const waiting: [MindMapNode, DrawnNode | undefined][] = this.renderTree ? [[this.renderTree, undefined]] : []
    // The stack gives depth-first order. For a root with children A and B, B is pushed first and A
    // popped first, so A's whole branch comes before B.
    for (let next = waiting.pop(); next; next = waiting.pop()) {
      const [record, parent] = next
      const uid = record.data.uid ?? ''
      // Uids must be unique within the tree, because the map holds a single node object for each.
      const node = this.byUid.get(uid) ?? new DrawnNode(uid, record)
      node.nodeData = record
      node.parent = parent
      // A reused object still lists the children of the last pass; without this they would appear
      // twice.
      node.children = []
      node.layerIndex = parent ? parent.layerIndex + 1 : 0
      node.measure(themeConfig, this.measure, this.hasNewFonts)
      parent?.children.push(node)
      byUid.set(uid, node)
      node.generalizationNode = this.generalizationOf(node)
      // Entered right after its branch and before the branch's children, which leaves the root at
      // index 0.
      if (node.generalizationNode) byUid.set(node.generalizationNode.uid, node.generalizationNode)
      if (node.isExpanded) for (const child of record.children?.toReversed() ?? []) waiting.push([child, node])
    }
    this.hasNewFonts = false
    this.byUid = byUid
    this.nodes = [...byUid.values()]
    // A selected node that was folded away or removed loses its flag, so unfolding it later does
    // not select it again.
    for (const node of this.activeNodeList) if (!byUid.has(node.uid)) node.data.isActive = false
    const stillActive = this.activeNodeList.filter((node) => byUid.has(node.uid))
    // Nodes that stay selected keep their order; flagged ones not yet listed follow, and the set
    // drops duplicates. After load the list is empty, so the stored flags alone decide.
    this.activeNodeList = [...new Set([...stillActive, ...this.nodes.filter((node) => node.data.isActive)])]
    layOut(this.nodes, themeConfig, { x: width / 2, y: height / 2 }, !!opt.isUseLeft)
    this.bounds = this.nodes.length ? boundingBox(this.nodes) : undefined
  }
}
