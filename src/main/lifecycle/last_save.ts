/** Saves are debounced, so the windows that hold the user's words must flush them before they close. */
import { setTimeout as delay } from 'node:timers/promises'
import { type LastSave, LAST_SAVE_EVENT, LAST_SAVE_MS } from '../../base/last_save.ts'
import { logger } from '../../base/node/logger.ts'
import { type MainService, mainContext, type QuitAnswer } from '../main_context.ts'
import { handlePageRequest } from '../messaging/page_messages.ts'
import { mainWindow } from '../windows/first_windows.ts'
import type { ShellWindow } from '../shell/window.ts'
import { type CloseEvent, getMainBrowserWindow, nameOfWindow } from '../windows/window.ts'

const QUIT = 1
/** Pages answer within some milliseconds. */
const RESPONSE_MS = 1000
const RETRY_MS = 1000

const SAVE_IN_PAGE = `(async () => {
  const detail = []
  dispatchEvent(new CustomEvent('${LAST_SAVE_EVENT}', { detail }))
  return Promise.all(detail)
})()`

/** Open books tell the main window their place, so they come first. */
const WRITTEN_IN = [['reader'], ['main', 'desktop-note', 'nimble-star']]

/** Such a window stores what is being written in it before it closes. */
export const isWrittenIn = (name: string): boolean => WRITTEN_IN.flat().includes(name)

/** Keeps the main window's place, and what pages have not stored yet. Never fails. The answer is the worst of all pages'. */
export async function saveWindows(): Promise<LastSave> {
  mainWindow.saveWindowInfo()
  const saved: unknown[] = []
  for (const names of WRITTEN_IN) {
    const windows = [...(mainContext?.shell.windows ?? [])].filter((one) => names.includes(nameOfWindow(one)))
    const answers = await Promise.all(windows.map(saveWindow))
    saved.push(...answers.flatMap((parts) => parts ?? false))
  }
  if (saved.includes(false)) return false
  return saved.includes('kept') ? 'kept' : true
}

/** The `LastSave` of each thing that is written in the window; undefined when its page does not answer. */
async function saveWindow(window: ShellWindow): Promise<readonly unknown[] | undefined> {
  if (window.isCrashed) return []
  const late = delay(LAST_SAVE_MS, undefined, { ref: false }).then(() => {
    throw new Error(`no answer within ${LAST_SAVE_MS} ms`)
  })
  try {
    return (await Promise.race([window.evaluate(SAVE_IN_PAGE), late])) as readonly unknown[]
  } catch (error) {
    logger.error(`[Window: ${nameOfWindow(window)}] the last changes may not be saved`, error)
    return undefined
  }
}

/**
 * For a window that is about to close: it first stores what is being written in it, and stays while that is neither stored
 * nor kept. One that hangs goes.
 */
export function closeAfterSave(event: CloseEvent, window: ShellWindow): void {
  event.preventDefault()
  const close = async () => {
    if (!(await saveWindow(window))?.includes(false)) return window.destroy()
    const message = '这里的修改还没有保存，请稍后再关闭'
    await mainContext?.shell.showMessageBox(undefined, { title: '提示', message, buttons: ['确定'] })
  }
  close().catch((error: unknown) => logger.error('[last_save] the window does not close', error))
}

/** The save for the quit is over; no later service asks a question, so nothing is written after it. */
let isLastSaveDone = false

export const lastSave: MainService = {
  register({ shell: { channels } }) {
    handlePageRequest(channels, 'may-log-out', async () => !!(await mayEnd(await saveWindows())))
  },
  async mayQuit({ isBySignal }) {
    if (isBySignal) return true
    const answer = await mayEnd(await saveWindows())
    isLastSaveDone = !!answer
    return answer
  },
  async beforeEnd() {
    if (!isLastSaveDone) await saveWindows()
  },
}

async function mayEnd(saved: LastSave): Promise<QuitAnswer> {
  if (saved === true || !mainContext) return true
  // Nobody can be asked by a browser that hangs, and nothing would end it.
  const answered = mainContext.shell.processes().catch(() => undefined)
  if (!(await Promise.race([answered, delay(RESPONSE_MS, undefined, { ref: false })]))) return true
  const main = getMainBrowserWindow()
  // a page that has gone would refuse each time, and the program could never end
  const asked = mainContext.shell.showMessageBox(main?.isCrashed ? undefined : main, {
    isWarning: true,
    title: '提示',
    message: '有修改尚未保存，仍要退出吗？',
    detail: saved ? '下次启动时会再试着保存。\n如果磁盘已满，这些修改可能丢失。' : '这些修改可能丢失。',
    buttons: ['取消', '退出'],
    defaultId: 0,
  })
  let isAnswered = false
  const answer = asked.finally(() => (isAnswered = true)).then((pressed): QuitAnswer => pressed === QUIT && 'confirmed')
  // The core may be back before somebody answers: the question then goes with its window. What was not even kept is asked
  // about in any case, since a later save does not know of it any more.
  const storedMeanwhile = async (latest: LastSave): Promise<QuitAnswer> => {
    if (latest !== 'kept') return latest || answer
    await delay(RETRY_MS)
    return isAnswered ? answer : storedMeanwhile(await saveWindows())
  }
  return Promise.race([answer, storedMeanwhile(saved)])
}
