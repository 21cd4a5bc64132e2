/**
 * A page's process has died: keeps what is known, and loads the page anew. On Windows 7 the whole program starts anew, once
 * a minute at most.
 */
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { freemem, totalmem } from 'node:os'
import { dirname, join } from 'node:path'
import { isWin7 } from '../../base/env.ts'
import { logger } from '../../base/node/logger.ts'
import { mainContext } from '../main_context.ts'
import { userDataFolder } from '../program_files.ts'
import type { ShellWindow } from '../shell/window.ts'
import type { PageGone } from '../shell/window_options.ts'

export const RENDERER_OOM_RESTART_ARG = '--renderer-oom-restart'
const RENDERER_OOM_RESTART_GUARD_FILE = 'renderer-oom-restart-guard.json'
const RENDERER_OOM_RESTART_GUARD_MS = 60_000

const RELOAD_GUARD_MS = 20_000

let rendererOomRestarting = false
/** When each window's page was brought back last. */
const reloads = new WeakMap<ShellWindow, number>()

export async function handleRendererProcessGone(
  windowName: string,
  window: ShellWindow,
  details: PageGone,
): Promise<void> {
  const context = JSON.stringify(await goneContext(windowName, window, details))
  logger.error('render-process-gone', context)
  const step = recoveryStep({
    isRecoverable: isWin7 && ['oom', 'crashed'].includes(details.reason),
    isEnding: rendererOomRestarting || (mainContext?.isQuitting ?? true),
    lastRestart: readRendererOomRestartGuardTimestamp(),
    now: Date.now(),
  })
  if (step === 'none') return bringBack(window)
  if (step !== 'restart') {
    logger.error('renderer-oom-restart-skipped', context)
    if (step === 'tell') showRendererOomRestartSkippedDialog()
    return
  }
  rendererOomRestarting = true
  writeRendererOomRestartGuard(details.reason)
  logger.error('renderer-oom-restart', context)
  const args = mainContext?.args.filter((argument) => argument !== RENDERER_OOM_RESTART_ARG) ?? []
  mainContext?.restart([...args, RENDERER_OOM_RESTART_ARG])
}

/** With the words that the core has stored. A page that dies again right away comes back when its user says so. */
async function bringBack(window: ShellWindow): Promise<void> {
  if (window.destroyed || (mainContext?.isQuitting ?? true)) return
  const isAgain = Date.now() - (reloads.get(window) ?? 0) < RELOAD_GUARD_MS
  reloads.set(window, Date.now())
  if (isAgain) {
    const message = '页面连续出错，已暂停自动恢复。已保存的内容不受影响，请重新加载；如果仍然出错，请重启程序。'
    await mainContext?.shell?.showMessageBox(undefined, { title: '页面出错了', message, buttons: ['重新加载'] })
  }
  if (window.destroyed) return
  await window.reload().catch((error: unknown) => logger.error('[Window] the page does not come back', error))
}

/** A crash loop must not become a restart loop. A last restart in the future is ignored: the clock was changed. */
export function recoveryStep(state: {
  isRecoverable: boolean
  isEnding: boolean
  lastRestart: number | undefined
  now: number
}): 'none' | 'skip' | 'tell' | 'restart' {
  const { isRecoverable, isEnding, lastRestart, now } = state
  if (!isRecoverable) return 'none'
  if (isEnding) return 'skip'
  const since = lastRestart === undefined ? -1 : now - lastRestart
  return since >= 0 && since < RENDERER_OOM_RESTART_GUARD_MS ? 'tell' : 'restart'
}

async function goneContext(windowName: string, { url, id }: ShellWindow, { reason, exitCode }: PageGone) {
  const appMetrics = await mainContext?.shell?.processes().catch((error: unknown) => {
    logger.error('[Window] failed to read app metrics', error)
    return []
  })
  return {
    windowName,
    url,
    reason,
    exitCode,
    webContentsId: id,
    rendererProcessId: null, // the browser does not say which process draws which page
    platform: process.platform,
    arch: process.arch,
    systemMemory: { free: freemem(), total: totalmem() },
    processMemory: process.memoryUsage(),
    appMetrics: appMetrics ?? [],
  }
}

const guardFile = () => join(userDataFolder(), RENDERER_OOM_RESTART_GUARD_FILE)

function readRendererOomRestartGuardTimestamp(): number | undefined {
  try {
    const { timestamp } = JSON.parse(readFileSync(guardFile(), 'utf8')) as { timestamp?: unknown }
    return typeof timestamp === 'number' ? timestamp : undefined
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'ENOENT') {
      logger.error('[Window] failed to read renderer oom restart guard', error)
    }
    return undefined
  }
}

function writeRendererOomRestartGuard(reason: string): void {
  try {
    mkdirSync(dirname(guardFile()), { recursive: true })
    writeFileSync(guardFile(), JSON.stringify({ timestamp: Date.now(), reason }))
  } catch (error) {
    logger.error('[Window] failed to write renderer oom restart guard', error)
  }
}

function showRendererOomRestartSkippedDialog(): void {
  const message = '页面已崩溃，自动恢复已被保护策略暂停。请手动重启应用。'
  mainContext?.shell
    ?.showMessageBox(undefined, { title: '页面已崩溃', message, buttons: ['知道了'] })
    .catch((error) => {
      logger.error('[Window] failed to show renderer oom restart skipped dialog', error)
    })
}
