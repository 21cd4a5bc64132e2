import type { Bounds, Size } from './desktop.ts'

const SMALLEST: Size = { width: 100, height: 60 }

/**
 * Where a window lies after the pointer went `dx`, `dy` with an edge or corner ("n", "se", …) in its grip, or with
 * the title bar ("").
 */
export function dragged(
  start: Bounds,
  edge: string,
  [dx, dy]: readonly [number, number],
  limits: { minWidth?: number; minHeight?: number; maxWidth?: number; maxHeight?: number },
): Bounds {
  if (!edge) return { ...start, x: start.x + dx, y: start.y + dy }
  const wider = edge.includes('e') ? dx : edge.includes('w') ? -dx : 0
  const higher = edge.includes('s') ? dy : edge.includes('n') ? -dy : 0
  const width = between(limits.minWidth || SMALLEST.width, start.width + wider, limits.maxWidth)
  const height = between(limits.minHeight || SMALLEST.height, start.height + higher, limits.maxHeight)
  return {
    x: edge.includes('w') ? start.x + start.width - width : start.x,
    y: edge.includes('n') ? start.y + start.height - height : start.y,
    width,
    height,
  }
}

function between(smallest: number, value: number, largest: number | undefined): number {
  return Math.max(smallest, Math.min(value, largest || Infinity))
}
