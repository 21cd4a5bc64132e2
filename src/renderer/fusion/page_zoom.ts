import { FusionHostApi } from './host_api.ts'

const [MIN_SCALE, MAX_SCALE] = [0.1, 4]
const WHEEL_STEP = 0.02
const WHEEL_THROTTLE_MS = 10
const WHEEL_BURST_MS = 300

export const clampScale = (scale: number): number => Math.min(MAX_SCALE, Math.max(MIN_SCALE, scale))

interface Zoomable {
  readonly scale: number
  isFixedScaleEnabled(): boolean
  updateScale(scale: number): void
}

/** Turns the wheel with the control key, and two fingers, into changes of the scale. */
export class PageZoom {
  private readonly view: Zoomable
  private readonly onPinch: () => void
  private scaleThrottleTimer: ReturnType<typeof setTimeout> | undefined
  private lastScaleTime = -Infinity
  private lastWheelTime = -Infinity
  private pinch: { readonly distance: number; readonly scale: number; lastTouches?: string } | undefined

  constructor(view: Zoomable, onPinch: () => void) {
    this.view = view
    this.onPinch = onPinch
  }

  readonly handleWheel = (event: WheelEvent): void => {
    if (!event.ctrlKey) return
    event.preventDefault()
    const target = clampScale(this.view.scale + (event.deltaY < 0 ? WHEEL_STEP : -WHEEL_STEP))
    if (this.view.isFixedScaleEnabled() || target === this.view.scale) return
    const now = performance.now()
    if (now - this.lastWheelTime >= WHEEL_BURST_MS) FusionHostApi.MCEAPI.buryingPoint?.('merge_note_zoom')
    this.lastWheelTime = now
    const step = () => {
      this.view.updateScale(target)
      this.lastScaleTime = performance.now()
    }
    this.stop()
    const wait = this.lastScaleTime + WHEEL_THROTTLE_MS - now
    if (wait > 0) this.scaleThrottleTimer = setTimeout(step, wait)
    else step()
  }

  readonly handleTouchStart = (event: TouchEvent): void => {
    if (event.touches.length !== 2) return
    event.preventDefault()
    this.pinch = { distance: getTouchDistance(event.touches), scale: this.view.scale }
  }

  readonly handleTouchMove = (event: TouchEvent): void => {
    const { pinch } = this
    if (!pinch || event.touches.length !== 2) return
    event.preventDefault()
    // scaling moves the page under fingers that rest, which is reported as a move
    const places = [...event.touches].flatMap(({ screenX, screenY }) => [screenX, screenY]).join()
    if (places === pinch.lastTouches || !pinch.distance) return
    pinch.lastTouches = places
    const target = clampScale((pinch.scale * getTouchDistance(event.touches)) / pinch.distance)
    if (target === this.view.scale) return
    this.view.updateScale(target)
    this.onPinch()
  }

  readonly handleTouchEnd = (event: TouchEvent): void => {
    if (event.touches.length < 2) this.pinch = undefined
  }

  stop(): void {
    clearTimeout(this.scaleThrottleTimer)
  }
}

function getTouchDistance([first, second]: TouchList): number {
  return first && second ? Math.hypot(first.clientX - second.clientX, first.clientY - second.clientY) : 0
}
