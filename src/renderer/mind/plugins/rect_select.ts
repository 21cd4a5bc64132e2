import { type Box, boxesMeet, type Point } from '../engine/geometry.ts'
import { MindMapOptions } from '../engine/options.ts'
import { MindMapPlugin, type PluginArguments } from '../engine/plugin_manager.ts'
import { throttle } from '../engine/throttle.ts'
import { AutoMove } from './auto_move.ts'

/** A press draws a rectangle when it has moved further than this on an axis, in pixels. */
const THRESHOLD = 10
/** A changed selection has the map drawn again; the rectangle does not wait for that. */
const HIT_TEST_MS = 100

/** Selects the nodes that a rectangle meets; it is drawn with the right button, or with Control held. */
export class RectSelect extends MindMapPlugin {
  private readonly autoMove = new AutoMove(this.mindMap)
  /** Not part of the SVG, where each of its moves would have all lines below it drawn again. */
  private readonly rect = Object.assign(document.createElement('div'), { className: 'qtx-select-rect' })
  private readonly checkInNodes = throttle((box: Box) => this.selectIn(box), HIT_TEST_MS)
  /** In the units of the drawing, so that it stays on its spot while the view moves. */
  private anchor: Point | undefined

  constructor(args: PluginArguments) {
    super(args)
    this.mindMap.on('mousedown', (event) => this.onMousedown(event))
    this.mindMap.on('mousemove', (event) => this.onMousemove(event))
    // The context menu is about the final selection, and asks before the release reaches the window.
    this.mindMap.el.addEventListener('mouseup', () => this.end(), { capture: true, signal: this.mindMap.signal })
    this.mindMap.on('mouseup', () => this.end())
    this.mindMap.on('set_data', () => this.cancel())
  }

  override beforePluginDestroy(): void {
    this.cancel()
  }

  private cancel(): void {
    this.checkInNodes.cancel()
    this.end()
  }

  private onMousedown({ ctrlKey, metaKey, button }: MouseEvent): void {
    const { event, opt, view } = this.mindMap
    const isAsked = ctrlKey || metaKey || button === (MindMapOptions.useLeftKeySelectionRightKeyDrag ? 0 : 2)
    if (isAsked && !event.inDrag && !opt.readonly) this.anchor = view.toDrawing(event.mousedownPos)
  }

  private onMousemove({ buttons }: MouseEvent): void {
    const { mindMap, anchor } = this
    if (!anchor) return
    if (!buttons) return this.end()
    const { mousemovePos: pointer, mousemoveOffset: offset } = mindMap.event
    if (!mindMap.isSelecting && Math.max(Math.abs(offset.x), Math.abs(offset.y)) <= THRESHOLD) return
    if (!mindMap.isSelecting) mindMap.el.append(this.rect)
    mindMap.isSelecting = true
    this.autoMove.onMove(pointer, () => this.follow(anchor, mindMap.view.toDrawing(pointer)))
  }

  private follow(from: Point, to: Point): void {
    const [left, top] = [Math.min(from.x, to.x), Math.min(from.y, to.y)]
    const [width, height] = [Math.abs(to.x - from.x), Math.abs(to.y - from.y)]
    const box = { left, top, width, height }
    for (const [side, pixels] of Object.entries(this.mindMap.view.toScreen(box)))
      this.rect.style.setProperty(side, `${pixels}px`)
    this.checkInNodes(box)
  }

  private selectIn(box: Box): void {
    const { renderer } = this.mindMap
    const inside = renderer.nodes.filter((node) => boxesMeet(node, box))
    const isSame = inside.length === renderer.activeNodeList.length && inside.every((node) => node.data.isActive)
    if (!isSame) renderer.select(inside)
  }

  private end(): void {
    this.autoMove.clearAutoMoveTimer()
    this.checkInNodes.flush()
    this.rect.remove()
    this.anchor = undefined
    this.mindMap.isSelecting = false
  }
}
