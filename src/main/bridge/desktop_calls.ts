import { isLinux, isWin } from '../../base/env.ts'
import { existsSync } from 'node:fs'
import { pathToFileURL } from 'node:url'
import type { MessageBoxOptions, OpenDialogOptions, SaveDialogOptions } from '../../base/bridge_calls.ts'
import { openExternal } from '../shell/links.ts'
import { showMessageBox } from '../shell/message_box.ts'
import type { ShellWindow } from '../shell/window.ts'
import { record, text } from './arguments.ts'
import type { BridgeCalls } from './calls.ts'
import { writePicture } from './file_calls.ts'
import type { BridgeServices } from './services.ts'

/** Windows, dialogs and clipboard. */
export function desktopCalls({ shell }: BridgeServices) {
  const { clipboard, pickFiles } = shell
  /** On Linux a dialog belongs to no window. */
  const parentOf = (page: ShellWindow) => (isLinux ? {} : { parent: page })

  async function open(page: ShellWindow | undefined, options: OpenDialogOptions) {
    const { properties = [], ...rest } = options
    const filePaths = await pickFiles({
      ...rest,
      kind: properties.includes('openDirectory') ? 'folder' : 'files',
      isMultiple: properties.includes('multiSelections'),
      ...(page && parentOf(page)),
    })
    return { canceled: !filePaths.length, filePaths: [...filePaths] }
  }

  return {
    isMaximized: (page) => page.isMaximized(),
    getSize(page): [number, number] {
      const { width, height } = page.getBounds()
      return [width, height]
    },

    showOpenDialog: (page, options) => open(page, record(options) as OpenDialogOptions),
    async showSaveDialog(page, options) {
      const request = { ...(record(options) as SaveDialogOptions), kind: 'save', isMultiple: false } as const
      const [filePath = ''] = await pickFiles({ ...request, ...parentOf(page) })
      return { canceled: !filePath, filePath }
    },
    async showMessageBox(page, options) {
      const { buttons = ['确定'], ...rest } = record(options) as unknown as MessageBoxOptions
      const response = await showMessageBox(shell, page, { ...rest, buttons })
      return { response, checkboxChecked: rest.checkboxChecked === true }
    },
    async chooseSaveFolder() {
      const { filePaths } = await open(undefined, { title: '选择导出目录', properties: ['openDirectory'] })
      return filePaths[0] ?? ''
    },

    readImageToPNG: () => clipboard.readImage(),
    readImageToPNGPath: async (_page, folder) => writePicture(text(folder), await clipboard.readImage()),
    async getClipboardFile() {
      const [path] = await clipboard.readFiles()
      return !path ? '' : isWin ? path : pathToFileURL(path).href
    },

    /** "" when it has worked, else why not. */
    async openPath(_page, given) {
      const path = text(given)
      if (await openExternal(path)) return ''
      return existsSync(path) ? `没有找到能打开它的程序：${path}` : `文件或文件夹不存在：${path}`
    },
  } satisfies BridgeCalls
}
