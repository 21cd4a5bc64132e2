import { existsSync } from 'node:fs'
import { homedir } from 'node:os'
import { isAbsolute, join } from 'node:path'
import { askMac, askWindows } from './foreign_dialogs.ts'
import { runProgram } from './programs.ts'
import type { ShellWindow } from './window.ts'

interface FileDialogOptions {
  readonly title?: string
  /** Folder that is open at first, or the proposed file. */
  readonly defaultPath?: string
  readonly filters?: readonly { readonly name: string; readonly extensions: readonly string[] }[]
  readonly parent?: ShellWindow
}

export interface FileRequest extends FileDialogOptions {
  readonly kind: 'files' | 'folder' | 'save'
  readonly isMultiple: boolean
}

/** Shows a dialog and gives the chosen paths, none when the user cancelled. */
export type FilePicker = (request: FileRequest) => Promise<readonly string[]>

/** Without a screen nobody can choose. */
export const cancelFiles: FilePicker = async () => []

/** A program that is called as zenity is, and chooses in the user's place: whoever drives the program names it. */
export const dialogStandIn = (): string | undefined => process.env.STRIVO_FILE_DIALOG

/** The dialog of the desktop that this is. */
export function systemPicker(platform = process.platform): FilePicker {
  const system = platform === 'win32' ? askWindows : platform === 'darwin' ? askMac : askZenity
  const ask = dialogStandIn() ? askZenity : system
  const pickFiles: FilePicker = async (request) => {
    const chosen = await ask(request)
    const [path] = chosen
    if (request.kind !== 'save' || !path) return chosen
    const complete = withExtension(path, request.filters)
    // whoever agreed to replace the file that was named has not agreed to replace this one
    const isNews = complete !== path && existsSync(complete)
    return isNews ? pickFiles({ ...request, defaultPath: complete }) : [complete]
  }
  return pickFiles
}

/** Only the dialog of Windows adds the extension by itself, and not to a name with a dot. */
export function withExtension(path: string, filters: FileDialogOptions['filters'] = []): string {
  const extensions = filters.flatMap((filter) => filter.extensions)
  const [first] = extensions
  const isComplete = extensions.some((one) => one === '*' || path.toLowerCase().endsWith(`.${one.toLowerCase()}`))
  return !first || isComplete ? path : `${path}.${first}`
}

const askZenity: FilePicker = async (request) => {
  // It refuses Chinese arguments where the locale has other letters, or is not installed.
  const letters = await runProgram('locale', ['charmap']).catch(() => undefined)
  const env = letters?.output.toString().trim() === 'UTF-8' ? process.env : { ...process.env, LC_ALL: 'C.UTF-8' }
  const { code, output } = await runProgram(dialogStandIn() ?? 'zenity', zenityArguments(request), undefined, env)
  if (code === 0) return output.toString().replace(/\n$/, '').split('\n').filter(Boolean)
  if (code === 1) return []
  throw new Error(`zenity 意外结束（${code}）`)
}

/** Only this dialog tells capitals from small letters. */
const inAnyCase = (extension: string): string =>
  extension.replace(/\p{L}/gu, (letter) => `[${letter.toLowerCase()}${letter.toUpperCase()}]`)

/** Other systems' dialogs say by themselves what they are for. */
const TITLES = { files: '选择文件', folder: '选择文件夹', save: '保存文件' } as const

function zenityArguments(request: FileRequest): string[] {
  const { title, defaultPath, filters = [], parent, kind, isMultiple } = request
  return [
    '--file-selection',
    '--separator=\n',
    // no argument of a program can hold the character 0
    `--title=${title?.replaceAll('\0', '') || TITLES[kind]}`,
    ...(kind === 'folder' ? ['--directory'] : []),
    ...(kind === 'save' ? ['--save', '--confirm-overwrite'] : []),
    ...(isMultiple ? ['--multiple'] : []),
    ...(defaultPath ? [`--filename=${isAbsolute(defaultPath) ? defaultPath : join(homedir(), defaultPath)}`] : []),
    ...(parent?.visible ? [`--attach=${parent.native}`, '--modal'] : []),
    ...filters.map(({ name, extensions }) => {
      const patterns = extensions.map((extension) => (extension === '*' ? '*' : `*.${inAnyCase(extension)}`))
      return `--file-filter=${name} | ${patterns.join(' ')}`
    }),
  ]
}
