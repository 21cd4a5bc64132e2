/** The windows that a program start leads to: signing in, or the notes of whoever is signed in. */
import { logger } from '../../base/node/logger.ts'
import { protectStoredSession } from '../../base/node/session_store.ts'
import { loadInfo } from '../account/desktop_session.ts'
import { mainContext, mainReady } from '../main_context.ts'
import { NoteServer } from '../child_processes/note_server.ts'
import { transferServer } from '../child_processes/transfer_server.ts'
import { LoginWindow } from './login_window.ts'
import { MainWindow } from './main_window.ts'
import { nameOfWindow } from './window.ts'

export const loginWindow = new LoginWindow()
export const mainWindow = new MainWindow()

/** With a saved session the core starts, and its "server_ready" brings the main window; else the login window opens. */
export async function initWindows(): Promise<void> {
  await protectStoredSession().catch((error: unknown) => logger.error('[initWindows] session stays in clear', error))
  const session = await loadInfo()
  if (!session) return loginWindow.show(0)
  try {
    transferServer.allow()
    await NoteServer.getInstance().startServer(session)
    mainWindow.load().catch((error: unknown) => logger.error('[initWindows] no main window yet', error))
  } catch (error) {
    logger.error('[initWindows] Error starting servers:', error)
    await tellFailure()
  }
}

/** True when a window was there to be brought to the front. */
export function showMain(): boolean {
  for (const window of [loginWindow, mainWindow]) {
    if (!window.exist()) continue
    void window.show(0 as never)
    return true
  }
  void initWindows()
  return false
}

/** Without asking; `withoutLogin` keeps the login window. */
export function closeAllWindow(withoutLogin = false): void {
  for (const window of mainContext?.shell.windows ?? []) {
    if (!withoutLogin || nameOfWindow(window) !== 'login') window.destroy()
  }
}

const FAILURES = {
  start: '程序启动失败，请重新启动。',
  'data-in-use':
    '您的笔记正在被另一个墨笺笔记程序使用。为避免笔记丢失，本次没有打开。请先退出那个程序，再重新启动；如果找不到它，请重启电脑。',
  'core-ends': '笔记服务多次意外结束，现在无法保存笔记。请重新启动墨笺笔记。',
  'no-login-window': '已退出登录，但登录窗口没有打开。请重新启动墨笺笔记。',
}

/** The program cannot go on by itself. Closing the message ends it, so that the next start tries again. */
export async function tellFailure(reason: keyof typeof FAILURES = 'start'): Promise<void> {
  const context = await mainReady
  try {
    await context.shell.showMessageBox(undefined, {
      title: '墨笺笔记',
      message: FAILURES[reason],
      buttons: ['确定'],
    })
  } finally {
    context.quit()
  }
}
