import type { DrawnNode } from '../engine/drawn_node.ts'
import type { Point } from '../engine/geometry.ts'
import type { MindMap } from '../engine/mind_map.ts'
import { deepestFirst, gapOffsets } from './drop_target.ts'

/** Between siblings that stand closer than this, in pixels, nothing can be put by pen. */
const MIN_GAP = 20

/**
 * On the notebook a pen stroke edits the map: from one node to another it moves the first one there, from a node into
 * free space it adds one on that side. Both points are in the container's pixels.
 */
export function applyStroke(mindMap: MindMap, from: Point, to: Point): void {
  if (mindMap.opt.deviceType !== 'eink') return
  mindMap.execCommand('CLEAR_ACTIVE_NODE')
  const start = mindMap.renderer.nodeAt(from)
  if (!start || moveByStroke(mindMap, start, to)) return
  const [dx, dy] = [to.x - from.x, to.y - from.y]
  if (Math.abs(dx) > Math.abs(dy))
    mindMap.execCommand(dx > 0 ? 'INSERT_CHILD_NODE' : 'INSERT_PARENT_NODE', true, [start])
  if (Math.abs(dy) > Math.abs(dx))
    mindMap.execCommand('INSERT_NODE', true, [start], null, [], dy < 0 ? 'UP' : undefined)
}

function moveByStroke(mindMap: MindMap, start: DrawnNode, { x, y }: Point): boolean {
  let before: DrawnNode | undefined
  let after: DrawnNode | undefined
  for (const node of deepestFirst(mindMap.renderer.nodes)) {
    const { left, top, width, height } = mindMap.view.toScreen(node)
    if (node === start || node.isGeneralization || start.isAncestor(node) || x < left || x > left + width) continue
    const bottom = top + height
    if (top < y && y < bottom && node !== start.parent) {
      mindMap.execCommand('MOVE_NODE_TO', [start], node)
      return true
    }
    if (node.isRoot) continue
    const offsets = gapOffsets(mindMap, node, MIN_GAP)
    if (top - offsets.before <= y && y < top) before = node
    else if (bottom < y && y <= bottom + offsets.after) after = node
  }
  if (before) mindMap.execCommand('INSERT_BEFORE', [start], before)
  else if (after) mindMap.execCommand('INSERT_AFTER', [start], after)
  return !!(before ?? after)
}
