import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { WINDOW_CONFIG } from '../../base/constants.ts'
import type { SyncRequest } from '../../base/core_events.ts'
import { isMac } from '../../base/env.ts'
import { ipcClient } from '../../base/ipc/ipc_client.ts'
import { appFolders } from '../../base/node/app_folders.ts'
import { logger } from '../../base/node/logger.ts'
import { mainContext, mainReady } from '../main_context.ts'
import type { Bounds } from '../shell/desktop.ts'
import type { ShellWindow } from '../shell/window.ts'
import type { WindowOptions } from '../shell/window_options.ts'
import { shortcutRegister } from './shortcuts.ts'
import { type CloseEvent, PersistentWindow } from './window.ts'

const MINUTE_MS = 60_000
const SYNC_WHILE_AWAY_MS = 15 * MINUTE_MS
const SYNC_WHILE_HERE_MS = 45 * MINUTE_MS
/** Whoever was away longer than this sees the current view brought up to date. */
const AWAY_MS = 10_000
const TITLE_BAR_PX = 40
const { MIN_MAIN_WINDOW_WIDTH: MIN_WIDTH, MIN_MAIN_WINDOW_HEIGHT: MIN_HEIGHT } = WINDOW_CONFIG

interface WindowInfo {
  readonly maxed?: boolean
  readonly w?: number
  readonly h?: number
  readonly x?: number
  readonly y?: number
}

interface WayBack {
  /** Whether an icon in a panel brings the hidden window back. */
  readonly isShown: () => boolean
  readonly quit: () => void
}

/** Notes, calendar, bookshelf and assistant. Closing hides it; the program runs on from the tray. */
export class MainWindow extends PersistentWindow {
  protected readonly bridge = 'main_api'
  /** Given by the tray. */
  wayBack: WayBack | undefined
  private syncTimer: NodeJS.Timeout | undefined
  private lastBlurTime = 0
  /** The view that the page shows, as a sync names it. */
  private currentMenu: SyncRequest = { event: 'notes' }

  /** Its page is drawn before there is anything to show in it. */
  private isHeldBack = false

  name(): string {
    return 'main'
  }

  /** Draws the page, out of sight, while the core reads the notes; the page's calls wait for it. */
  load(): Promise<void> {
    this.isHeldBack = true
    return this.createWindow()
  }

  async reload(): Promise<void> {
    await this.creating
    await this.window?.reload()
  }

  override async show(): Promise<void> {
    this.isHeldBack = false
    await this.creating
    await super.show()
  }

  protected override onShow(): boolean {
    return this.isHeldBack
  }

  protected async initWindow(): Promise<WindowOptions> {
    const info = this.loadWindowInfo()
    const { shell } = await mainReady
    const [areas, { workArea }] = await Promise.all([info?.x === undefined ? [] : shell.workAreas(), shell.display()])
    return mainWindowPlace(info, areas, workArea)
  }

  protected override onCreated(window: ShellWindow): void {
    if (this.loadWindowInfo()?.maxed) window.maximize()
    for (const [keys, key] of [
      ['CommandOrControl+S', 'S'],
      ['CommandOrControl+Shift+F', 'F'],
      ['Esc', 'Esc'],
    ] as const) {
      shortcutRegister(window, keys, () => this.notify('keydown', { key }))
    }
    window.on('blur', () => this.onBlur())
    window.on('focus', () => this.onFocus())
    const tellFullScreen = (isFull: boolean) => () => this.notify('full-screen-change', isFull)
    window.on('enter-full-screen', tellFullScreen(true))
    window.on('leave-full-screen', tellFullScreen(false))
    if (!isMac) {
      window.on('maximize', tellFullScreen(true))
      window.on('unmaximize', tellFullScreen(false))
    }
    window.on('minimize', () => this.notify('minimize'))
    window.once('closed', () => clearInterval(this.syncTimer))
  }

