import { boxesMeet, type Point } from '../engine/geometry.ts'
import { MindMapOptions } from '../engine/options.ts'
import { MindMapPlugin, type PluginArguments } from '../engine/plugin_manager.ts'
import { createSvg, setAttributes } from '../engine/svg.ts'
import { AutoMove } from './auto_move.ts'

/** A press draws a rectangle when it has moved further than this on an axis, in pixels. */
const THRESHOLD = 10

/** Selects the nodes that a rectangle meets; it is drawn with the right button, or with Control held. */
export class RectSelect extends MindMapPlugin {
  private readonly autoMove = new AutoMove(this.mindMap)
  private readonly rect = createSvg('rect', { class: 'qtx-select-rect' })
  /** In the units of the drawing, so that it stays on its spot while the view moves. */
  private anchor: Point | undefined

  constructor(args: PluginArguments) {
    super(args)
    this.mindMap.on('mousedown', (event) => this.onMousedown(event))
    this.mindMap.on('mousemove', (event) => this.onMousemove(event))
    this.mindMap.on('mouseup', () => this.end())
    this.mindMap.on('set_data', () => this.end())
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
    if (!mindMap.isSelecting) mindMap.otherDraw.append(this.rect)
    mindMap.isSelecting = true
    this.autoMove.onMove(pointer, () => this.checkInNodes(anchor, mindMap.view.toDrawing(pointer)))
  }

  private checkInNodes(from: Point, to: Point): void {
    const { renderer } = this.mindMap
    const [left, top] = [Math.min(from.x, to.x), Math.min(from.y, to.y)]
    const [width, height] = [Math.abs(to.x - from.x), Math.abs(to.y - from.y)]
    setAttributes(this.rect, { x: left, y: top, width, height })
    const box = { left, top, width, height }
    const inside = renderer.nodes.filter((node) => boxesMeet(node, box))
    const isSame = inside.length === renderer.activeNodeList.length && inside.every((node) => node.data.isActive)
    if (!isSame) renderer.select(inside)
  }

  private end(): void {
    this.autoMove.clearAutoMoveTimer()
    this.rect.remove()
    this.anchor = undefined
    this.mindMap.isSelecting = false
  }
}
