import type { MenuItem } from '../../../base/bridge_types.ts'
import { isMac } from '../../../base/env.ts'
import { runEditorCommand } from './editor_instance.ts'
import { linkElementOf, openEditorLink } from './editor_links.ts'
import { copyPictureFile } from './picture_files.ts'

const NEW_LINK: MenuItem = {
  label: '新建链接',
  accelerator: 'CommandOrControl+K',
  click: () => runEditorCommand('mceLink'),
}
const LINE: MenuItem = { type: 'separator' }

/** The browser's native undo covers only typing; it is used for the title. */
function history(run: ((command: string) => void) | undefined): MenuItem[] {
  const step = (role: 'undo' | 'redo') => (run ? { click: () => run(role) } : { role })
  return [
    { label: '撤销', accelerator: 'CommandOrControl+Z', ...step('undo') },
    { label: '重做', accelerator: isMac ? 'Shift+Command+Z' : 'CommandOrControl+Y', ...step('redo') },
  ]
}

const CLIPBOARD: readonly MenuItem[] = [
  LINE,
  { label: '复制', role: 'copy', accelerator: 'CommandOrControl+C' },
  { label: '粘贴', role: 'paste', accelerator: 'CommandOrControl+V' },
  {
    label: '粘贴并匹配格式',
    role: 'pasteAndMatchStyle',
    accelerator: isMac ? 'Option+Shift+CommandOrControl+V' : 'CommandOrControl+Shift+V',
  },
  { label: '剪切', role: 'cut', accelerator: 'CommandOrControl+X' },
  { label: '全选', role: 'selectAll', accelerator: 'CommandOrControl+A' },
]

/** Undo, redo and the clipboard; `run` runs a command of the editor. */
export const plainEditMenu = (run?: (command: string) => void): MenuItem[] => [...history(run), ...CLIPBOARD]

/** What a right click in the text offers. */
export function editorMenu(clicked: Element, isHeading: boolean): MenuItem[] {
  const editing = plainEditMenu(clicked.tagName === 'TEXTAREA' ? undefined : runEditorCommand)
  const link = linkElementOf(clicked)
  const ofLink: MenuItem[] = link
    ? [
        { label: '编辑链接', click: () => runEditorCommand('mceLink') },
        { label: '删除链接', click: () => runEditorCommand('unlink') },
        { label: '打开链接', click: () => void openEditorLink(link.getAttribute('href') ?? '') },
      ]
    : []
  // a heading holds no links, so none is offered
  if (isHeading) return [...editing, ...ofLink]
  if (link) return [...editing, LINE, ...ofLink]
  const src = clicked.tagName === 'IMG' ? clicked.getAttribute('src') : undefined
  const ofPicture: MenuItem[] = src ? [{ label: '复制图片', click: () => copyPictureFile(src) }] : []
  return [...editing, LINE, NEW_LINK, ...ofPicture]
}
