import type { MenuItem } from '../../../base/bridge_types.ts'
import { runEditorCommand } from './editor_instance.ts'
import { linkElementOf, openEditorLink } from './editor_links.ts'
import { copyPictureFile } from './picture_files.ts'

const NEW_LINK: MenuItem = { label: '新建链接', click: () => runEditorCommand('mceLink') }
const LINE: MenuItem = { type: 'separator' }

const EDITING: readonly MenuItem[] = [
  { label: '撤销', role: 'undo' },
  { label: '重做', role: 'redo' },
  LINE,
  { label: '复制', role: 'copy' },
  { label: '粘贴', role: 'paste' },
  { label: '粘贴并匹配格式', role: 'pasteAndMatchStyle' },
  { label: '剪切', role: 'cut' },
  { label: '全选', role: 'selectAll' },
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
