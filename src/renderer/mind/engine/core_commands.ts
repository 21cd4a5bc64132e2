import { generalizationText, removeGeneralization, setGeneralization } from '../data/generalization.ts'
import { createNodeRecord, type MindMapNode, type NodeData, walkTree } from '../data/mind_map_node.ts'
import type { DrawnNode } from './drawn_node.ts'
import type { MindMap } from './mind_map.ts'
import { MindMapOptions } from './options.ts'
import { writeFields } from './text_commit.ts'
import {
  appendChildren,
  copiesFor,
  insertParent,
  insertSiblings,
  moveNodes,
  replaceNode,
  siblingOf,
  topmostNodes,
} from './tree_edits.ts'

type Nodes = readonly DrawnNode[]

/** The standard commands. Each leaves the map drawn. */
export function registerCoreCommands(mindMap: MindMap): void {
  const { command, renderer } = mindMap
  const restore = (tree: MindMapNode | undefined) => tree && renderer.restore(tree)
  // A text being typed is committed first, so that it is a step of its own and can be redone.
  for (const name of ['BACK', 'FORWARD'] as const) command.add(name, () => mindMap.emit('save_edit_status'))
  command.add('BACK', () => restore(command.back()))
  command.add('FORWARD', () => restore(command.forward()))
  command.add('SELECT_ALL', () => renderer.select(renderer.nodes))
  command.add('SET_NODE_ACTIVE', (node, isActive) =>
    isActive ? renderer.addNodeToActiveList(node) : renderer.removeNodeFromActiveList(node),
  )
  command.add('CLEAR_ACTIVE_NODE', () => {
    renderer.select([])
    mindMap.emit('change_node_inActive')
  })
  registerInsertions(mindMap)
  registerMoves(mindMap)
  registerRemovals(mindMap)
  registerFields(mindMap)
  registerGeneralizations(mindMap)
}

/** The nodes that a command works on, with any text being typed committed. */
function targetsOf({ renderer }: MindMap, at: Nodes = []): DrawnNode[] {
  renderer.textEdit.hideEditTextBox()
  return topmostNodes(at.length ? at : renderer.activeNodeList, renderer.nodes)
}

function registerInsertions(mindMap: MindMap): void {
  const { command, renderer } = mindMap
  const insert = (edit: boolean, at: Nodes | undefined, add: (node: DrawnNode) => readonly MindMapNode[]) => {
    const records = targetsOf(mindMap, at).flatMap(add)
    if (!records.length) return
    renderer.render()
    renderer.select(records.flatMap((record) => renderer.findNodeByUid(record.data.uid ?? '') ?? []))
    if (edit && renderer.onlyActiveNode) mindMap.emit('node_dblclick', renderer.onlyActiveNode)
  }
  const copies = (trees: readonly MindMapNode[]) => (trees.length ? copiesFor(renderer.renderTree, trees) : [])
  command.add('INSERT_NODE', (edit = true, at, data, children = [], direction) =>
    insert(edit, at, (node) => insertSiblings(node, [createNodeRecord(data, copies(children))], direction === 'UP')),
  )
  command.add('INSERT_CHILD_NODE', (edit = true, at, data) =>
    insert(edit, at, (node) => appendChildren(node, [createNodeRecord(data)])),
  )
  command.add('INSERT_PARENT_NODE', (edit = true, at) => insert(edit, at, insertParent))
  command.add('INSERT_MULTI_NODE', (at, trees) => insert(false, at, (node) => insertSiblings(node, copies(trees))))
  command.add('INSERT_MULTI_CHILD_NODE', (at, trees) =>
    insert(false, at, (node) => appendChildren(node, copies(trees))),
  )
}

function registerMoves(mindMap: MindMap): void {
  const { command, renderer, view } = mindMap
  const move = (nodes: Nodes, target: DrawnNode, place: 'into' | 'before' | 'after') => {
    if (nodes.length) moveNodes(targetsOf(mindMap, nodes), target, place)
    renderer.render()
  }
  const moveActive = (targetFor: (node: DrawnNode) => DrawnNode | undefined, place: 'before' | 'after') => {
    const [node] = renderer.activeNodeList
    const target = node && targetFor(node)
    if (!node || !target) return
    move([node], target, place)
    view.reveal(node)
  }
  command.add('INSERT_AFTER', (nodes, target) => move(nodes, target, 'after'))
  command.add('INSERT_BEFORE', (nodes, target) => move(nodes, target, 'before'))
  command.add('MOVE_NODE_TO', (nodes, target) => move(nodes, target, 'into'))
  command.add('UP_NODE', () => moveActive((node) => siblingOf(node, -1), 'before'))
  command.add('DOWN_NODE', () => moveActive((node) => siblingOf(node, 1), 'after'))
  command.add('MOVE_UP_ONE_LEVEL', () => moveActive((node) => node.parent, 'after'))
}

