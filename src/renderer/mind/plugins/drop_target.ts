import type { DrawnNode } from '../engine/drawn_node.ts'
import type { Box, Point } from '../engine/geometry.ts'
import type { MindMap } from '../engine/mind_map.ts'

/** Where a node that is moved by mouse or pen would land. */

export interface DropTarget {
  readonly node: DrawnNode
  readonly place: 'into' | 'before' | 'after'
  /** The placeholder, in the units of the drawing. */
  readonly box: Box
}

const PLACEHOLDER = { width: 80, height: 20 }
/** In the units of the drawing. */
const MIN_GAP = 10

export function deepestFirst(nodes: readonly DrawnNode[]): DrawnNode[] {
  return nodes.toSorted((a, b) => b.layerIndex - a.layerIndex)
}

/** How far above and below a node, in pixels, a point still means "before it" and "after it". */
export function gapOffsets(
  { view }: MindMap,
  node: DrawnNode,
  minGap: number,
  siblings: readonly DrawnNode[] = node.parent?.children ?? [],
): { before: number; after: number } {
  const half = (upper?: Box, lower?: Box) => {
    if (!upper || !lower) return node.height / 2
    const gap = (lower.top - upper.top - upper.height) * view.scale
    return gap >= minGap ? gap / 2 : 0
  }
  const index = siblings.indexOf(node)
  return { before: half(siblings[index - 1], node), after: half(node, siblings[index + 1]) }
}

/** `pointer` and the drag image are in the units of the drawing; `moving` holds the dragged branches whole. */
export function findDropTarget(
  mindMap: MindMap,
  moving: ReadonlySet<DrawnNode>,
  pointer: Point,
  image: Box,
): DropTarget | undefined {
  const spans = (node: Box, from: number, to: number) => node.left <= to && from <= node.left + node.width
  const isBelowPointer = (node: Box) => Number(spans(node, pointer.x, pointer.x))
  const area = mindMap.view.visibleBox()
  const candidates = mindMap.renderer.nodes.filter(
    (node) =>
      !moving.has(node) &&
      !node.isGeneralization &&
      spans(node, image.left, image.left + image.width) &&
      Math.abs(node.top - pointer.y) < area.height + node.height,
  )
  // A wide image reaches over several columns; the one in which the pointer is comes first.
  for (const node of deepestFirst(candidates).sort((a, b) => isBelowPointer(b) - isBelowPointer(a))) {
    const target = targetAt(mindMap, moving, node, pointer.y)
    if (target) return target
  }
  return undefined
}

function targetAt(
  mindMap: MindMap,
  moving: ReadonlySet<DrawnNode>,
  node: DrawnNode,
  y: number,
): DropTarget | undefined {
  const { view, opt, themeConfig } = mindMap
  const staying = (nodes: readonly DrawnNode[] = []) => nodes.filter((one) => !moving.has(one))
  const inLineWith = (one: Box, top: number) => ({
    ...PLACEHOLDER,
    left: opt.isUseLeft ? one.left + one.width - PLACEHOLDER.width : one.left,
    top,
  })
  const { top, height } = node
  const bottom = top + height
  if (node.parent) {
    const gaps = gapOffsets(mindMap, node, MIN_GAP * view.scale, staying(node.parent.children))
    const [before, after] = [gaps.before / view.scale, gaps.after / view.scale]
    // Without a gap, the node's own outer quarter serves.
    if (after ? bottom < y && y <= bottom + after : bottom - height / 4 <= y && y <= bottom)
      return { node, place: 'after', box: inLineWith(node, bottom + Math.min(after, height / 2) - MIN_GAP) }
    if (before ? top - before <= y && y < top : top <= y && y <= top + height / 4)
      return { node, place: 'before', box: inLineWith(node, top - Math.min(before, height / 2) - MIN_GAP) }
  }
  if (y < top || y > bottom) return undefined
  const last = staying(node.children).at(-1)
  if (last) return { node, place: 'into', box: inLineWith(last, last.top + last.height + MIN_GAP / 2) }
  const { marginX } = node.isRoot ? themeConfig.second : themeConfig.node
  const left = opt.isUseLeft ? node.left - marginX - PLACEHOLDER.width : node.left + node.width + marginX
  return { node, place: 'into', box: { ...PLACEHOLDER, left, top: top + (height - PLACEHOLDER.height) / 2 } }
}
