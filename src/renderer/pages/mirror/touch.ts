import type { MirrorTouch } from '../../../base/mirror.ts'

const PRESS = 0
const RELEASE = 1
const MOVE = 2
/** The mark under the pointer: discs, the largest first. */
const DISCS = [
  [12, '#BEBEBE'],
  [8, '#D3D3D3'],
  [5, '#BEBEBE'],
] as const

/** Reports what the pointer does on the surface, in the surface's own pixels, and marks where it presses. */
export function initTouch(surface: HTMLCanvasElement, sendFunc: (touch: MirrorTouch) => void): void {
  let isPressing = false
  const context = surface.getContext('2d')
  const clear = () => context?.clearRect(0, 0, surface.width, surface.height)

  const mark = (x: number, y: number) => {
    clear()
    for (const [radius, colour] of DISCS) {
      if (!context) return
      context.fillStyle = colour
      context.beginPath()
      context.arc(x, y, radius, 0, 2 * Math.PI)
      context.fill()
    }
  }
  const press = (event: MouseEvent, evt: typeof PRESS | typeof MOVE) => {
    event.preventDefault()
    mark(event.offsetX, event.offsetY)
    sendFunc({ x: event.offsetX, y: event.offsetY, evt })
  }

  surface.addEventListener('mousedown', (event) => {
    isPressing = true
    press(event, PRESS)
  })
  // the ordinary moves come once for each picture that the browser draws, and would cut the corners of fast strokes
  surface.addEventListener('pointerrawupdate', (event) => {
    if (isPressing && event instanceof PointerEvent) for (const one of event.getCoalescedEvents()) press(one, MOVE)
  })
  surface.addEventListener('mouseup', ({ offsetX: x, offsetY: y }) => {
    isPressing = false
    clear()
    sendFunc({ x, y, evt: RELEASE })
  })
  surface.addEventListener('mouseleave', () => {
    isPressing = false
    clear()
    sendFunc({ x: 0, y: 0 })
  })
}
