import { afterEach, expect, test, vi } from 'vitest'
import { ZoomController } from './zoom_controller.ts'

let zoom: ZoomController | undefined

afterEach(() => {
  zoom?.destroy()
  document.body.replaceChildren()
  vi.useRealTimers()
})

/** A picture of 100 × 50 px in a view of 400 × 300 px that does not begin at the page's corner. */
function show(): { picture: HTMLElement; view: HTMLElement; place: () => number[] } {
  document.body.innerHTML =
    '<div style="position:absolute;left:60px;top:20px;width:400px;height:300px"><div id="pic" style="width:100px;height:50px"></div></div>'
  const picture = document.querySelector<HTMLElement>('#pic')
  const view = picture?.parentElement
  if (!picture || !view) throw new Error('no picture')
  const place = () => {
    const [box, frame] = [picture.getBoundingClientRect(), view.getBoundingClientRect()]
    return [box.left - frame.left, box.top - frame.top, box.width, box.height].map(Math.round)
  }
  return { picture, view, place }
}

test('zooms in steps between its limits and stays in the middle', () => {
  const { place } = show()
  zoom = new ZoomController('pic')
  expect(place()).toEqual([150, 125, 100, 50])
  for (let step = 0; step < 11; step += 1) zoom.zoomIn()
  expect(zoom.scale).toBeCloseTo(2.1)
  zoom.zoomIn(0, 0, 99)
  expect(zoom.scale).toBe(20)
  const before = place()
  zoom.zoomIn()
  expect(place()).toEqual(before)
  zoom.zoomOut(undefined, undefined, 0.1)
  zoom.zoomOut()
  expect([zoom.scale, ...place()]).toEqual([0.5, 175, 138, 50, 25])
})

test('turns by quarters about the middle; after a reset it begins anew', () => {
  const { place } = show()
  zoom = new ZoomController('pic')
  const turns = [1, 2, 3, 4, 5].map(() => {
    zoom?.rotate()
    return [zoom?.rotateD, ...place()]
  })
  const [upright, sideways] = [
    [150, 125, 100, 50],
    [175, 100, 50, 100],
  ]
  expect(turns).toEqual([
    [90, ...sideways],
    [180, ...upright],
    [270, ...sideways],
    [360, ...upright],
    [90, ...sideways],
  ])
  expect([zoom.reset(), zoom.rotateD, ...place()]).toEqual([true, 0, ...upright])
})

test.each([
  ['a turn away', { deltaY: -100, ctrlKey: true }, 1.02429],
  ['a turn towards the user, in lines', { deltaY: 300, deltaMode: 1, ctrlKey: true }, 0.976286],
  ['no key held', { deltaY: -100 }, 1],
])('the wheel: %s', (_case, init, scale) => {
  const { view } = show()
  zoom = new ZoomController('pic')
  const event = new WheelEvent('wheel', { ...init, cancelable: true })
  view.dispatchEvent(event)
  expect(zoom.scale).toBeCloseTo(scale, 5)
  expect(event.defaultPrevented).toBe(scale !== 1)
})

test('a pan moves a large picture and leaves no gap behind', () => {
  vi.useFakeTimers()
  const { view, place } = show()
  zoom = new ZoomController('pic')
  zoom.zoomIn(0, 0, 8)
  const drag = (x: number) => {
    view.dispatchEvent(new MouseEvent('mousedown', { screenX: 0 }))
    view.dispatchEvent(new MouseEvent('mousemove', { screenX: x }))
    view.dispatchEvent(new MouseEvent('mouseup'))
  }
  drag(-100)
  const [left = 0] = place()
  vi.advanceTimersByTime(200)
  expect(place()[0]).toBe(left)
  drag(-900)
  vi.advanceTimersByTime(200)
  expect(place()[0]).toBe(400 - 800)
  drag(900)
  vi.advanceTimersByTime(200)
  expect(place()[0]).toBe(0)
})

test('waits for its element, and no longer once it is destroyed', () => {
  vi.useFakeTimers()
  zoom = new ZoomController('pic')
  vi.advanceTimersByTime(250)
  show()
  expect(zoom.root).toBeUndefined()
  vi.advanceTimersByTime(50)
  expect(zoom.root?.id).toBe('pic')
  zoom.destroy()
  expect([zoom.root, vi.getTimerCount()]).toEqual([undefined, 0])
})
