import { isRecord } from '../../../base/is_record.ts'
import { deepCopy, type MindMapNode, type NodeData } from './mind_map_node.ts'

/**
 * A copy of the tree that is never changed. Whatever is as in `previous` is shared with it, so a snapshot costs only
 * the changed nodes, and one of an unchanged tree is `previous` itself. The selection is no change.
 */
export function takeSnapshot(tree: MindMapNode, previous?: MindMapNode): MindMapNode {
  const known = uidMap(previous)
  const visit = (node: MindMapNode, old = known.get(node.data.uid)): MindMapNode => {
    const children = node.children?.map((child) => visit(child))
    const data = old && isSameData(old.data, node.data) ? old.data : deepCopy(node.data)
    if (data === old?.data && isSameList(old.children, children)) return old
    return { ...node, data, ...(children && { children }) }
  }
  return visit(tree)
}

/** Equal but for the selection. */
export function isSameTree(a: MindMapNode, b: MindMapNode): boolean {
  return isSameData(a.data, b.data) && isSameList(a.children, b.children, isSameTree)
}

export type NodeChange =
  | { action: 'update'; oldData: MindMapNode; data: MindMapNode }
  | { action: 'create' | 'delete'; data: MindMapNode }

/** A node counts as updated when its own fields or the list of its children changed. */
export function listChanges(before: MindMapNode, after: MindMapNode): NodeChange[] {
  const [oldNodes, newNodes] = [uidMap(deepCopy(before)), uidMap(deepCopy(after))]
  const changes: NodeChange[] = []
  for (const [uid, data] of newNodes) {
    const oldData = oldNodes.get(uid)
    if (!oldData) changes.push({ action: 'create', data })
    else if (!isSameData(oldData.data, data.data) || !isSameList(oldData.children, data.children, hasSameUid))
      changes.push({ action: 'update', oldData, data })
  }
  for (const [uid, data] of oldNodes) if (!newNodes.has(uid)) changes.push({ action: 'delete', data })
  return changes
}

export function uidMap(tree: MindMapNode | undefined): Map<string | undefined, MindMapNode> {
  const nodes = new Map<string | undefined, MindMapNode>()
  const visit = (node: MindMapNode): void => {
    nodes.set(node.data.uid, node)
    node.children?.forEach(visit)
  }
  if (tree) visit(tree)
  return nodes
}

const hasSameUid = (a: MindMapNode, b: MindMapNode) => a.data.uid === b.data.uid

function isSameData(a: NodeData, b: NodeData): boolean {
  for (const key in a) if (key !== 'isActive' && !isEqual(a[key], b[key])) return false
  for (const key in b) if (key !== 'isActive' && !(key in a) && b[key] !== undefined) return false
  return true
}

function isSameList<T>(a: T[] | undefined, b: T[] | undefined, isSame: (a: T, b: T) => boolean = Object.is): boolean {
  if ((a?.length ?? 0) !== (b?.length ?? 0)) return false
  return (a ?? []).every((one, index) => b?.[index] !== undefined && isSame(one, b[index]))
}

function isEqual(a: unknown, b: unknown): boolean {
  if (a === b) return true
  if (Array.isArray(a) && Array.isArray(b)) return isSameList<unknown>(a, b, isEqual)
  if (!isRecord(a) || !isRecord(b)) return false
  return Object.keys({ ...a, ...b }).every((key) => isEqual(a[key], b[key]))
}
