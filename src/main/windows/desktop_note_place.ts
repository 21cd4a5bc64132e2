import type { Bounds } from '../shell/desktop.ts'

/** As desktop.json keeps it, with the outer size. */
export interface NotePlace {
  readonly x?: number
  readonly y?: number
  readonly w?: number
  readonly h?: number
}

const SIZE_PX = 250
/** So much of the title bar must be in reach. */
const GRIP_PX = 40

/** Where the note lay, or at the edge when its screen is gone or smaller now. A new one lies in the middle. */
export function noteBounds({ x, y, w, h }: NotePlace = {}, workAreas: readonly Bounds[], primary: Bounds): Bounds {
  const width = Math.max(SIZE_PX, w || 0)
  const height = Math.max(SIZE_PX, h || 0)
  if (x === undefined || y === undefined)
    return {
      width,
      height,
      x: Math.round(primary.x + (primary.width - width) / 2),
      y: Math.round(primary.y + (primary.height - height) / 2),
    }
  const isInReach = workAreas.some(
    (area) =>
      x + width >= area.x + GRIP_PX &&
      x + GRIP_PX <= area.x + area.width &&
      y >= area.y &&
      y + GRIP_PX <= area.y + area.height,
  )
  if (isInReach) return { x, y, width, height }
  const within = (place: number, from: number, room: number) => Math.max(from, Math.min(place, from + room))
  return {
    x: within(x, primary.x, primary.width - width),
    y: within(y, primary.y, primary.height - height),
    width,
    height,
  }
}
