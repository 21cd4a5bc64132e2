/** The files that an answer names: a click opens them, a menu shows them in their folder. */
import { h, render } from 'vue'
import { errorMessage } from '../../../base/error_message.ts'
import { addressPath } from '../../../base/utils/path_text.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { openMarkdownFileInWorkspace } from '../workspace/note_workspace.ts'
import { AttachmentIcon } from './attachment_icon.ts'
import { isPictureFile, openMessageFileWithSystem, openMessageImagePreview } from './open_file.ts'
import { isFileHere } from '../../shared/local_files.ts'

const CARD = '.file-md-item, .file-md-image-preview, a[href^="file:" i]'
const MARKDOWN = /\.(?:md|markdown)$/i
const MISSING = /ENOENT|not\s+found|not\s+exist|不存在/i

/** Whether the click was on a file. */
export function handleFileClick(target: Element): boolean {
  const path = pathOfCard(target)
  if (path === undefined) return false
  if (target.closest('.file-md-item-open-with')) showMenu(path)
  else void openMessageFile(path)
  return true
}

export function handleFileMenu(event: MouseEvent): void {
  const path = event.target instanceof Element ? pathOfCard(event.target) : undefined
  if (path === undefined) return
  event.preventDefault()
  event.stopPropagation()
  showMenu(path, !getSelection()?.isCollapsed)
}

/** Gives each new card its icon and its button. */
export function ensureFileOpenWithButtons(root: Element): void {
  const cards = root.matches('.file-md-item') ? [root] : root.querySelectorAll('.file-md-item')
  for (const card of cards) {
    if (card.querySelector('img, .file-md-item-open-with')) continue
    const icon = document.createElement('span')
    render(h(AttachmentIcon, { attachment: { name: card.textContent } }), icon)
    const name = Object.assign(document.createElement('span'), { className: 'cut', textContent: card.textContent })
    const button = Object.assign(document.createElement('button'), {
      type: 'button',
      className: 'file-md-item-open-with',
      textContent: '打开方式',
    })
    card.replaceChildren(...icon.childNodes, name, button)
  }
}

async function openMessageFile(path: string): Promise<void> {
  if (!path) return DoneMessage.error('文件路径无效')
  if (!(await isFileHere(path))) return DoneMessage.error('文件不存在')
  if (isPictureFile(path)) return openMessageImagePreview(path)
  if (MARKDOWN.test(path)) return openMarkdownFileInWorkspace(path)
  try {
    const problem = await openMessageFileWithSystem(path)
    if (problem) DoneMessage.error(MISSING.test(problem) ? '文件不存在' : problem)
  } catch (error) {
    DoneMessage.error(errorMessage(error) || '打开文件失败')
  }
}

function showMenu(path: string, hasMarkedText = false): void {
  const enabled = path !== ''
  main.contextMenu([
    { label: '打开', enabled, click: () => void openMessageFile(path) },
    { label: '复制路径', enabled, click: () => shell.clipboard.writeText(path) },
    {
      label: shell.isMac ? '在 Finder 中显示' : '在文件夹中显示',
      enabled,
      click: () => void showInFolder(path),
    },
    ...(hasMarkedText ? [{ type: 'separator' as const }, { label: '复制', role: 'copy' as const }] : []),
  ])
}

async function showInFolder(path: string): Promise<void> {
  if (await isFileHere(path)) shell.showItemInFolder(path)
  else DoneMessage.error('文件不存在')
}

/** Undefined outside a card, empty when the card names no file of this computer. */
function pathOfCard(target: Element): string | undefined {
  const card = target.closest<HTMLElement>(CARD)
  if (!card) return undefined
  const address = card.dataset.data ?? card.getAttribute('href') ?? ''
  return /^file:\/\/\//i.test(address) ? (addressPath(address) ?? '') : ''
}
