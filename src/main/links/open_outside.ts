/** Addresses that a page wants opened outside the program. */
import { logger } from '../../base/node/logger.ts'
import { mainContext } from '../main_context.ts'
import { openExternal } from '../shell/links.ts'
import type { ShellWindow } from '../shell/window.ts'

/** Web pages open at once; for anything else, such as a file or another program's link, the user decides. */
export async function openOutside(url: string, window: ShellWindow | undefined): Promise<void> {
  const isWeb = ['http:', 'https:'].includes(URL.parse(url)?.protocol ?? '')
  if (isWeb || (await askToOpen(url, window))) await openOrTell(url, window)
}

/** Where the system has no program for an address, the user gets at least the address. */
export async function openOrTell(url: string, window: ShellWindow | undefined): Promise<void> {
  if (await openExternal(url)) return
  logger.warn('[links] the system has opened nothing')
  await mainContext?.shell.showMessageBox(window, {
    title: '链接没有打开',
    message: `没有找到能打开它的程序，您可以把地址复制到浏览器里：\n${url}`,
    buttons: ['知道了'],
  })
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
