import { createNodeRecord, deepCopy, ensureUniqueUids, type MindMapNode } from '../data/mind_map_node.ts'
import { uidMap } from '../data/snapshots.ts'
import type { DrawnNode } from './drawn_node.ts'

/** Changes of the live tree's shape. They draw nothing; those that add nodes return the new records. */

type Nodes = readonly DrawnNode[]

/** Those without an ancestor in the list, in the order of `allNodes`. Summaries are no part of the tree. */
export function topmostNodes(nodes: Nodes, allNodes: Nodes): DrawnNode[] {
  const listed = new Set(nodes)
  const isBelowListed = ({ parent }: DrawnNode): boolean => !!parent && (listed.has(parent) || isBelowListed(parent))
  return allNodes.filter((node) => listed.has(node) && !node.isGeneralization && !isBelowListed(node))
}

/** Copies that share no uid with the tree. */
export function copiesFor(tree: MindMapNode | undefined, records: readonly MindMapNode[]): MindMapNode[] {
  const taken = new Set([...uidMap(tree).keys()].map(String))
  const copies = records.map(deepCopy)
  for (const copy of copies) ensureUniqueUids(copy, taken)
  return copies
}

export function appendChildren(parent: DrawnNode, records: readonly MindMapNode[]): readonly MindMapNode[] {
  parent.nodeData.children = [...(parent.nodeData.children ?? []), ...records]
  if (!parent.isExpanded) parent.data.expand = true
  return records
}

/** The root has no siblings. */
export function insertSiblings(
  node: DrawnNode,
  records: readonly MindMapNode[],
  isBefore = false,
): readonly MindMapNode[] {
  replaceNode(node, isBefore ? [...records, node.nodeData] : [node.nodeData, ...records])
  return node.isRoot ? [] : records
}

export function insertParent(node: DrawnNode): readonly MindMapNode[] {
  const record = createNodeRecord(null, [node.nodeData])
  replaceNode(node, [record])
  return node.isRoot ? [] : [record]
}

export function replaceNode({ parent, nodeData }: DrawnNode, records: readonly MindMapNode[]): void {
  if (parent)
    parent.nodeData.children = parent.nodeData.children?.flatMap((one) => (one === nodeData ? records : [one]))
}

/** Nodes that would land on or below themselves stay where they are. */
export function moveNodes(nodes: Nodes, target: DrawnNode, place: 'into' | 'before' | 'after'): void {
  if (target.isGeneralization || (place !== 'into' && target.isRoot)) return
  const moved = nodes.filter((node) => node !== target && !node.isAncestor(target))
  if (!moved.length) return
  for (const node of moved) replaceNode(node, [])
  const records = moved.map((node) => node.nodeData)
  if (place === 'into') appendChildren(target, records)
  else insertSiblings(target, records, place === 'before')
}

export function siblingOf(node: DrawnNode, distance: number): DrawnNode | undefined {
  return node.parent?.children[node.parent.children.indexOf(node) + distance]
}
