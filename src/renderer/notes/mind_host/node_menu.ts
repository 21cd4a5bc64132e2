import type { MenuItem } from '../../../base/bridge_types.ts'
import type { ContextMenuRequest } from '../../mind/engine/host_globals.ts'

/** By the operation of `JSHook` that each entry calls. */
const LABELS = {
  editNode: '编辑',
  insertNode: '插入同级节点',
  insertChildNode: '插入子节点',
  insertParentNode: '插入父节点',
  copyNode: '复制',
  cutNode: '剪切',
  pasteNode: '粘贴',
  deleteNode: '删除',
} as const

type Operation = keyof typeof LABELS

const CLIPBOARD = ['-', 'copyNode', 'cutNode', 'pasteNode', 'deleteNode'] as const
const OF_NODE = ['editNode', 'insertNode', 'insertChildNode', 'insertParentNode', ...CLIPBOARD] as const
const OF_ROOT = ['editNode', 'insertChildNode', ...CLIPBOARD] as const
const OF_SEVERAL = ['copyNode', 'cutNode', 'deleteNode'] as const

/** What a right click on the selected nodes offers. */
export function nodeMenu(
  { type, isRoot }: ContextMenuRequest,
  operations: Record<Operation, () => unknown>,
): MenuItem[] {
  const entries = [isRoot ? OF_ROOT : OF_NODE, OF_SEVERAL][type] ?? []
  return entries.map((entry): MenuItem =>
    entry === '-' ? { type: 'separator' } : { label: LABELS[entry], click: () => void operations[entry]() },
  )
}
