/** Without the program the assistant cannot carry out its tasks: while it is on, leaving is asked about, once. */
import { isMac } from '../../base/env.ts'
import { logger } from '../../base/node/logger.ts'
import { isMentraVidiFeatureEnabled } from '../../base/node/mentra_vidi_feature_config.ts'
import { type MainService, mainContext } from '../main_context.ts'
import type { ShellWindow } from '../shell/window.ts'
import { nameOfWindow } from '../windows/window.ts'

const QUIT = 1
let pending: { readonly answer: Promise<boolean>; readonly parent: ShellWindow | undefined } | undefined
let hasConfirmed = false

/** True when the program may end. Whoever asks while the question is open gets the same answer. */
export async function confirmMentraQuitIfNeeded(): Promise<boolean> {
  if (!shouldConfirmMentraQuit()) return true
  if (pending) {
    pending.parent?.show()
    return pending.answer
  }
  const parent = findMentraExitConfirmParentWindow(isMac)
  pending = { parent, answer: showMentraExitConfirmDialog(parent) }
  try {
    return await pending.answer
  } finally {
    pending = undefined
  }
}

/** macOS asks at every way out, and a quit from the tray has been asked about already. */
export const allowNextMentraQuitWithoutConfirm = (): void => {
  hasConfirmed = true
}

export function consumeMentraQuitConfirmBypass(): boolean {
  const isAllowed = hasConfirmed
  hasConfirmed = false
  return isAllowed
}

export const quitConfirmation: MainService = {
  register() {},
  mayQuit: ({ isBySignal }) => !isMac || isBySignal || consumeMentraQuitConfirmBypass() || confirmMentraQuitIfNeeded(),
}

function shouldConfirmMentraQuit(): boolean {
  try {
    return isMentraVidiFeatureEnabled()
  } catch (error) {
    logger.error('读取溪溪开关配置失败，退出前按开启态兜底提示', error)
    return true
  }
}

async function showMentraExitConfirmDialog(parent: ShellWindow | undefined): Promise<boolean> {
  if (!mainContext) return true
  const answer = await mainContext.shell.showMessageBox(parent, {
    isWarning: true,
    title: '提示',
    message: '是否退出墨笺笔记桌面端？',
    detail: '温馨提示：退出后，墨笺笔记桌面端\n将无法执行墨笺笔记发出的任务。',
    buttons: ['取消', '确定'],
  })
  return answer === QUIT
}

function findMentraExitConfirmParentWindow(includeHiddenMainWindow: boolean): ShellWindow | undefined {
  const windows = [...(mainContext?.shell.windows ?? [])]
  const main = windows.find((window) => nameOfWindow(window) === 'main')
  const focused = windows.find((window) => window.focused && window.visible)
  return focused ?? (main?.visible || includeHiddenMainWindow ? main : undefined)
}
