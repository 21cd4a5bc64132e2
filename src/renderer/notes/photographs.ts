/** Where photographs lie in the small picture of a page. By night its handwriting is turned light, and they are not. */

export interface Box {
  readonly left: number
  readonly top: number
  readonly right: number
  readonly bottom: number
}

const CELL = 8
/** Strokes leave paper between them, photographs hardly any. */
const FILLED_SHARE = 0.9
const LEAST_CELLS = 3
/** Parts of a photograph may be as white as the paper around it. */
const LEAST_FILLED_CELLS = 0.4
const PAPER = 244

export function findPhotographs({ data, width, height }: ImageData): Box[] {
  const isPaper = (x: number, y: number) => {
    const at = (y * width + x) * 4
    return Math.min(data[at] ?? 255, data[at + 1] ?? 255, data[at + 2] ?? 255) > PAPER
  }
  const isFilled = ({ left, top, right, bottom }: Box, share: number) => {
    let paperLeft = (right - left) * (bottom - top) * (1 - share)
    for (let y = top; y < bottom; y++)
      for (let x = left; x < right; x++) if (isPaper(x, y) && --paperLeft < 0) return false
    return true
  }
  const [columns, rows] = [Math.floor(width / CELL), Math.floor(height / CELL)]
  const cells = Array.from({ length: columns * rows }, (_, at) => {
    const [left, top] = [(at % columns) * CELL, Math.floor(at / columns) * CELL]
    return isFilled({ left, top, right: left + CELL, bottom: top + CELL }, FILLED_SHARE)
  })

  const found: Box[] = []
  for (let start = 0; start < cells.length; start++) {
    if (!cells[start]) continue
    const area = takeArea(cells, columns, start)
    const [across, down] = [area.right - area.left, area.bottom - area.top]
    if (Math.min(across, down) < LEAST_CELLS || area.count < across * down * LEAST_FILLED_CELLS) continue
    const box = { left: area.left * CELL, top: area.top * CELL, right: area.right * CELL, bottom: area.bottom * CELL }
    // its edges lie somewhere in the next cells
    const isEdge = (edge: Partial<Box>) => isFilled({ ...box, ...edge }, 0.5)
    while (box.left > 0 && isEdge({ left: box.left - 1, right: box.left })) box.left--
    while (box.right < width && isEdge({ left: box.right, right: box.right + 1 })) box.right++
    while (box.top > 0 && isEdge({ top: box.top - 1, bottom: box.top })) box.top--
    while (box.bottom < height && isEdge({ top: box.bottom, bottom: box.bottom + 1 })) box.bottom++
    found.push(box)
  }
  return found
}

/** The cells that hang together with the first one; they are cleared. */
function takeArea(cells: boolean[], columns: number, start: number): Box & { readonly count: number } {
  const area = { left: columns, top: cells.length, right: 0, bottom: 0, count: 0 }
  const open = [start]
  cells[start] = false
  for (let at = open.pop(); at !== undefined; at = open.pop()) {
    const [column, row] = [at % columns, Math.floor(at / columns)]
    area.count++
    area.left = Math.min(area.left, column)
    area.right = Math.max(area.right, column + 1)
    area.top = Math.min(area.top, row)
    area.bottom = Math.max(area.bottom, row + 1)
    const beside = [at - columns, at + columns, ...(column ? [at - 1] : []), ...(column + 1 < columns ? [at + 1] : [])]
    for (const next of beside) {
      if (!cells[next]) continue
      cells[next] = false
      open.push(next)
    }
  }
  return area
}
