export interface Shortcut {
  readonly name: string
  /** On Windows and Linux. */
  readonly key: string
  readonly macKey: string
}

/** Describes the mind map's keys; its engine binds them. */
export const MIND_SHORTCUTS: {
  readonly editing: readonly Shortcut[]
  readonly map: readonly Shortcut[]
  readonly outline: readonly Shortcut[]
} = {
  editing: [
    { name: '复制', key: 'Ctrl + C', macKey: '⌘ + C' },
    { name: '粘贴', key: 'Ctrl + V', macKey: '⌘ + V' },
    { name: '剪切', key: 'Ctrl + X', macKey: '⌘ + X' },
    { name: '删除', key: 'Backspace/Delete', macKey: 'Backspace/Delete' },
    { name: '撤销', key: 'Ctrl + Z', macKey: '⌘ + Z' },
    { name: '还原', key: 'Ctrl + Y', macKey: '⌘ + Y' },
    { name: '创建同级节点', key: 'Enter', macKey: 'Enter' },
  ],
  map: [
    { name: '前往中心主题', key: 'Ctrl + R', macKey: '⌘ + R' },
    { name: '选择节点', key: '←↑↓→', macKey: '←↑↓→' },
    { name: '多选节点', key: 'Shift + ←↑↓→', macKey: '⇧+ ←↑↓→' },
    { name: '创建同级节点（前）', key: 'Shift + Enter', macKey: '⇧+ Enter' },
    { name: '创建子节点', key: 'Tab', macKey: 'Tab' },
  ],
  outline: [
    { name: '缩进', key: 'Tab', macKey: 'Tab' },
    { name: '减少缩进', key: 'Shift + Tab', macKey: '⇧+ Tab' },
    { name: '向上多选', key: 'Shift + ↑', macKey: '⇧+ ↑' },
    { name: '向下多选', key: 'Shift + ↓', macKey: '⇧+ ↓' },
    { name: '上移', key: 'Ctrl + Shift + ↑', macKey: '⌘+ ⇧ + ↑' },
    { name: '下移', key: 'Ctrl + Shift + ↓', macKey: '⌘ + ⇧ + ↓' },
    { name: '快速删除', key: 'Ctrl + Shift + Backspace', macKey: '⌘ + ⇧ + Backspace' },
    { name: '', key: '', macKey: '' },
  ],
}
