import type { MindMapNode, NodeData } from '../data/mind_map_node.ts'
import type { Box } from './geometry.ts'
import { contentSource, isSameSource, isShowImage, measureContent, type NodeContent } from './node_content.ts'
import type { TextMeasure } from './text_measure.ts'
import type { Level, Theme } from './theme.ts'

/** A node that is not folded away, with its box in the drawing. It lives as long as its uid stays unfolded. */
export class DrawnNode implements Box {
  readonly uid: string
  /** The record in the live tree. */
  nodeData: MindMapNode
  parent: DrawnNode | undefined
  children: DrawnNode[] = []
  /** A summary: its `parent` is the branch beside which it stands, and its record is not part of the tree. */
  isGeneralization = false
  generalizationNode: DrawnNode | undefined
  layerIndex = 0
  left = 0
  top = 0
  /** The height of the node with all that hangs on it; the layout's own. */
  branchHeight = 0
  /** How far the branch reaches in the direction in which it grows, its summary included; the layout's own. */
  branchEnd = 0
  /** The text in the edit box, while the box is seen. */
  draftText: string | undefined
  /** The handwriting that a typed text has replaced; it comes back when the text is taken out again. */
  _lastImageData: { width: number; height: number; baseUrl: string } | undefined
  content: NodeContent | undefined

  constructor(uid: string, nodeData: MindMapNode) {
    this.uid = uid
    this.nodeData = nodeData
  }

  get data(): NodeData {
    return this.nodeData.data
  }

  get isRoot(): boolean {
    return !this.parent
  }

  get width(): number {
    return this.content?.width ?? 0
  }

  get height(): number {
    return this.content?.height ?? 0
  }

  get isExpanded(): boolean {
    return this.data.expand !== false
  }

  /** Handwriting is dark, so a root that shows it is drawn like its children, on paper. */
  get level(): Level {
    if (this.layerIndex > 1 && !this.isGeneralization) return 'node'
    return this.layerIndex === 0 && !this.isShowImage() ? 'root' : 'second'
  }

  isShowImage(): boolean {
    return isShowImage(this.data)
  }

  isAncestor(node: DrawnNode): boolean {
    for (let above = node.parent; above; above = above.parent) if (above === this) return true
    return false
  }

  /** Measures again only when what the node shows has changed, or the fonts have. */
  measure(theme: Theme, measure: TextMeasure, hasNewFonts: boolean): void {
    const source = contentSource(this.data, theme[this.level], this.draftText)
    const old = this.content && isSameSource(this.content.source, source) ? this.content : undefined
    if (old && !hasNewFonts) return
    const content = measureContent(source, theme, measure)
    if (content.width !== old?.width || content.height !== old.height) this.content = content
  }
}
