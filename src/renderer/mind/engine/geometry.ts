export interface Point {
  x: number
  y: number
}

export interface Box {
  left: number
  top: number
  width: number
  height: number
}

export function boxesMeet(a: Box, b: Box): boolean {
  return (
    a.left <= b.left + b.width && b.left <= a.left + a.width && a.top <= b.top + b.height && b.top <= a.top + a.height
  )
}

export function growBox({ left, top, width, height }: Box, x: number, y = x): Box {
  return { left: left - x, top: top - y, width: width + 2 * x, height: height + 2 * y }
}

export function boundingBox(boxes: readonly Box[]): Box {
  let [left, top, right, bottom] = [Infinity, Infinity, -Infinity, -Infinity]
  for (const box of boxes) {
    left = Math.min(left, box.left)
    top = Math.min(top, box.top)
    right = Math.max(right, box.left + box.width)
    bottom = Math.max(bottom, box.top + box.height)
  }
  return { left, top, width: right - left, height: bottom - top }
}

/** Scales down, never up, until both sides are within their limits; 0 for no limit. */
export function fitSize(width: number, height: number, maxWidth: number, maxHeight: number): [number, number] {
  const factor = Math.min(1, maxWidth ? maxWidth / width : 1, maxHeight ? maxHeight / height : 1)
  return [width * factor, height * factor]
}

/** How far a stretch must move to lie between `from` and `to`; one that is too long is aligned by its start. */
export function shiftInto(start: number, length: number, from: number, to: number): number {
  return Math.max(from - start, Math.min(0, to - start - length))
}