function registerRemovals(mindMap: MindMap): void {
  const { command, renderer, view } = mindMap
  const remove = (at: Nodes | undefined, takeOut: (node: DrawnNode) => void) => {
    const targets = targetsOf(mindMap, at)
    const summaries = at?.length ? [] : renderer.activeNodeList.filter((node) => node.isGeneralization)
    for (const { parent } of summaries) if (parent) removeGeneralization(parent.data)
    const [first] = targets
    if (!first) return renderer.render()
    const next = targets.length > 1 ? undefined : (siblingOf(first, 1) ?? siblingOf(first, -1) ?? first.parent ?? first)
    targets.forEach(takeOut)
    renderer.render()
    renderer.select(next ? [next] : [])
    if (next) view.reveal(next)
    else view.transform()
  }
  // A map always has its root: removing it removes what hangs on it.
  command.add('REMOVE_NODE', (at) =>
    remove(at, (node) => (node.isRoot ? (node.nodeData.children = []) : replaceNode(node, []))),
  )
  command.add('REMOVE_CURRENT_NODE', () => remove([], (node) => replaceNode(node, node.nodeData.children ?? [])))
}

function registerGeneralizations(mindMap: MindMap): void {
  const { command, renderer } = mindMap
  command.add('ADD_GENERALIZATION', () => {
    const branches = targetsOf(mindMap).filter((node) => !node.isRoot)
    if (!branches.length) return
    for (const { data } of branches)
      setGeneralization(data, generalizationText(data) ?? MindMapOptions.defaultGeneralizationText)
    renderer.render()
    renderer.select(branches.flatMap((node) => node.generalizationNode ?? []))
    if (renderer.onlyActiveNode) mindMap.view.reveal(renderer.onlyActiveNode)
  })
  command.add('REMOVE_GENERALIZATION', () => {
    for (const { data } of targetsOf(mindMap)) removeGeneralization(data)
    renderer.render()
  })
}

function registerFields(mindMap: MindMap): void {
  const { command, renderer, view } = mindMap
  const set = (node: DrawnNode, fields: NodeData) => {
    writeFields(node, fields)
    renderer.render()
  }
  const changeAll = (change: (data: NodeData, layerIndex: number) => void) => {
    if (renderer.renderTree)
      walkTree(renderer.renderTree, undefined, ({ data }, _parent, _isRoot, layer) => change(data, layer))
    renderer.render()
    view.transform()
  }
  const expandToLevel = (level: number) => changeAll((data, layer) => (data.expand = layer < level))
  command.add('SET_NODE_DATA', set)
  command.add('SET_NODE_TEXT', (node, text) => set(node, { text }))
  command.add('SET_NODE_IMAGE', (node, { url, title, width, height }) =>
    set(node, {
      image: url,
      imageTitle: title,
      imageSize: { width, height, custom: false },
      // Marked as text, the node would not show the picture.
      ...(node.data._showType === 1 && { _showType: undefined }),
    }),
  )
  command.add('SET_NODE_CUSTOM_POSITION', (node, customLeft, customTop) => set(node, { customLeft, customTop }))
  command.add('SET_NODE_EXPAND', (node, expand) => {
    if (!node.nodeData.children?.length) return
    const { top } = node
    set(node, { expand })
    // The node stays under the pointer; the rest of the map makes room.
    view.translateY((top - node.top) * view.scale)
  })
  command.add('EXPAND_ALL', () => expandToLevel(Infinity))
  command.add('UNEXPAND_ALL', () => expandToLevel(1))
  command.add('UNEXPAND_TO_LEVEL', expandToLevel)
  command.add('RESET_LAYOUT', () =>
    changeAll((data) => {
      delete data.customLeft
      delete data.customTop
    }),
  )
}
