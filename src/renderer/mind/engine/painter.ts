import type { DrawnNode } from './drawn_node.ts'
import { boundingBox, boxesMeet, growBox } from './geometry.ts'
import { connectorPath, SKETCH_SCALE, sketchPath } from './layout.ts'
import type { MindMap } from './mind_map.ts'
import { NodeElement } from './node_element.ts'
import { createSvg, setAttributes } from './svg.ts'

/** Beyond the canvas's edge, in the units of the drawing: room for a node's buttons. */
const OVERSCAN = 120

/** Keeps the SVG in step with the layout. Only what is in view has elements, so a map's size costs no frames. */
export class Painter {
  hoveredNode: DrawnNode | undefined
  /** The branches that are being dragged: their first nodes are faint, the others not shown. */
  movingNodes: ReadonlySet<DrawnNode> = new Set()
  private readonly mindMap: MindMap
  private readonly lines = createSvg('path', { class: 'qtx-lines' })
  private readonly sketch = createSvg('path', { class: 'qtx-sketch' })
  private readonly activeSketch = createSvg('path', { class: 'qtx-sketch-active' })
  private readonly elements = new Map<DrawnNode, NodeElement>()

  constructor(mindMap: MindMap) {
    this.mindMap = mindMap
    mindMap.draw.prepend(this.lines, this.sketch, this.activeSketch)
  }

  /** None for a node that is out of view. */
  groupOf(node: DrawnNode): SVGGElement | undefined {
    return this.elements.get(node)?.group
  }

  paint(): void {
    const { renderer, view, draw } = this.mindMap
    const area = growBox(view.visibleBox(), OVERSCAN)
    const isSketched = view.scale < SKETCH_SCALE
    const shown = new Set<DrawnNode>()
    let [lines, sketch, activeSketch] = ['', '', '']
    for (const node of renderer.nodes) {
      if (node.parent && this.movingNodes.has(node.parent)) continue
      if (node.isGeneralization || (node.parent && boxesMeet(area, boundingBox([node.parent, node]))))
        lines += connectorPath(node)
      if (!boxesMeet(area, node)) continue
      if (isSketched && node.data.isActive) activeSketch += sketchPath(node)
      else if (isSketched) sketch += sketchPath(node)
      if (!isSketched || node === renderer.onlyActiveNode) shown.add(node)
    }
    draw.classList.toggle('qtx-sketched', isSketched)
    setAttributes(this.lines, { d: lines })
    setAttributes(this.sketch, { d: sketch })
    setAttributes(this.activeSketch, { d: activeSketch })
    for (const [node, element] of this.elements) {
      if (shown.has(node)) continue
      element.group.remove()
      this.elements.delete(node)
    }
    for (const node of shown) this.paintNode(node)
  }

  hover(node: DrawnNode | undefined): void {
    const before = this.hoveredNode
    if (node === before) return
    this.hoveredNode = node
    for (const one of [before, node]) if (one && this.elements.has(one)) this.paintNode(one)
  }

  private paintNode(node: DrawnNode): void {
    const { renderer, nodeDraw, opt } = this.mindMap
    const element = this.elements.get(node) ?? new NodeElement()
    const isHovered = node === this.hoveredNode && !this.movingNodes.size
    const isOnlyActive = node === renderer.onlyActiveNode
    element.update(node, { isHovered, isOnlyActive, isDragged: this.movingNodes.has(node) }, opt)
    if (this.elements.has(node)) return
    this.elements.set(node, element)
    nodeDraw.append(element.group)
  }
}
