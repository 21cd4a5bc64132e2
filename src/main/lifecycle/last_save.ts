/** Words are stored a moment after they are typed; the main window must not go within that moment. */
import { setTimeout as delay } from 'node:timers/promises'
import { LAST_SAVE_EVENT } from '../../base/last_save.ts'
import { logger } from '../../base/node/logger.ts'
import type { MainService } from '../main_context.ts'
import { mainWindow } from '../windows/first_windows.ts'
import { getMainBrowserWindow } from '../windows/window.ts'

/** A page or a core that hangs must not keep the program from ending. */
const LAST_SAVE_MS = 10_000

const SAVE_IN_PAGE = `(async () => {
  const detail = []
  dispatchEvent(new CustomEvent('${LAST_SAVE_EVENT}', { detail }))
  await Promise.all(detail)
})()`

/** Keeps what the main window holds: its place, and what its page has not stored yet. Never fails. */
export async function saveMainWindow(): Promise<void> {
  const window = getMainBrowserWindow()
  if (!window) return
  mainWindow.saveWindowInfo()
  if (window.isCrashed) return
  const late = delay(LAST_SAVE_MS, undefined, { ref: false }).then(() => {
    throw new Error(`no answer within ${LAST_SAVE_MS} ms`)
  })
  try {
    await Promise.race([window.evaluate(SAVE_IN_PAGE), late])
  } catch (error) {
    logger.error('[Window: main] the last changes may not be saved', error)
  }
}

export const lastSave: MainService = {
  register() {},
  beforeEnd: saveMainWindow,
}
