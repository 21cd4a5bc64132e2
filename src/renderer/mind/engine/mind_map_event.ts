import { EventEmitter } from '../../../base/event/event_emitter.ts'
import type { DrawnNode } from './drawn_node.ts'
import type { EngineEvents } from './engine_events.ts'
import type { Point } from './geometry.ts'
import type { MindMap } from './mind_map.ts'
import { DIR, type Direction, MindMapOptions } from './options.ts'
import { throttle } from './throttle.ts'

const DRAG_REPORT_MS = 16
/** Touchpads scroll in steps up to this size, mouse wheels in larger ones. */
const PRECISE_DELTA = 10

/** The engine's events for mouse, wheel and keys, and what is held down at the moment. */
export class MindMapEvent extends EventEmitter<EngineEvents> {
  isLeftMousedown = false
  isRightMousedown = false
  isMiddleMousedown = false
  mousedownPos: Point = { x: 0, y: 0 }
  mousemovePos: Point = { x: 0, y: 0 }
  mousemoveOffset: Point = { x: 0, y: 0 }
  /** Space is held: the canvas is grabbed, also over a node. */
  inDrag = false
  readonly pressedKeys = new Set<string>()
  private readonly mindMap: MindMap
  private readonly reportDrag = throttle(() => this.tellHost(), DRAG_REPORT_MS)
  /** A press on a node or its button ends in a click that is none on the canvas. */
  private isCanvasPress = false

  constructor(mindMap: MindMap) {
    super()
    this.mindMap = mindMap
    this.bind()
  }

  /** One listener for several events, whose names are separated by blanks. */
  ons(names: string, listener: () => void): this {
    for (const name of names.split(' ')) this.on(name as keyof EngineEvents, listener)
    return this
  }

  /** The listeners end with the engine's `signal`. */
  private bind(): void {
    const { el, svg, signal } = this.mindMap
    const options = { signal }
    document.body.addEventListener('mousedown', (event) => this.emit('body_mousedown', event), options)
    document.body.addEventListener('click', (event) => this.emit('body_click', event), options)
    svg.addEventListener('mousedown', (event) => this.onSvgMousedown(event), options)
    svg.addEventListener('mouseup', (event) => this.emitForNode('node_mouseup', event), options)
    svg.addEventListener('dblclick', (event) => this.emitForNode('node_dblclick', event), options)
    svg.addEventListener('click', (event) => this.isCanvasPress && this.emit('draw_click', event), options)
    svg.addEventListener('contextmenu', (event) => this.onContextmenu(event), options)
    svg.addEventListener('mouseenter', (event) => this.onMouseenter(event), options)
    svg.addEventListener('mouseleave', (event) => this.emit('svg_mouseleave', event), options)
    el.addEventListener('mousedown', (event) => this.onMousedown(event), options)
    el.addEventListener('wheel', (event) => this.onWheel(event), { signal, passive: false })
    el.addEventListener('keydown', (event) => this.onKeydown(event), options)
    // The focus may have left the canvas while the key was held.
    window.addEventListener('keyup', (event) => this.onKeyup(event.code), options)
    window.addEventListener('mousemove', (event) => this.onMousemove(event), options)
    window.addEventListener('mouseup', (event) => this.release(event), options)
    window.addEventListener('blur', () => this.onBlur(), options)
    document.addEventListener('mouseleave', () => this.isAnyButtonDown() && this.release(), options)
    signal.addEventListener('abort', () => this.reportDrag.cancel())
  }

  private nodeUnder(event: MouseEvent): DrawnNode | undefined {
    return this.inDrag ? undefined : this.mindMap.renderer.nodeAt(this.mindMap.toPos(event.clientX, event.clientY))
  }

  private emitForNode(name: 'node_mouseup' | 'node_dblclick', event: MouseEvent): void {
    const node = this.nodeUnder(event)
    if (node) this.emit(name, node, event)
  }

