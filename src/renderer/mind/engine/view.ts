import { isRecord } from '../../../base/is_record.ts'
import { type Box, type Point, shiftInto } from './geometry.ts'
import { PERCENT_PER_SCALE } from './host_globals.ts'
import type { MindMap } from './mind_map.ts'
import { MindMapOptions } from './options.ts'
import { setAttributes } from './svg.ts'

/** A map's pan and zoom as hosts store it. */
export interface ViewData {
  readonly transform: { scaleX: number; scaleY: number; translateX: number; translateY: number }
  readonly state: { scale: number; x: number; y: number; sx: number; sy: number }
}

export function isViewData(value: unknown): value is ViewData {
  if (!isRecord(value) || !isRecord(value.state)) return false
  const { scale, x, y } = value.state
  return [scale, x, y].every(Number.isFinite) && Number(scale) > 0
}

const FIXED_FIT_SCALES: Readonly<Record<string, number>> = { eink: 0.65, mobile: 0.5 }
/** Kept free right of and below a node that is brought into view, in pixels. */
const REVEAL_MARGIN = 30

/** The scale and the translation of the drawing. */
export class MindMapView {
  scale = 1
  x = 0
  y = 0
  /** The translation when the press on the canvas began. */
  sx = 0
  sy = 0
  /** How much of the lower right corner something of the host covers, in pixels. */
  coveredCorner = () => ({ width: 0, height: 0 })
  private readonly mindMap: MindMap

  constructor(mindMap: MindMap) {
    this.mindMap = mindMap
    mindMap.on('scale', (scale) => window.EXT_API?.getScaleValue?.(scale === 0.01 ? 10 : scale * PERCENT_PER_SCALE))
  }

  getTransformData(): ViewData {
    const { scale, x, y, sx, sy } = this
    return { transform: { scaleX: scale, scaleY: scale, translateX: x, translateY: y }, state: { scale, x, y, sx, sy } }
  }

  setTransformData(viewData: ViewData | undefined): void {
    if (!viewData) return
    const { scale, x, y, sx, sy } = viewData.state
    Object.assign(this, { scale, x, y, sx, sy })
    this.apply()
    this.mindMap.emit('scale', scale)
    this.mindMap.emit('translate', x, y)
  }

  translateXY(dx = 0, dy = 0): void {
    if (dx || dy) this.translateTo(this.x + dx, this.y + dy)
  }

  translateX(dx: number): void {
    this.translateXY(dx, 0)
  }

  translateY(dy: number): void {
    this.translateXY(0, dy)
  }

  translateTo(x: number, y: number): void {
    Object.assign(this, { x, y })
    this.transform()
    this.mindMap.emit('translate', this.x, this.y)
  }

  /** Shows the fields' values, after pulling the map back so far that it touches the middle of the canvas. */
  transform(): void {
    const { renderer, width, height } = this.mindMap
    if (renderer.bounds && MindMapOptions.isLimitMindMapInCanvas) {
      const map = this.toScreen(renderer.bounds)
      this.x -= shiftInto(width / 2, 0, map.left, map.left + map.width)
      this.y -= shiftInto(height / 2, 0, map.top, map.top + map.height)
    }
    this.apply()
  }

  reset(): void {
    const { scale, x, y } = this
    Object.assign(this, { scale: 1, x: 0, y: 0 })
    this.transform()
    if (scale !== 1) this.mindMap.emit('scale', 1)
    if (x || y) this.mindMap.emit('translate', this.x, this.y)
  }

  enlarge(cx?: number, cy?: number, isPrecise = false): void {
    this.zoomTo(
      Math.min(this.scale + zoomStep(isPrecise), Math.max(this.scale, MindMapOptions.maxZoomRatio / 100)),
      cx,
      cy,
    )
  }

  narrow(cx?: number, cy?: number, isPrecise = false): void {
    this.zoomTo(Math.max(this.scale - zoomStep(isPrecise), MindMapOptions.minZoomRatio / 100), cx, cy)
  }

