import type { MindMapNode } from '../data/mind_map_node.ts'
import type { NodeChange } from '../data/snapshots.ts'
import type { DrawnNode } from './drawn_node.ts'
import type { MindMapEvent } from './mind_map_event.ts'
import type { Direction } from './options.ts'
import type { ViewData } from './view.ts'

/** Every event of an engine with its arguments, those of the pointer among them. */
export type EngineEvents = {
  node_tree_render_end: []
  set_data: []
  update_data: []
  /** The tree is the history's own: read it, never change it. */
  data_change: [tree: MindMapNode]
  data_change_detail: [changes: NodeChange[]]
  back_forward: [index: number, length: number]
  view_data_change: [viewData: ViewData]
  scale: [scale: number]
  translate: [x: number, y: number]
  resize: []
  beforeDestroy: []

  node_mousedown: [node: DrawnNode, event: MouseEvent]
  node_mouseup: [node: DrawnNode, event: MouseEvent]
  shift_click_node: [node: DrawnNode, event: MouseEvent]
  node_dblclick: [node: DrawnNode, event?: MouseEvent]
  before_node_active: []
  /** With a node only when it is the one selected. */
  node_active: [node: DrawnNode | undefined, previous: readonly DrawnNode[]]
  change_node_inActive: []
  expand_btn_click: [node: DrawnNode]
  node_img_dblclick: [node: DrawnNode, event: MouseEvent]
  node_img_mouseenter: [node: DrawnNode, image: SVGImageElement, event: MouseEvent]
  node_img_mouseleave: [node: DrawnNode, image: SVGImageElement, event: MouseEvent]
  node_img_mousemove: [node: DrawnNode, image: SVGImageElement, event: MouseEvent]
  node_dragging: [node: DrawnNode]
  node_dragend: [place: { overlapNodeUid: string; prevNodeUid: string; nextNodeUid: string }]

  save_edit_status: []
  before_show_text_edit: []
  hide_text_edit: [box: HTMLElement, activeNodes: readonly DrawnNode[], node: DrawnNode]
  node_text_edit_change: [change: { node: DrawnNode; text: string }]

  body_mousedown: [event: MouseEvent]
  body_click: [event: MouseEvent]
  /** These two are about the empty canvas, not about nodes. */
  draw_click: [event: MouseEvent]
  svg_mousedown: [event: MouseEvent]
  svg_mouseenter: [event: MouseEvent]
  svg_mouseleave: [event: MouseEvent]
  mousedown: [event: MouseEvent, dispatcher: MindMapEvent]
  mousemove: [event: MouseEvent, dispatcher: MindMapEvent]
  drag: [event: MouseEvent, dispatcher: MindMapEvent]
  /** Without an event when the release is inferred. */
  mouseup: [event: MouseEvent | undefined, dispatcher: MindMapEvent]
  mousewheel: [event: WheelEvent, directions: Direction[], dispatcher: MindMapEvent, isPrecise: boolean]
  contextmenu: [event: MouseEvent]
  keydown: [event: KeyboardEvent]
}
