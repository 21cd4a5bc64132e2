import type { MindMapNode, NodeData } from '../data/mind_map_node.ts'
import type { DrawnNode } from './drawn_node.ts'

type Nodes = readonly DrawnNode[]

/** A pen stroke, in device pixels. */
export interface Gesture {
  readonly downX: number
  readonly downY: number
  readonly upX: number
  readonly upY: number
}

/**
 * Every command with its arguments: the core's in upper case, those of plug-ins in lower case. `edit` opens the new
 * node's text for typing; an empty `at` means the selected nodes.
 */
export interface Commands {
  SELECT_ALL: []
  BACK: []
  FORWARD: []
  INSERT_NODE: [edit?: boolean, at?: Nodes, data?: NodeData | null, children?: MindMapNode[], direction?: 'UP']
  INSERT_MULTI_NODE: [at: Nodes, trees: readonly MindMapNode[]]
  INSERT_CHILD_NODE: [edit?: boolean, at?: Nodes, data?: NodeData]
  INSERT_MULTI_CHILD_NODE: [at: Nodes, trees: readonly MindMapNode[]]
  INSERT_PARENT_NODE: [edit?: boolean, at?: Nodes]
  UP_NODE: []
  DOWN_NODE: []
  MOVE_UP_ONE_LEVEL: []
  INSERT_AFTER: [nodes: Nodes, target: DrawnNode]
  INSERT_BEFORE: [nodes: Nodes, target: DrawnNode]
  MOVE_NODE_TO: [nodes: Nodes, target: DrawnNode]
  REMOVE_NODE: [at?: Nodes]
  REMOVE_CURRENT_NODE: []
  SET_NODE_ACTIVE: [node: DrawnNode, isActive: boolean]
  CLEAR_ACTIVE_NODE: []
  SET_NODE_EXPAND: [node: DrawnNode, isExpanded: boolean]
  EXPAND_ALL: []
  UNEXPAND_ALL: []
  UNEXPAND_TO_LEVEL: [level: number]
  SET_NODE_DATA: [node: DrawnNode, fields: NodeData]
  SET_NODE_TEXT: [node: DrawnNode, text: string]
  SET_NODE_IMAGE: [node: DrawnNode, image: { url: string; title: string; width: number; height: number }]
  SET_NODE_CUSTOM_POSITION: [node: DrawnNode, left: number, top: number]
  SET_NODE_STYLE: [node: DrawnNode, key: string, value: unknown]
  SET_NODE_STYLES: [node: DrawnNode, styles: Readonly<Record<string, unknown>>]
  SET_NODE_SHAPE: [node: DrawnNode, shape: string]
  SET_NODE_ICON: [node: DrawnNode, icons: string[]]
  SET_NODE_TAG: [node: DrawnNode, tags: string[]]
  SET_NODE_NOTE: [node: DrawnNode, note: string]
  SET_NODE_HYPERLINK: [node: DrawnNode, address: string]
  SET_NODE_ATTACHMENT: [node: DrawnNode, address: string]
  REMOVE_CUSTOM_STYLES: [node: DrawnNode]
  REMOVE_ALL_NODE_CUSTOM_STYLES: []
  ADD_GENERALIZATION: []
  REMOVE_GENERALIZATION: []
  RESET_LAYOUT: []
  GO_TARGET_NODE: [target: DrawnNode | string, done?: (node: DrawnNode) => void]
  CUT_NODE: [done?: (removed: Nodes) => void]
  PASTE_NODE: [trees: readonly MindMapNode[], asSiblings?: boolean]
  ADD_FLOAT_BUTTON_NODE: [node: DrawnNode]
  HIDE_FLOAT_BUTTON_NODE: []
  GESTURE: [stroke: Gesture]
  export_png: [name: string]
  export_thumbnail: [name: string]
  export_md: [name: string]
  import_md: [markdown: string, done?: () => void]
  import_md_no_change: [markdown: string, done?: () => void]
  show_outline: []
  hide_outline: []
  undo_outline: []
  redo_outline: []
}

export type CommandName = keyof Commands
export type CommandHandler<K extends CommandName> = (...args: Commands[K]) => void
