export interface Size {
  readonly width: number
  readonly height: number
}

export interface Handle {
  /** Where on the object's box the handle sits, 0 to 1. */
  readonly across: number
  readonly down: number
  /** How a move of the pointer changes the size: -1, 0 or 1. */
  readonly widthSign: number
  readonly heightSign: number
}

const handle = (across: number, down: number, widthSign: number, heightSign: number): Handle => ({
  across,
  down,
  widthSign,
  heightSign,
})

export const HANDLES: Readonly<Record<string, Handle>> = {
  n: handle(0.5, 0, 0, -1),
  e: handle(1, 0.5, 1, 0),
  s: handle(0.5, 1, 0, 1),
  w: handle(0, 0.5, -1, 0),
  nw: handle(0, 0, -1, -1),
  ne: handle(1, 0, 1, -1),
  se: handle(1, 1, 1, 1),
  sw: handle(0, 1, -1, 1),
}

const SMALLEST = 5

export interface Drag {
  readonly handle: Handle
  readonly start: Size
  readonly dx: number
  readonly dy: number
  readonly isProportional: boolean
  /** Inner width of the container, which the object never exceeds. */
  readonly limit: number
  /** The size at full width that was seen before in this drag. */
  readonly full?: Size
}

export function resized({ handle: at, start, dx, dy, isProportional, limit, full }: Drag): Size & { full?: Size } {
  const ratio = start.height / start.width
  let width = Math.max(SMALLEST, dx * at.widthSign + start.width)
  let height = Math.max(SMALLEST, dy * at.heightSign + start.height)
  if (isProportional) {
    if (Math.abs(dx) > Math.abs(dy)) {
      height = Math.round(width * ratio)
      width = Math.round(height / ratio)
    } else {
      width = Math.round(height / ratio)
      height = Math.round(width * ratio)
    }
  }
  if (width < limit) return { width, height, full }
  if (!isProportional) return { width: limit, height, full }
  const widest = full?.width === limit && full.height > 0 ? full : { width: limit, height: Math.round(limit * ratio) }
  return { ...widest, full: widest }
}
