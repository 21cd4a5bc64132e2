import { spawn } from 'node:child_process'
import { isMac } from '../../base/env.ts'
import { logger } from '../../base/node/logger.ts'
import { mainContext } from '../main_context.ts'
import { showInFolder } from '../shell/links.ts'
import type { ShellWindow } from '../shell/window.ts'

const REVEAL_SCRIPT = `on run argv
  set theFile to POSIX file (item 1 of argv) as alias
  tell application "Finder"
    reveal theFile
    activate
  end tell
end run`

/** Shows a file in the system's file manager. Nobody waits for it. */
export function revealItem(path: string, window: ShellWindow): void {
  if (isMac) revealItemInFinder(path, window)
  else setImmediate(() => show(path, window))
}

/** The system takes seconds to find no program, and who clicks again meanwhile is told once all the same. */
const pathsOnShow = new Set<string>()

/** Where the system has no file manager, the user gets at least the path. */
export async function showInFolderOrTell(path: string, window: ShellWindow | undefined): Promise<void> {
  if (await showInFolder(path)) return
  logger.warn('[links] the system has shown no folder')
  if (pathsOnShow.has(path)) return
  pathsOnShow.add(path)
  try {
    await mainContext?.shell.showMessageBox(window, {
      title: '文件夹没有打开',
      message: `没有找到能打开文件夹的程序，文件在这里：\n${path}`,
      buttons: ['知道了'],
    })
  } finally {
    pathsOnShow.delete(path)
  }
}

function revealItemInFinder(path: string, window: ShellWindow): void {
  const runner = spawn('osascript', ['-e', REVEAL_SCRIPT, path], { detached: true, stdio: 'ignore' })
  runner.once('error', () => show(path, window))
  runner.once('exit', (code) => {
    if (code) show(path, window)
  })
  runner.unref()
}

function show(path: string, window: ShellWindow): void {
  showInFolderOrTell(path, window).catch((error: unknown) => logger.error('[window] a file could not be shown', error))
}
