import type { DrawnNode } from '../engine/drawn_node.ts'
import type { Box, Point } from '../engine/geometry.ts'
import { linePath } from '../engine/layout.ts'
import { NodeElement } from '../engine/node_element.ts'
import { MindMapOptions } from '../engine/options.ts'
import { MindMapPlugin, type PluginArguments } from '../engine/plugin_manager.ts'
import { createSvg, setAttributes } from '../engine/svg.ts'
import { topmostNodes } from '../engine/tree_edits.ts'
import { AutoMove } from './auto_move.ts'
import { type DropTarget, findDropTarget } from './drop_target.ts'

/** A press becomes a drag when it has moved further than this on an axis, in pixels. */
const DRAG_THRESHOLD = 10
const COMMANDS = { into: 'MOVE_NODE_TO', before: 'INSERT_BEFORE', after: 'INSERT_AFTER' } as const

interface Press {
  readonly node: DrawnNode
  readonly at: Point
}

interface Dragging {
  readonly nodes: readonly DrawnNode[]
  /** With all that hangs on them. */
  readonly moving: ReadonlySet<DrawnNode>
  readonly clone: SVGGElement
  /** The drag image's box, relative to the pointer. */
  readonly image: Box
  target?: DropTarget | undefined
}

/** Drags a node, or the selection, into, before or after another node. */
export class Drag extends MindMapPlugin {
  private readonly autoMove = new AutoMove(this.mindMap)
  private readonly placeholder = createSvg('rect', { class: 'qtx-drag-placeholder', rx: 5 })
  private readonly placeHolderLine = createSvg('path', { class: 'qtx-drag-line' })
  private press: Press | undefined
  private dragging: Dragging | undefined

  constructor(args: PluginArguments) {
    super(args)
    const { mindMap } = this
    mindMap.on('node_mousedown', (node, event) => {
      const isDraggable = !mindMap.opt.readonly && !node.isRoot && !node.isGeneralization
      if (isDraggable && event.button === 0) this.press = { node, at: mindMap.toPos(event.clientX, event.clientY) }
    })
    mindMap.on('mousemove', (event) => this.onMousemove(event))
    // Without an event the window has lost the focus.
    mindMap.on('mouseup', (event) => (event ? this.drop() : this.reset()))
    mindMap.on('set_data', () => this.reset())
    // the focus may be anywhere while the mouse is held
    window.addEventListener('keydown', (event) => this.onKeydown(event), { capture: true, signal: mindMap.signal })
  }

  private onKeydown(event: KeyboardEvent): void {
    if (event.key !== 'Escape' || !this.dragging) return
    event.stopPropagation()
    this.reset()
  }

  private onMousemove(event: MouseEvent): void {
    const { mindMap, press } = this
    if (!press) return
    if (!event.buttons) return this.reset()
    event.preventDefault()
    const pointer = mindMap.toPos(event.clientX, event.clientY)
    const distance = Math.max(Math.abs(pointer.x - press.at.x), Math.abs(pointer.y - press.at.y))
    if (!this.dragging && distance <= DRAG_THRESHOLD) return
    mindMap.emit('node_dragging', press.node)
    const dragging = (this.dragging ??= this.start(press))
    this.autoMove.onMove(pointer, () => this.follow(dragging, mindMap.view.toDrawing(pointer)))
  }

  private start({ node, at }: Press): Dragging {
    const { renderer, view, otherDraw, opt } = this.mindMap
    const chosen = node.data.isActive ? renderer.activeNodeList.filter((one) => !one.isRoot) : [node]
    const nodes = topmostNodes(chosen, renderer.nodes)
    const moving = new Set(nodes)
    for (const one of renderer.nodes) if (one.parent && moving.has(one.parent)) moving.add(one)
    renderer.painter.movingNodes = moving
    this.mindMap.execCommand('CLEAR_ACTIVE_NODE')

    const clone = otherDraw.appendChild(createSvg('g', { class: 'qtx-drag-clone' }))
    if (nodes.length > 1) {
      const { width, height } = MindMapOptions.dragMultiNodeRectConfig
      const image = { left: -width / 2, top: -height / 2, width, height }
      clone.append(createSvg('rect', { class: 'qtx-drag-placeholder', width, height, rx: height / 2 }))
      return { nodes, moving, clone, image }
    }
    const [only = node] = nodes
    const grab = view.toDrawing(at)
    clone.append(NodeElement.pictureOf(only, opt))
    const image = { left: node.left - grab.x, top: node.top - grab.y, width: only.width, height: only.height }
    return { nodes, moving, clone, image }
  }

  private follow(dragging: Dragging, pointer: Point): void {
    const image = { ...dragging.image, left: pointer.x + dragging.image.left, top: pointer.y + dragging.image.top }
    setAttributes(dragging.clone, { transform: `translate(${image.left} ${image.top})` })
    dragging.target = findDropTarget(this.mindMap, dragging.moving, pointer, image)
    this.showPlaceholder(dragging.target)
  }

  private showPlaceholder(target: DropTarget | undefined): void {
    const parent = target?.place === 'into' ? target.node : target?.node.parent
    if (!target || !parent) {
      this.placeholder.remove()
      this.placeHolderLine.remove()
      return
    }
    const { left, top, width, height } = target.box
    setAttributes(this.placeholder, { x: left, y: top, width, height })
    setAttributes(this.placeHolderLine, { d: linePath(parent, target.box) })
    this.mindMap.otherDraw.prepend(this.placeHolderLine, this.placeholder)
  }

  private drop(): void {
    const { mindMap, dragging } = this
    this.reset()
    if (!dragging) return
    const { nodes, target } = dragging
    // An undo during the drag may have taken the target away.
    if (target && mindMap.renderer.findNodeByUid(target.node.uid) === target.node)
      mindMap.execCommand(COMMANDS[target.place], nodes, target.node)
    const uidIf = (place: DropTarget['place']) => (target?.place === place ? target.node.uid : '')
    mindMap.emit('node_dragend', {
      overlapNodeUid: uidIf('into'),
      prevNodeUid: uidIf('after'),
      nextNodeUid: uidIf('before'),
    })
  }

  private reset(): void {
    const { painter } = this.mindMap.renderer
    const { dragging } = this
    this.press = this.dragging = undefined
    if (!dragging) return
    this.autoMove.clearAutoMoveTimer()
    dragging.clone.remove()
    this.showPlaceholder(undefined)
    painter.movingNodes = new Set()
    painter.paint()
  }
}
