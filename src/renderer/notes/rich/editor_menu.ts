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

const EDITING: readonly MenuItem[] = [
  { label: '撤销', role: 'undo', accelerator: 'CommandOrControl+Z' },
  { label: '重做', role: 'redo', accelerator: isMac ? 'Shift+Command+Z' : 'CommandOrControl+Y' },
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

/** What a right click in the text offers. */
export function editorMenu(clicked: Element, isHeading: boolean): MenuItem[] {
  const link = linkElementOf(clicked)
  const ofLink: MenuItem[] = link
    ? [
        { label: '编辑链接', click: () => runEditorCommand('mceLink') },
        { label: '删除链接', click: () => runEditorCommand('unlink') },
        { label: '打开链接', click: () => void openEditorLink(link.getAttribute('href') ?? '') },
      ]
    : []
  // a heading holds no links, so none is offered
  if (isHeading) return [...EDITING, ...ofLink]
  if (link) return [...EDITING, LINE, ...ofLink]
  const src = clicked.tagName === 'IMG' ? clicked.getAttribute('src') : undefined
  const ofPicture: MenuItem[] = src ? [{ label: '复制图片', click: () => copyPictureFile(src) }] : []
  return [...EDITING, LINE, NEW_LINK, ...ofPicture]
}
