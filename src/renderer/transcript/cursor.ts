import { selectedRange } from './span_helpers.ts'

interface Position {
  /** Child indices from the container down. */
  readonly path: readonly number[]
  readonly offset: number
}

export interface Cursor {
  readonly start: Position
  readonly end: Position
}

/** What is selected in the container. */
export function readCursor(container: Element): Cursor | undefined {
  const range = selectedRange(container)
  return range
    ? {
        start: positionOf(container, range.startContainer, range.startOffset),
        end: positionOf(container, range.endContainer, range.endOffset),
      }
    : undefined
}

/** `moved` gives the block that a block is now. False when there is no such place. */
export function placeCursor(container: Element, cursor?: Cursor, moved = (block: number) => block): boolean {
  const start = cursor && pointAt(container, cursor.start, moved)
  const end = cursor && pointAt(container, cursor.end, moved)
  if (!start || !end) return false
  getSelection()?.setBaseAndExtent(...start, ...end)
  return true
}

function positionOf(container: Node, node: Node, offset: number): Position {
  const path: number[] = []
  for (let at = node; at !== container && at.parentNode; at = at.parentNode)
    path.unshift(Array.prototype.indexOf.call(at.parentNode.childNodes, at))
  return { path, offset }
}

function pointAt(
  container: Node,
  { path, offset }: Position,
  moved: (block: number) => number,
): [Node, number] | undefined {
  const node = path.reduce<Node | undefined>(
    (parent, index, depth) => parent?.childNodes[depth ? index : moved(index)],
    container,
  )
  return node && [node, Math.min(offset, node instanceof Text ? node.length : node.childNodes.length)]
}
