/*
 * Turns shortcuts, mouse drags and wheel turns into calls on the map's view. A press stores the
 * view's position in sx and sy, and the drag events after it place the view relative to that
 * start. The wheel zooms while Ctrl or Meta is held and pans otherwise.
 */
import type { MindMap } from './mind_map.ts'
import { DIR, type Direction, MindMapOptions } from './options.ts'

/** Pan and zoom by keys, wheel and dragging the canvas. */
export function bindViewInput(mindMap: MindMap): void {
  const { view, keyCommand, renderer } = mindMap
  let isNodeDragging = false

  keyCommand.addShortcut('Control+=', () => view.enlarge())
  keyCommand.addShortcut('Control+-', () => view.narrow())
  keyCommand.addShortcut('Control+i', () => view.fit())

  mindMap.on('node_dragging', () => (isNodeDragging = true))
  mindMap.on('node_dragend', () => (isNodeDragging = false))
  // Clears the flag even when no node_dragend comes, or the canvas would stay fixed.
  mindMap.on('mouseup', () => (isNodeDragging = false))
  mindMap.on('mousedown', (event) => {
    if (MindMapOptions.isDisableDrag) return
    event.preventDefault()
    mindMap.focus()
    Object.assign(view, { sx: view.x, sy: view.y })
  })
  mindMap.on('drag', (event, { mousemoveOffset }) => {
    event.stopPropagation()
    if (event.ctrlKey || event.metaKey || MindMapOptions.isDisableDrag || isNodeDragging || mindMap.isSelecting) return
    if (renderer.activeNodeList.length) mindMap.execCommand('CLEAR_ACTIVE_NODE')
    // Added to the stored start, so the offset has to be the whole way since the press: from sx
    // 40, offsets 5 and then 15 give 45 and 55.
    view.translateTo(view.sx + mousemoveOffset.x, view.sy + mousemoveOffset.y)
  })
  mindMap.on('mousewheel', (event, directions, _dispatcher, isPrecise) => {
    if (event.ctrlKey || event.metaKey) zoomByWheel(mindMap, event, directions, isPrecise)
    else panByWheel(mindMap, event, isPrecise)
  })
}

function zoomByWheel(mindMap: MindMap, event: WheelEvent, directions: Direction[], isPrecise: boolean): void {
  const { x, y } = mindMap.toPos(event.clientX, event.clientY)
  // A horizontal turn counts for zooming only when the device is not precise.
  const has = (vertical: Direction, horizontal: Direction) =>
    directions.includes(vertical) || (!isPrecise && directions.includes(horizontal))
  if (has(DIR.UP, DIR.LEFT)) mindMap.view.enlarge(x, y, isPrecise)
  else if (has(DIR.DOWN, DIR.RIGHT)) mindMap.view.narrow(x, y, isPrecise)
}

function panByWheel({ view }: MindMap, { deltaX, deltaY, shiftKey }: WheelEvent, isPrecise: boolean): void {
  const { mousewheelMoveStep, translateRatio } = MindMapOptions
  // A precise delta is used as it is; otherwise only its sign counts, so 120 and 3 both move one
  // step. The minus moves the view against the turn.
  const amount = (delta: number) => -(isPrecise ? delta : Math.sign(delta) * mousewheelMoveStep) * translateRatio
  // With Shift some systems report the turn as a horizontal one already.
  if (shiftKey) view.translateX(amount(deltaY || deltaX))
  else view.translateXY(amount(deltaX), amount(deltaY))
}
