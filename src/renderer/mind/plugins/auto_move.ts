import type { Point } from '../engine/geometry.ts'
import type { MindMap } from '../engine/mind_map.ts'
import { MindMapOptions } from '../engine/options.ts'

const STEP_MS = 20

/** Scrolls the canvas during a drag that has come near its edge. */
export class AutoMove {
  private readonly mindMap: MindMap
  private timer: number | undefined

  constructor(mindMap: MindMap) {
    this.mindMap = mindMap
    mindMap.signal.addEventListener('abort', () => this.clearAutoMoveTimer())
  }

  /** `pointer` is in the container's pixels; `follow` runs now and after each step. */
  onMove(pointer: Point, follow: () => void): void {
    const { view, width, height } = this.mindMap
    const { selectTranslateStep: step, selectTranslateLimit: limit } = MindMapOptions
    const stepAt = (at: number, size: number) => (at <= limit ? step : 0) - (at >= size - limit ? step : 0)
    const [dx, dy] = [stepAt(pointer.x, width), stepAt(pointer.y, height)]
    this.clearAutoMoveTimer()
    view.translateXY(dx, dy)
    follow()
    if (dx || dy) this.timer = window.setTimeout(() => this.onMove(pointer, follow), STEP_MS)
  }

  clearAutoMoveTimer(): void {
    window.clearTimeout(this.timer)
  }
}
