import { v4 as randomUuid } from 'uuid'
import { isRecord } from '../../../base/is_record.ts'

export interface ImageSize {
  width: number
  height: number
  custom?: boolean
}

/** A node's own fields. Those that are not named here belong to other programs and are kept as they came. */
export interface NodeData {
  text?: string
  uid?: string
  expand?: boolean
  isActive?: boolean
  image?: string
  imageTitle?: string
  imageSize?: ImageSize
  /** 0: the handwriting picture stands in place of the text. */
  _showType?: number
  /** What was recognised in a handwriting picture. */
  _oldText?: string
  _bmpBase64?: string
  _isAmplifyPw?: unknown
  customLeft?: number
  customTop?: number
  [field: string]: unknown
}

export interface MindMapNode {
  data: NodeData
  children?: MindMapNode[]
}

const createUid = (): string => randomUuid()

export function createNodeRecord(data?: NodeData | null, children: MindMapNode[] = []): MindMapNode {
  return { data: { text: '', expand: true, isActive: false, ...data, uid: createUid() }, children }
}

/** Whether a parsed file is a tree that can be drawn. */
export function isMindMapNode(value: unknown): value is MindMapNode {
  if (!isRecord(value) || !isRecord(value.data)) return false
  const children = value.children ?? []
  return Array.isArray(children) && children.every(isMindMapNode)
}

/** Unlike `structuredClone` it shares the strings, and with them the pictures. */
export function deepCopy<T>(value: T): T {
  if (Array.isArray(value)) return value.map(deepCopy) as T
  if (!isRecord(value)) return value
  const copy: Record<string, unknown> = { ...value }
  for (const key in copy) if (typeof copy[key] === 'object') copy[key] = deepCopy(copy[key])
  return copy as T
}

/** Gives a fresh uid to each node that has none, or one that is taken. */
export function ensureUniqueUids(root: MindMapNode, taken = new Set<string>()): void {
  walkTree(root, undefined, ({ data }) => {
    if (!data.uid || taken.has(data.uid)) data.uid = createUid()
    taken.add(data.uid)
  })
}

export function getNodeDisplayText(data: NodeData): string {
  return String((data._showType === 0 && data._oldText) || (data.text ?? ''))
}

type Visit<Result> = (
  node: MindMapNode,
  parent: MindMapNode | undefined,
  isRoot: boolean,
  layerIndex: number,
  index: number,
  ancestors: readonly MindMapNode[],
) => Result

/** Depth first, without recursion. `before` returns true to leave out all below the node. */
export function walkTree(
  node: MindMapNode,
  parent: MindMapNode | undefined,
  before?: Visit<boolean | void>,
  after?: Visit<void>,
  isRoot = false,
  layerIndex = 0,
  index = 0,
  ancestors: readonly MindMapNode[] = [],
): void {
  const stack: { isAfter: boolean; args: Parameters<Visit<void>> }[] = [
    { isAfter: false, args: [node, parent, isRoot, layerIndex, index, ancestors] },
  ]
  for (let frame = stack.pop(); frame; frame = stack.pop()) {
    const { args } = frame
    if (frame.isAfter) {
      after?.(...args)
      continue
    }
    const isSkipped = before?.(...args) === true
    if (after) stack.push({ isAfter: true, args })
    const [current, , , layer, , above] = args
    if (isSkipped || !current.children?.length) continue
    const line = [...above, current]
    for (const [position, child] of [...current.children.entries()].reverse())
      stack.push({ isAfter: false, args: [child, current, false, layer + 1, position, line] })
  }
}

export function countDescendants(node: MindMapNode): number {
  return (node.children ?? []).reduce((sum, child) => sum + 1 + countDescendants(child), 0)
}
