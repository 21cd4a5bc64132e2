/** Opens a file that a message names. One that would run is only shown in its folder: the name may come from anywhere. */
import { DoneMessage } from '../../shared/reset_message.ts'
import { isFileHere } from '../../shared/local_files.ts'

/** Windows leaves out a dot at the end, and opens what stands before it. */
const PROGRAMS =
  /\.(?:exe|com|bat|cmd|ps1|vbs?|vbe|jse?|wsf|wsh|msi|msp|scr|pif|cpl|hta|reg|lnk|url|scf|inf|jar|app|command|workflow|terminal|pkg|dmg|sh|bash|zsh|csh|fish|py|pyw|pl|rb|php|run|bin|appimage|deb|rpm|desktop|out|msc|chm|application|jnlp|inetloc)?$/i

/** The failure's text, empty when all went well. */
export async function openMessageFileWithSystem(path: string): Promise<string> {
  const [status] = await shell.fileStatuses([path])
  if (!PROGRAMS.test(path.trim()) && !status?.isExecutable) return shell.openPath(path)
  shell.showItemInFolder(path)
  return ''
}

const IMAGE = /\.(?:png|jpe?g|gif|webp|bmp|svg|avif|ico)$/i

export const isPictureFile = (path: string): boolean => IMAGE.test(path)

/** Shows a picture of this computer large. */
export function openMessageImagePreview(path: string, fileName = shell.basename(path), id = path): void {
  shell.send('new_window', { name: 'customPrev', type: 'local', id, filepath: path, fileName })
}

/** Opens what a question refers to, a picture in our own window. */
export async function openAttachedFile({ id, path, name }: { id?: string; path: string; name: string }): Promise<void> {
  if (!(await isFileHere(path))) return DoneMessage.error('附件文件不存在')
  if (isPictureFile(path)) return openMessageImagePreview(path, name || undefined, id || path)
  try {
    const problem = await openMessageFileWithSystem(path)
    if (problem) DoneMessage.error(problem)
  } catch {
    DoneMessage.error('打开附件失败')
  }
}