  /** Keeps a point of the container in place; by default its middle. */
  zoomTo(scale: number, cx = this.mindMap.width / 2, cy = this.mindMap.height / 2): void {
    const ratio = 1 - scale / this.scale
    Object.assign(this, { scale, x: this.x + (cx - this.x) * ratio, y: this.y + (cy - this.y) * ratio })
    this.transform()
    this.mindMap.emit('scale', scale)
  }

  /** Brings the whole map, or the box of the container that `rectSource` gives, into view. */
  fit(rectSource?: () => Box | void, enlargeSmall = false, padding: number | null = 0, keepRule = true): void {
    const { renderer, opt, width, height } = this.mindMap
    renderer.textEdit.hideEditTextBox()
    const given = rectSource?.()
    const map = given ? this.boxToDrawing(given) : renderer.bounds
    const margin = 2 * (padding ?? MindMapOptions.fitPadding)
    const filling = map && Math.min((width - margin) / map.width, (height - margin) / map.height)
    if (!map || !filling || filling < 0) return
    const isCentred = filling >= 1 && !enlargeSmall
    const isFree = !keepRule && !!opt.readonly
    const fixed = opt.deviceType === 'eink' && isFree ? undefined : FIXED_FIT_SCALES[opt.deviceType ?? '']
    this.scale = fixed ?? (isCentred ? 1 : filling)

    const room = { width: width - margin, height: height - margin }
    const isWide = map.width / map.height > room.width / room.height
    const left = !isCentred && isWide ? margin / 2 : (width - map.width * this.scale) / 2
    const top = !isCentred && !isWide ? margin / 2 : (height - map.height * this.scale) / 2
    const extra = isCentred || isFree || opt.deviceType === 'electron' ? 0 : 100
    this.translateTo(left + extra - map.left * this.scale, top - map.top * this.scale)
    this.mindMap.emit('scale', this.scale)
    if (opt.deviceType !== 'web' || !renderer.root) return
    renderer.setRootNodeCenter()
    this.translateX(REVEAL_MARGIN - (room.width - renderer.root.width * this.scale) / 2)
    window.EXT_API?.setContainerHeight?.(map.height * this.scale)
  }

  /** Moves the view just so far that a box of the drawing is seen, clear of what covers the corner. */
  reveal(box: Box, covered = this.coveredCorner()): void {
    const { width, height } = this.mindMap
    const seen = this.toScreen(box)
    const widen = (shift: number) => shift + Math.sign(shift) * REVEAL_MARGIN
    const dx = shiftInto(seen.left, seen.width, 0, width)
    const isClear = seen.left + seen.width + dx <= width - covered.width
    const dy = shiftInto(seen.top, seen.height, 0, isClear ? height : height - covered.height)
    this.translateXY(widen(dx), widen(dy))
  }

  /** The root's corner, seen from the middle of the container. */
  getPos(): Point {
    const { renderer, width, height } = this.mindMap
    const root = renderer.root && this.toScreen(renderer.root)
    return root ? { x: root.left - width / 2, y: root.top - height / 2 } : { x: 0, y: 0 }
  }

  /** From the drawing's units to the container's pixels. */
  toScreen({ left, top, width, height }: Box): Box {
    const { scale, x, y } = this
    return { left: left * scale + x, top: top * scale + y, width: width * scale, height: height * scale }
  }

  toDrawing({ x, y }: Point): Point {
    return { x: (x - this.x) / this.scale, y: (y - this.y) / this.scale }
  }

  /** The part of the drawing that the container shows. */
  visibleBox(): Box {
    return this.boxToDrawing({ left: 0, top: 0, width: this.mindMap.width, height: this.mindMap.height })
  }

  private boxToDrawing(box: Box): Box {
    const { x, y } = this.toDrawing({ x: box.left, y: box.top })
    return { left: x, top: y, width: box.width / this.scale, height: box.height / this.scale }
  }

  private apply(): void {
    setAttributes(this.mindMap.draw, { transform: `matrix(${this.scale} 0 0 ${this.scale} ${this.x} ${this.y})` })
    this.mindMap.renderer.painter.paint()
    this.mindMap.emit('view_data_change', this.getTransformData())
  }
}

const zoomStep = (isPrecise: boolean) => MindMapOptions.scaleRatio / (isPrecise ? 5 : 1)