  protected override onClose(event: CloseEvent): void {
    const isFullScreen = this.window?.isFullScreen()
    super.onClose(event)
    if (isMac && isFullScreen) mainContext?.quit()
    this.saveWindowInfo()
  }

  /** Without a tray it stays in the taskbar, whose own "close" then ends the program. */
  protected override putAway(window: ShellWindow): void {
    if (!this.wayBack || this.wayBack.isShown()) window.hide()
    else if (window.isMinimized()) this.wayBack.quit()
    else window.minimize()
  }

  override destroy(): void {
    this.saveWindowInfo()
    super.destroy()
  }

  /** Keeps size, place and state for the next start; a failure costs only that. */
  saveWindowInfo(): void {
    const { window } = this
    if (!window) return
    const { width: w, height: h, x, y } = window.getPlainBounds()
    const info: WindowInfo = window.isMaximized() ? { maxed: true } : { maxed: false, w, h, x, y }
    try {
      mkdirSync(dirname(infoFile()), { recursive: true })
      writeFileSync(infoFile(), JSON.stringify(info))
    } catch (error) {
      logger.error('[Window: main] its size could not be saved', error)
    }
  }

  /** The main page shows another view: brings it up to date now, and whenever the user comes back. */
  setCurrentMenu(syncInfo: SyncRequest): void {
    this.currentMenu = syncInfo
    this.syncCurrentView()
  }

  private loadWindowInfo(): WindowInfo | undefined {
    try {
      const stored = JSON.parse(readFileSync(infoFile(), 'utf8')) as Record<keyof WindowInfo, unknown>
      const { maxed, w, h, x, y } = stored
      const isSized = typeof w === 'number' && typeof h === 'number'
      const isPlaced = typeof x === 'number' && typeof y === 'number'
      return { maxed: maxed === true, ...(isSized && { w, h }), ...(isPlaced && { x, y }) }
    } catch {
      return undefined // the usual size
    }
  }

  private onBlur(): void {
    this.lastBlurTime = Date.now()
    this.syncEvery(SYNC_WHILE_AWAY_MS, '开始定时同步任务-blur')
    this.notify('blur')
  }

  private onFocus(): void {
    this.syncEvery(SYNC_WHILE_HERE_MS, '开始定时同步任务-focus')
    if (this.lastBlurTime && Date.now() - this.lastBlurTime > AWAY_MS) {
      logger.info('间隔10s触发一下同步', this.currentMenu)
      this.syncCurrentView()
    }
    this.lastBlurTime = Date.now()
    this.notify('focus')
  }

  private syncEvery(interval: number, what: string): void {
    clearInterval(this.syncTimer)
    this.syncTimer = setInterval(() => {
      logger.info(what)
      ipcClient.send('sync_all', { event: 'all', source: 'silent' })
    }, interval)
  }

  private syncCurrentView(): void {
    ipcClient.send('sync_all', { ...this.currentMenu, source: 'silent' })
  }
}

/** The screen on which it lay may be gone or smaller now. Its buttons stay in reach, and it is no larger than its screen. */
export function mainWindowPlace(
  { w = 0, h = 0, x = NaN, y = NaN }: WindowInfo = {},
  workAreas: readonly Bounds[],
  primary: Bounds,
): WindowOptions {
  const screen = workAreas.find(
    (area) => x >= area.x && x + w <= area.x + area.width && y >= area.y && y + TITLE_BAR_PX <= area.y + area.height,
  )
  const { width, height } = screen ?? primary
  const [minWidth, minHeight] = [Math.min(MIN_WIDTH, width), Math.min(MIN_HEIGHT, height)]
  return {
    ...(screen && { x, y }),
    width: Math.max(minWidth, Math.min(w, width)),
    height: Math.max(minHeight, Math.min(h, height)),
    minWidth,
    minHeight,
  }
}

const infoFile = () => join(appFolders().cacheRoot, 'window_info')
