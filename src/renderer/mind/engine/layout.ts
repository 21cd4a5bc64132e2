import type { DrawnNode } from './drawn_node.ts'
import type { Box, Point } from './geometry.ts'
import type { Theme } from './theme.ts'

/** Between a branch and its summary, where the bracket stands. */
const BRACKET_ROOM = 90
const BRACKET_DEPTH = 16

/**
 * Places the nodes, which come parents first, with the root's middle at `centre`. Each branch has a horizontal band
 * of its own, so nothing overlaps whatever the sizes.
 */
export function layOut(nodes: readonly DrawnNode[], theme: Theme, centre: Point, growsLeft: boolean): void {
  const margins = (parent: DrawnNode) => (parent.isRoot ? theme.second : theme.node)
  const childrenHeight = (node: DrawnNode) =>
    node.children.reduce((sum, child) => sum + child.branchHeight + margins(node).marginY, -margins(node).marginY)

  for (const node of nodes.toReversed())
    node.branchHeight = Math.max(node.height, childrenHeight(node), node.generalizationNode?.height ?? 0)
  for (const node of nodes) {
    if (node.isRoot) Object.assign(node, { left: centre.x - node.width / 2, top: centre.y - node.height / 2 })
    const { customLeft, customTop } = node.data
    if (typeof customLeft === 'number' && typeof customTop === 'number')
      Object.assign(node, { left: customLeft, top: customTop })
    const { marginX, marginY } = margins(node)
    let bandTop = node.top + (node.height - childrenHeight(node)) / 2
    for (const child of node.children) {
      child.left = growsLeft ? node.left - marginX - child.width : node.left + node.width + marginX
      child.top = bandTop + (child.branchHeight - child.height) / 2
      bandTop += child.branchHeight + marginY
    }
  }
  if (nodes.some((node) => node.isGeneralization)) placeGeneralizations(nodes, growsLeft)
}

function placeGeneralizations(nodes: readonly DrawnNode[], growsLeft: boolean): void {
  for (const node of nodes.toReversed()) {
    const ownEnd = growsLeft ? -node.left : node.left + node.width
    node.branchEnd = node.children.reduce((end, child) => Math.max(end, child.branchEnd), ownEnd)
    const summary = node.generalizationNode
    if (!summary) continue
    node.branchEnd += BRACKET_ROOM + summary.width
    summary.left = growsLeft ? -node.branchEnd : node.branchEnd - summary.width
    summary.top = node.top + (node.height - summary.height) / 2
  }
}

/** What joins a node to its parent, as path data: a curve, or for a summary the bracket around the branch. */
export function connectorPath(node: DrawnNode): string {
  const { parent } = node
  if (!parent) return ''
  if (!node.isGeneralization) return linePath(parent, node)
  const side = node.left < parent.left ? -1 : 1
  const [edge, middle] = [side < 0 ? node.left + node.width : node.left, node.top + node.height / 2]
  const [x, depth, half] = [edge - side * 2 * BRACKET_DEPTH, side * BRACKET_DEPTH, parent.branchHeight / 2]
  return `M${x - depth} ${middle - half}h${depth}v${2 * half}h${-depth}M${x} ${middle}H${edge}`
}

/** The curve from a parent to its child, as path data. */
export function linePath(parent: Box, child: Box): string {
  const [x1, x2] =
    child.left < parent.left ? [parent.left, child.left + child.width] : [parent.left + parent.width, child.left]
  const [y1, y2] = [Math.round(parent.top + parent.height / 2), Math.round(child.top + child.height / 2)]
  const middle = Math.round((x1 + x2) / 2)
  return `M${Math.round(x1)} ${y1}C${middle} ${y1} ${middle} ${y2} ${Math.round(x2)} ${y2}`
}

/** Below this scale no text can be read, and a bar stands for each node. */
export const SKETCH_SCALE = 0.08

export function sketchPath({ left, top, width, height }: DrawnNode): string {
  return `M${Math.round(left)} ${Math.round(top)}h${Math.round(width)}v${Math.round(height)}h${-Math.round(width)}z`
}
