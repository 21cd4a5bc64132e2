import { type NodeData, walkTree } from '../data/mind_map_node.ts'
import type { MindMap } from './mind_map.ts'
import { DEFAULT_THEME } from './theme.ts'

/** A node's own style is kept in its data, under the keys of the theme. */
const STYLE_KEYS = [
  ...Object.keys(DEFAULT_THEME.node),
  'shape',
  'fontStyle',
  'textDecoration',
  'lineColor',
  'lineWidth',
]

/** Commands for what a host may keep with a node. These fields are stored and undone, but not drawn. */
export function registerNodeFieldCommands(mindMap: MindMap): void {
  const { command, renderer } = mindMap
  const removeStyles = (data: NodeData) => {
    for (const key of STYLE_KEYS) Reflect.deleteProperty(data, key)
  }
  command.add('SET_NODE_STYLE', ({ data }, key, value) => Object.assign(data, { [key]: value }))
  command.add('SET_NODE_STYLES', ({ data }, styles) => Object.assign(data, styles))
  command.add('SET_NODE_SHAPE', ({ data }, shape) => Object.assign(data, { shape }))
  command.add('SET_NODE_ICON', ({ data }, icon) => Object.assign(data, { icon }))
  command.add('SET_NODE_TAG', ({ data }, tag) => Object.assign(data, { tag }))
  command.add('SET_NODE_NOTE', ({ data }, note) => Object.assign(data, { note }))
  command.add('SET_NODE_HYPERLINK', ({ data }, hyperlink) => Object.assign(data, { hyperlink }))
  command.add('SET_NODE_ATTACHMENT', ({ data }, attachment) => Object.assign(data, { attachment }))
  command.add('REMOVE_CUSTOM_STYLES', ({ data }) => removeStyles(data))
  command.add('REMOVE_ALL_NODE_CUSTOM_STYLES', () => {
    if (renderer.renderTree) walkTree(renderer.renderTree, undefined, ({ data }) => removeStyles(data))
  })
}
