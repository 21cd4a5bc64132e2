import { isMac, useNativeFrame } from '../../base/env.ts'
import type { BridgeName } from '../../base/bridge_types.ts'
import type { Payload } from '../../base/ipc/envelope.ts'
import { logger } from '../../base/node/logger.ts'
import type { MainMessages } from '../../base/page_channels.ts'
import { buildStrivoLinkNotifyPayload } from '../../base/strivo_links.ts'
import { bridgeScript } from '../bridge/script.ts'
import { mainContext, mainReady } from '../main_context.ts'
import { openOutside } from '../links/open_outside.ts'
import { pageBridgeFile } from '../program_files.ts'
import { proxySettings } from '../network/proxy.ts'
import { handleRendererProcessGone } from '../lifecycle/renderer_gone.ts'
import { registerSelftestWindow } from '../selftest/index.ts'
import type { ShellWindow } from '../shell/window.ts'
import type { WindowOptions } from '../shell/window_options.ts'
import { getDevToolsEnable, registerDevtoolsShortcut, shortcutRegister } from './shortcuts.ts'

export interface CloseEvent {
  preventDefault(): void
}

/** As the pages' papers are by day and by night. */
const PAPER = { day: '#ffffff', night: '#111418' } as const

const kinds = new WeakMap<ShellWindow, Pick<Window, 'name' | 'background'>>()

export const kindOfWindow = (window: ShellWindow) => kinds.get(window)

/** The name of the window's kind, such as "main"; "window" without one. */
export const nameOfWindow = (window: ShellWindow): string => kinds.get(window)?.name() ?? 'window'

/** The main window's native window, whoever asks. */
export const getMainBrowserWindow = (): ShellWindow | undefined =>
  [...(mainContext?.shell.windows ?? [])].find((window) => nameOfWindow(window) === 'main')

/**
 * One kind of window. After its native window was closed, `show` makes the next one. Its page loads only when the
 * proxy is set, and never leaves the program.
 */
export abstract class Window<Params = void> {
  protected window: ShellWindow | undefined
  protected creating: Promise<void> | undefined

  /** The kind's name. */
  abstract name(): string

  /** Its page, for a kind that has several. */
  protected pageName(_params: Params): string {
    return this.name()
  }

  protected abstract readonly bridge: BridgeName

  /** How the native window is made. */
  protected abstract initWindow(params: Params): WindowOptions | Promise<WindowOptions>

  /** What the window shows until its page has drawn itself. A light one would flash by night. */
  background(isDark: boolean): string {
    return isDark ? PAPER.night : PAPER.day
  }

  /** Wires what only this kind does; its page has not begun to load. */
  protected onCreated(_window: ShellWindow, _params: Params): void {}

  /** The user or the page wants to close the window. */
  protected onClose(_event: CloseEvent): void {}

  /** True when the kind has decided itself whether the new window shows. */
  protected onShow(_window: ShellWindow): boolean {
    return false
  }

  async show(params: Params): Promise<void> {
    if (this.window) this.window.show()
    else await this.createWindow(params)
  }

  /** Joins a creation that is under way. Fulfilled when the page has loaded and the window shows, if it does. */
  createWindow(params: Params): Promise<void> {
    return (this.creating ??= this.create(params).finally(() => (this.creating = undefined)))
  }

  close(): void {
    this.window?.close()
  }

  destroy(): void {
    this.window?.destroy()
  }

  exist(): boolean {
    return this.window !== undefined
  }

  /** Sends the page a message; nothing happens without a window. */
  notify<K extends keyof MainMessages>(channel: K, ...[payload]: Payload<MainMessages[K]>): void {
    this.window?.send(channel, payload)
  }

  /** True when the address is a link into the program, whether or not somebody could take it. */
  protected dispatchStrivoLink(url: string): boolean {
    const notice = buildStrivoLinkNotifyPayload(url)
    if (!notice) return false
    const main = getMainBrowserWindow()
    if (!main) {
      logger.warn(`[Window: ${this.name()}] main window not found for internal link: ${url}`)
      return true
    }
    main.show()
    main.send('notify_main', notice)
    logger.info(`[Window: ${this.name()}] handled internal link`, notice)
    return true
  }

  private async open(params: Params): Promise<ShellWindow> {
    const { shell } = await mainReady
    const options = await this.initWindow(params)
    return shell.open({
      frame: useNativeFrame,
      bridge: bridgeScript(pageBridgeFile, this.bridge),
      backgroundColor: this.background(shell.theme.isDark),
      ...options,
    })
  }

  private async create(params: Params): Promise<void> {
    const name = this.name()
    const page = `${this.pageName(params)}.html`
    const [opened] = await Promise.all([
      this.open(params),
      proxySettings.setWindowProxy().catch((error: unknown) => {
        logger.error(`[Window: ${name}] Failed to apply proxy before load`, error)
      }),
    ])
    // a logout takes all windows, also one that waits for its page
    const window = opened.destroyed ? await this.open(params) : opened
    this.window = window
    kinds.set(window, this)
    registerSelftestWindow(name, window)
    window.once('closed', () => {
      if (this.window === window) this.window = undefined
    })
    window.on('render-process-gone', (details) => void handleRendererProcessGone(name, window, details))
    window.on('page-error', (text) => logger.error(`[Window: ${name}] page error`, text))
    window.on('close', (event) => this.onClose(event))
    if (!isMac) window.on('resized', () => window.send('resize'))
    this.registerShortcuts(window)
    this.keepInside(window)
    this.onCreated(window, params)
    const loaded = new Promise<boolean>((resolve) => {
      window.once('closed', () => resolve(false))
      window.once('ready-to-show', () => resolve(!this.onShow(window)))
    })
    await window.load(page)
    if (!(await loaded)) return
    // a window without its page is light, which would flash
    if (mainContext?.shell.theme.isDark) await window.drawn()
    window.show()
  }

  private keepInside(window: ShellWindow): void {
    const leave = (url: string) => {
      if (this.dispatchStrivoLink(url)) return
      openOutside(url, window).catch((error: unknown) => {
        logger.error(`[Window: ${this.name()}] the address could not be opened`, error)
      })
    }
    window.on('will-navigate', leave)
    window.on('new-window', leave)
  }

  private registerShortcuts(window: ShellWindow): void {
    registerDevtoolsShortcut(window, () => {
      logger.info('快捷键触发，打开开发者工具', this.name(), getDevToolsEnable())
      if (!getDevToolsEnable()) return
      window.toggleDevTools().catch((error: unknown) => logger.error('[Window] no developer tools', error))
    })
    if (!isMac) return
    shortcutRegister(window, 'Command+W', () => this.hideByKey(window))
    // the menu bar is the browser's, whose own way out does not reach the program
    shortcutRegister(window, 'Command+Q', () => mainContext?.quit())
  }

  /** Never closes the window, and leaves full screen first, whose empty space would stay. */
  protected hideByKey(window: ShellWindow): void {
    if (!window.isFullScreen()) return window.hide()
    window.once('leave-full-screen', () => window.hide())
    window.setFullScreen(false)
  }
}

/** Hides when the user closes it, and keeps its page; only its own `close` and `destroy` end it. */
export abstract class PersistentWindow<Params = void> extends Window<Params> {
  private canClose = false

  override close(): void {
    this.canClose = true
    super.close()
  }

  protected override onClose(event: CloseEvent): void {
    const { canClose } = this
    this.canClose = false
    if (canClose) return
    event.preventDefault()
    if (this.window) this.putAway(this.window)
  }

  protected putAway(window: ShellWindow): void {
    window.hide()
  }
}
