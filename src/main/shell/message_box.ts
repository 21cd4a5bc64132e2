import { setTimeout as delay } from 'node:timers/promises'
import { DRAW_MESSAGE_BOX } from '#shell_in_page'
import type { DrawnMessage } from './drawn.ts'
import type { Shell } from './shell.ts'
import type { ShellWindow } from './window.ts'

export interface MessageBoxOptions {
  /** Stands centred under a warning sign, above windows that stay on top, and has a button that closes it. */
  readonly isWarning?: boolean
  readonly title?: string
  readonly message: string
  readonly detail?: string
  readonly buttons: readonly string[]
  /** The button that Enter presses; the last one when absent. */
  readonly defaultId?: number
  /** What Escape and a vanished window mean; the first button when absent. */
  readonly cancelId?: number
}

const OWN_WINDOW = { resizable: false, frame: false, alwaysOnTop: true, show: true }
const PLAIN_SIZE = { width: 400, height: 200 }
const WARNING_SIZE = { width: 320, height: 310 }
/** Pages answer within some milliseconds. */
const RESPONSE_MS = 1000

/**
 * Asks the user over the window; without one, or where the question could not be seen or answered, in a window of its
 * own. Gives the number of the pressed button.
 */
export async function showMessageBox(
  shell: Shell,
  wanted: ShellWindow | undefined,
  options: MessageBoxOptions,
): Promise<number> {
  const { title = '', message, detail = '', buttons, defaultId = buttons.length - 1, cancelId = 0 } = options
  const { isWarning = false } = options
  const isUnfit = wanted && (isCovered(shell, wanted) || (isWarning && isSmall(wanted)) || (await hangs(wanted)))
  const window = isUnfit ? undefined : wanted
  const { icon } = shell
  const box: DrawnMessage = { isAlone: !window, icon, isWarning, title, message, detail, buttons, defaultId, cancelId }
  const host = window ?? (await shell.open({ ...OWN_WINDOW, ...(isWarning ? WARNING_SIZE : PLAIN_SIZE) }))
  const wasOnTop = host.isAlwaysOnTop()
  if (isWarning) {
    host.setAlwaysOnTop(true)
    host.show()
  }
  try {
    const answer = await host.ask(DRAW_MESSAGE_BOX, box)
    return typeof answer === 'number' ? answer : cancelId
  } finally {
    if (!window) host.destroy()
    else host.setAlwaysOnTop(wasOnTop)
  }
}

/** An open child stays above its parent, and a modal one takes its clicks and keys. */
const isCovered = (shell: Shell, window: ShellWindow): boolean =>
  [...shell.windows].some((one) => one.visible && one.getParent() === window)

const isSmall = (window: ShellWindow): boolean => {
  const { width, height } = window.getBounds()
  return width < WARNING_SIZE.width || height < WARNING_SIZE.height
}

/** A page that has gone does not: its answer is known. */
const hangs = (window: ShellWindow): Promise<unknown> =>
  Promise.race([window.evaluate('false').catch(() => false), delay(RESPONSE_MS, true, { ref: false })])