  private onSvgMousedown(event: MouseEvent): void {
    const node = this.nodeUnder(event)
    const isOnButton = event.target instanceof Element && !!event.target.closest('.qtx-add-btn, .qtx-expand-btn')
    this.isCanvasPress = !node && !isOnButton
    if (this.isCanvasPress) return void this.emit('svg_mousedown', event)
    // The canvas must not pan, nor the browser move the focus out of the edit box.
    event.stopPropagation()
    event.preventDefault()
    if (node) this.emit('node_mousedown', node, event)
  }

  private isDragging(): boolean {
    if (this.inDrag && this.isLeftMousedown) return true
    return MindMapOptions.useLeftKeySelectionRightKeyDrag ? this.isRightMousedown : this.isLeftMousedown
  }

  private isAnyButtonDown(): boolean {
    return this.isLeftMousedown || this.isRightMousedown || this.isMiddleMousedown
  }

  private onMousedown(event: MouseEvent): void {
    if (event.button === 0) this.isLeftMousedown = true
    if (event.button === 1) this.isMiddleMousedown = true
    if (event.button === 2) this.isRightMousedown = true
    if (this.isDragging()) this.mindMap.el.style.cursor = 'grabbing'
    this.mousedownPos = this.mindMap.toPos(event.clientX, event.clientY)
    this.mousemoveOffset = { x: 0, y: 0 }
    this.emit('mousedown', event, this)
  }

  private onMousemove(event: MouseEvent): void {
    if (this.isLeftMousedown && event.buttons === 0) return this.release(event)
    const { x, y } = (this.mousemovePos = this.mindMap.toPos(event.clientX, event.clientY))
    this.mousemoveOffset = { x: x - this.mousedownPos.x, y: y - this.mousedownPos.y }
    this.emit('mousemove', event, this)
    if (!this.isDragging()) return
    event.preventDefault()
    this.emit('drag', event, this)
    this.reportDrag()
  }

  private tellHost(): void {
    const { view } = this.mindMap
    const { x, y } = view.getPos()
    window.EXT_API?.scaleAndOffset?.(view.scale, Math.ceil(x * devicePixelRatio), Math.ceil(y * devicePixelRatio))
    window.EXT_API?.scaleOrMove?.()
  }

  private release(event?: MouseEvent): void {
    this.isLeftMousedown = this.isRightMousedown = this.isMiddleMousedown = false
    this.emit('mouseup', event, this)
    this.mindMap.el.style.cursor = this.inDrag ? 'grab' : 'inherit'
  }

  /** Keys that are let go in another window are never reported. */
  private onBlur(): void {
    this.pressedKeys.clear()
    this.inDrag = false
    this.release()
  }

  private onWheel(event: WheelEvent): void {
    event.stopPropagation()
    event.preventDefault()
    const directions: Direction[] = []
    if (event.deltaY) directions.push(event.deltaY < 0 ? DIR.UP : DIR.DOWN)
    if (event.deltaX) directions.push(event.deltaX < 0 ? DIR.LEFT : DIR.RIGHT)
    this.emit('mousewheel', event, directions, this, Math.abs(event.deltaY) <= PRECISE_DELTA)
  }

  private onContextmenu(event: MouseEvent): void {
    event.preventDefault()
    if (!event.ctrlKey) this.emit('contextmenu', event)
  }

  private onKeydown(event: KeyboardEvent): void {
    if (this.pressedKeys.has(event.code)) return
    this.pressedKeys.add(event.code)
    if (event.code === 'Space' && !this.mindMap.renderer.textEdit.isEditing()) {
      this.inDrag = true
      this.mindMap.el.style.cursor = 'grab'
    }
    this.emit('keydown', event)
  }

  private onKeyup(code: string): void {
    this.pressedKeys.delete(code)
    if (code !== 'Space') return
    this.inDrag = false
    this.mindMap.el.style.cursor = 'inherit'
  }

  /** The keyboard follows the pointer, but never out of a field in which someone is writing. */
  private onMouseenter(event: MouseEvent): void {
    this.emit('svg_mouseenter', event)
    if (this.mindMap.opt.deviceType !== 'eink') this.mindMap.focusUnlessWriting()
  }
}
