const BIND_RETRY_MS = 100
/** From the end of a pan until the element is moved back into view. */
const REFIT_MS = 200
/** Kept free at the bottom of the view, for its tool bar. */
const BOTTOM_STRIP_PX = 40
const LINE_PX = 16
const PAGE_PX = 800
const LEAST_CHANGE = 0.001

/**
 * Zoom, pan and rotation of the element `id`; its parent is the view. It rotates about its top left corner, which
 * `left` and `top` place. A rotated element lies to the left of that corner, above it, or both.
 */
export class ZoomController {
  readonly id: string
  root: HTMLElement | undefined
  parent: HTMLElement | undefined
  scale = 1
  minScale = 0.5
  maxScale = 20
  step = 0.1
  wheelDeltaLimit = 20
  wheelZoomSensitivity = 0.0012
  rotateD = 0
  moveX = 0
  moveY = 0
  timer: number | undefined
  initTimer: number | undefined
  destroyed = false

  constructor(id: string) {
    this.id = id
    this.bindRoot()
  }

  /** Takes the element over as soon as it is on the page. */
  bindRoot(): void {
    window.clearTimeout(this.initTimer)
    this.initTimer = undefined
    const root = document.getElementById(this.id)
    if (!root?.parentElement) {
      this.initTimer = window.setTimeout(() => !this.destroyed && this.bindRoot(), BIND_RETRY_MS)
      return
    }
    this.root = root
    this.parent = root.parentElement
    this.init()
    this.parent.addEventListener('wheel', this.onWheel, { passive: false })
    this.parent.addEventListener('mousedown', this.onPress)
  }

  init(): void {
    this.scale = 1
    if (!this.root || !this.parent) return
    this.parent.style.position = 'relative'
    Object.assign(this.root.style, {
      position: 'relative',
      margin: '0',
      transformOrigin: '0 0',
      transform: 'scale(1)',
      rotate: '0deg',
    })
    this.resize()
  }

  zoomIn(x?: number, y?: number, target?: number): void {
    if (this.scale >= this.maxScale) return
    this.zoomTo(target || this.scale + this.step, x, y)
  }

  /** At the lower limit the element is still brought back to the middle. */
  zoomOut(x?: number, y?: number, target?: number): void {
    this.scale = Math.max(this.scale, this.minScale)
    this.zoomTo(target || this.scale - this.step, x, y)
  }

  /** Brings the element to the middle of the view. */
  resize(): void {
    this.resizeX()
    this.resizeY()
  }

  resizeX(): void {
    const boxes = this.measure()
    if (boxes) this.place('left', (boxes.view.width + this.reachLeft(boxes.element.width)) / 2)
  }

  resizeY(): void {
    const boxes = this.measure()
    if (boxes) this.place('top', (boxes.view.height + this.reachUp(boxes.element.height)) / 2)
  }

  /** Back to the beginning; answers whether the element is there. */
  reset(): boolean {
    this.rotateD = 0
    if (this.root) {
      this.init()
      return true
    }
    this.destroyed = false
    this.bindRoot()
    return this.root !== undefined
  }

  rotate(): void {
    this.init()
    if (!this.root) return
    this.rotateD += 90
    if (this.rotateD > 360) this.rotateD %= 360
    this.root.style.rotate = `${this.rotateD}deg`
    this.resize()
  }

  destroy(): void {
    this.destroyed = true
    window.clearTimeout(this.timer)
    window.clearTimeout(this.initTimer)
    this.timer = this.initTimer = undefined
    this.parent?.removeEventListener('wheel', this.onWheel)
    this.parent?.removeEventListener('mousedown', this.onPress)
    this.stopPan()
    this.root = this.parent = undefined
  }

  clampScale(value: number): number {
    return Math.min(this.maxScale, Math.max(this.minScale, value))
  }

  /** The wheel's vertical distance in px. */
  normalizeWheelDelta(event: WheelEvent): number {
    if (event.deltaMode === WheelEvent.DOM_DELTA_LINE) return event.deltaY * LINE_PX
    if (event.deltaMode === WheelEvent.DOM_DELTA_PAGE) return event.deltaY * (this.parent?.clientHeight || PAGE_PX)
    return event.deltaY
  }

