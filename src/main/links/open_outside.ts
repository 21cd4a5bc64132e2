/** Addresses that a page wants opened outside the program. */
import { logger } from '../../base/node/logger.ts'
import { mainContext } from '../main_context.ts'
import { openExternal } from '../shell/links.ts'
import type { ShellWindow } from '../shell/window.ts'

/** Web pages open at once; for anything else, such as a file or another program's link, the user decides. */
export async function mayOpen(url: string, window: ShellWindow | undefined): Promise<boolean> {
  return ['http:', 'https:'].includes(URL.parse(url)?.protocol ?? '') || askToOpen(url, window)
}

export async function askToOpen(url: string, window: ShellWindow | undefined): Promise<boolean> {
  if (!mainContext) return false
  const answer = await mainContext.shell.showMessageBox(window, {
    title: '警告',
    message: `即将打开链接，${url}\n该链接可能会导致安全风险，是否继续？`,
    buttons: ['取消', '确定'],
  })
  if (answer !== 1) logger.info('用户取消了打开本地文件链接')
  return answer === 1
}

export async function openOutside(url: string, window: ShellWindow | undefined): Promise<void> {
  if (await mayOpen(url, window)) await openExternal(url)
}