  /** Leaves no gap beside an element that is larger than the view; a smaller one is centred. */
  makeSureIn(): void {
    const boxes = this.measure()
    if (!boxes) return
    const { element, view } = boxes
    if (element.width <= view.width) this.resizeX()
    else this.closeGap('left', element.left - view.left, element.width, view.width, this.reachLeft(element.width) > 0)

    const height = view.height - BOTTOM_STRIP_PX
    if (element.height <= height) this.resizeY()
    else this.closeGap('top', element.top - view.top, element.height, height, this.reachUp(element.height) > 0)
  }

  private closeGap(side: 'left' | 'top', start: number, size: number, room: number, isTurned: boolean): void {
    if (start >= 0) this.place(side, isTurned ? size : 0)
    else if (start + size <= room) this.place(side, isTurned ? room : room - size)
  }

  private zoomTo(scale: number, x?: number, y?: number): void {
    if (!this.root) return
    this.apply(scale)
    if (x === undefined || y === undefined) this.resize()
    this.makeSureIn()
  }

  private apply(scale: number): void {
    this.scale = this.clampScale(scale)
    if (this.root) this.root.style.transform = `scale(${this.scale})`
  }

  /** For centring: half of view width plus this is the corner's place. Positive when the element lies to its left. */
  private reachLeft(width: number): number {
    return this.rotateD === 90 || this.rotateD === 180 ? width : -width
  }

  /** The same for the height: positive when the element lies above the corner. */
  private reachUp(height: number): number {
    return this.rotateD === 180 || this.rotateD === 270 ? height : -height
  }

  private place(side: 'left' | 'top', px: number): void {
    if (this.root) this.root.style[side] = `${px}px`
  }

  private measure() {
    if (!this.root || !this.parent) return undefined
    return { element: this.root.getBoundingClientRect(), view: this.parent.getBoundingClientRect() }
  }

  private readonly onWheel = (event: WheelEvent): void => {
    if (!this.root || !(event.ctrlKey || event.metaKey)) return
    event.preventDefault()
    const limit = this.wheelDeltaLimit
    const distance = Math.min(limit, Math.max(-limit, this.normalizeWheelDelta(event)))
    const next = this.clampScale(this.scale * Math.exp(-distance * this.wheelZoomSensitivity))
    if (distance === 0 || Math.abs(next - this.scale) < LEAST_CHANGE) return
    this.apply(next)
    this.makeSureIn()
  }

  private readonly onPress = (event: MouseEvent): void => {
    if (event.button !== 0) return
    event.preventDefault() // else the browser drags the picture itself
    this.moveX = event.screenX
    this.moveY = event.screenY
    this.parent?.addEventListener('mousemove', this.onMove)
    this.parent?.addEventListener('mouseup', this.onRelease)
    this.parent?.addEventListener('mouseleave', this.onRelease)
  }

  private readonly onMove = (event: MouseEvent): void => {
    const boxes = this.measure()
    if (!boxes || !this.root) return
    window.clearTimeout(this.timer)
    if (boxes.element.width > boxes.view.width) {
      this.place('left', Math.trunc(Number.parseFloat(this.root.style.left)) + event.screenX - this.moveX)
      this.moveX = event.screenX
    }
    if (boxes.element.height > boxes.view.height) {
      this.place('top', Math.trunc(Number.parseFloat(this.root.style.top)) + event.screenY - this.moveY)
      this.moveY = event.screenY
    }
  }

  private readonly onRelease = (): void => {
    window.clearTimeout(this.timer)
    this.timer = window.setTimeout(() => this.makeSureIn(), REFIT_MS)
    this.stopPan()
  }

  private stopPan(): void {
    this.parent?.removeEventListener('mousemove', this.onMove)
    this.parent?.removeEventListener('mouseup', this.onRelease)
    this.parent?.removeEventListener('mouseleave', this.onRelease)
  }
}
