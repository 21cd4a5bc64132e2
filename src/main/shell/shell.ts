import { EventEmitter } from 'node:events'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { pathToFileURL } from 'node:url'
import type { Protocol } from 'devtools-protocol'
import { errorMessage, systemReason } from '../../base/error_message.ts'
import { language } from '../../base/locales/lang.ts'
import { BLANK_PAGE, removeMessages, ROOT_TITLE } from './browser.ts'
import { type Cdp, PageClosedError, type Session, besideScripts } from './cdp.ts'
import { Channels } from './channels.ts'
import { Clipboard } from './clipboard.ts'
import type { PagePolicies } from './content_policy.ts'
import { copyPictureIn } from './copy_picture.ts'
import type { Bounds, Desktop, Display } from './desktop.ts'
import { watchDownloads } from './downloads.ts'
import { cancelFiles, dialogStandIn, type FilePicker, systemPicker } from './file_dialogs.ts'
import { explainFailedStart } from './failed_start.ts'
import { ForwardProxy } from './forward_proxy.ts'
import { type Launched, type LaunchOptions, launchBrowser } from './launch.ts'
import { type MenuItem, type MenuPopup, popUpMenu } from './menu.ts'
import { type MessageBoxOptions, showMessageBox } from './message_box.ts'
import { relayWith } from './relay.ts'
import { ServedAddresses, type Server } from './served.ts'
import { Theme } from './theme.ts'
import { type MadeWindow, ShellWindow } from './window.ts'
import type { WindowOptions } from './window_options.ts'

const WINDOW_MS = 20_000
const QUIT_MS = 3_000
const ACTIVATED = 'tellActivated'

interface ShellOptions extends LaunchOptions {
  /** The browser, when it has been launched with the same options already. */
  readonly launched?: Launched
  /** Folder of the program's own pages. */
  readonly pages: string
  /** For pages that need more than the content policy of every page. */
  readonly policies?: PagePolicies
  /** Picture file that stands for every window in the taskbar. */
  readonly icon?: string
  /** Shows file dialogs; the desktop's own when absent, and none without a screen. */
  readonly pickFiles?: FilePicker
  /** Takes faults that have no caller; the console gets them when absent. */
  readonly onFault?: (what: string, error: unknown) => void
}

type BlankPage = Omit<MadeWindow, 'display'>

interface ShellEvents {
  /** The user turned to the program itself, not to one of its windows. */
  activate: []
  'window-opened': [window: ShellWindow]
  'window-all-closed': []
  /** A menu is about to show. */
  menu: [popup: MenuPopup]
  /** `theme.isDark` has another value now. */
  'theme-changed': []
  /** The browser ended although nobody asked it to; all windows are closed. */
  'browser-gone': []
}

/** The browser behind all windows, and what windows share. */
export class Shell extends EventEmitter<ShellEvents> {
  readonly channels = new Channels()
  readonly windows = new Set<ShellWindow>()
  readonly served = new ServedAddresses()
  readonly browser: Cdp
  readonly desktop: Desktop
  /** The browser's way to the internet. */
  readonly proxy: ForwardProxy
  readonly clipboard: Clipboard
  readonly theme = new Theme(() => this.emit('theme-changed'))
  readonly pickFiles: FilePicker
  readonly profile: string
  /** Address of the folder of own pages, with a slash at its end. */
  readonly pages: string
  /** Address of a new window until its page loads. */
  readonly blankPage: string
  readonly policies: PagePolicies
  /** Address of the windows' picture; "" for none. */
  readonly icon: string
  private readonly onFault: (what: string, error: unknown) => void
  /** A page that lives as long as the browser. */
  private root: Session | undefined
  /** The browser's first window, while it is there to open others. */
  private firstWindow: { readonly targetId: string; readonly session: Session } | undefined
  private onTarget: ((target: Protocol.Target.TargetInfo) => void) | undefined
  private opening: Promise<unknown> = Promise.resolve()
  /** The first window's page has a process to wait for, which starts while the program gets ready for it. */
  private firstPage: Promise<BlankPage | undefined> | undefined
  private isQuitting = false

  static async start(options: ShellOptions): Promise<Shell> {
    const launched = options.launched ?? (await launchBrowser(options))
    const shell = new Shell(options, launched, await ForwardProxy.start(undefined, launched.proxyPort))
    try {
      await shell.connect()
    } catch (error) {
      const hasEnded = shell.browser.isClosed
      await shell.quit()
      if (!hasEnded) throw error
      throw new Error(explainFailedStart(launched.program, await shell.browser.readErrorOutput()), { cause: error })
    }
    return shell
  }

  private constructor(options: ShellOptions, { browser, desktop }: Launched, proxy: ForwardProxy) {
    super()
    const { profile, headless = false } = options
    this.profile = profile
    const pages = pathToFileURL(join(options.pages, '/')).href
    // the browser names a drive of Windows by its capital letter, a terminal perhaps not
    this.pages = pages.replace(/(?<=^file:\/\/\/)[a-z](?=:)/, (drive) => drive.toUpperCase())
    this.blankPage = pathToFileURL(join(profile, BLANK_PAGE)).href
    this.policies = options.policies ?? {}
    this.icon = options.icon ? pathToFileURL(options.icon).href : ''
    this.onFault = options.onFault ?? ((what, error) => console.error(`[shell] ${what}:`, error))
    this.desktop = desktop
    this.proxy = proxy
    this.clipboard = new Clipboard(headless, process.platform, (png) => copyPictureIn(this.root, png))
    const pickFiles = options.pickFiles ?? (headless && !dialogStandIn() ? cancelFiles : systemPicker())
    this.pickFiles = (request) => pickFiles(request).catch((error: unknown) => this.tellUnopened(error))
    this.browser = browser
  }

  /**
   * Answers every address that begins with `prefix` ("strivo-history-remote:", "https://cloud.example/") for the
   * program's own pages. Windows that are open already don't notice.
   */
  serve(prefix: string, server: Server): void {
    this.served.serve(prefix, server)
  }

  /**
   * Makes the requests of own pages to `origin` ("https://cloud.example") in their place, for hosts that send no CORS
   * headers. Call it before windows open.
   */
  relay(origin: string, send: typeof fetch = fetch): void {
    this.serve(`${origin.replace(/\/$/, '')}/`, relayWith(send))
  }

  /** Opens a window; its page is loading when the promise settles. */
  open(options: WindowOptions): Promise<ShellWindow> {
    // one after the other: the browser tells only by their order which new page belongs to which request
    const window = this.opening.then(() => this.openNext(options))
    this.opening = window.catch(() => {})
    return window
  }

  /** The primary display, in the pages' pixels. */
  async display(): Promise<Display> {
    if (!this.root) throw new Error('The shell has not started')
    // a first window that lies out of sight counts to the display that is nearest to it
    const screen = this.desktop.outOfSight
      ? `getScreenDetails().then(({ screens }) => screens.find((one) => one.isPrimary) ?? screens[0], () => screen)`
      : `Promise.resolve(screen)`
    const { result } = await this.root.send('Runtime.evaluate', {
      expression: `${screen}.then((one) => [one.devicePixelRatio ?? devicePixelRatio, one.width, one.height,
        one.availLeft, one.availTop, one.availWidth, one.availHeight].join())`,
      awaitPromise: true,
    })
    const [scaleFactor = 1, w = 0, h = 0, x = 0, y = 0, width = 0, height = 0] = String(result.value)
      .split(',')
      .map(Number)
    return { scaleFactor, bounds: { x: 0, y: 0, width: w, height: h }, workArea: { x, y, width, height } }
  }

  /** What panels leave free of each display. */
  async workAreas(): Promise<readonly Bounds[]> {
    if (!this.root) throw new Error('The shell has not started')
    const { result } = await this.root.send('Runtime.evaluate', {
      expression: `getScreenDetails().then(({ screens }) => screens.map((one) =>
        ({ x: one.availLeft, y: one.availTop, width: one.availWidth, height: one.availHeight })))`,
      awaitPromise: true,
      returnByValue: true,
    })
    return Array.isArray(result.value) ? (result.value as Bounds[]) : [(await this.display()).workArea]
  }

  /** The browser's processes, with the seconds of processor time that each has used. */
  async processes(): Promise<readonly { readonly id: number; readonly type: string; readonly cpuTime: number }[]> {
    return (await this.browser.root.send('SystemInfo.getProcessInfo')).processInfo
  }

  /** Pops a menu up in the window, where the pointer was last used or at a point of the page. */
  async popUpMenu(window: ShellWindow, items: readonly MenuItem[], at = window.getPointer()): Promise<void> {
    this.emit('menu', { source: 'menu-popup', items, window })
    await popUpMenu(window, items, at)
  }

  /** Asks the user over a window, or in one of its own; gives the number of the pressed button. */
  showMessageBox(window: ShellWindow | undefined, options: MessageBoxOptions): Promise<number> {
    return showMessageBox(this, window, options)
  }

  /** Ends the browser with all its windows; nothing is asked. */
  async quit(): Promise<void> {
    this.isQuitting = true
    const { process: child, closed } = this.browser
    this.browser.root.tell('Browser.close')
    const late = setTimeout(() => child.kill('SIGKILL'), QUIT_MS)
    await closed
    if (child.pid && child.exitCode === null && child.signalCode === null) {
      await new Promise((resolve) => child.once('exit', resolve))
    }
    clearTimeout(late)
    this.desktop.close()
    this.proxy.close()
    await removeMessages(this.profile)
  }

  /** For work that nobody waits for: a failure is reported, unless the window or the browser has just closed. */
  guarded(what: string, work: Promise<unknown>): void {
    work.catch((error: unknown) => {
      if (!isAfterTheEnd(error)) this.onFault(what, error)
    })
  }

  private async connect(): Promise<void> {
    const { browser, desktop } = this
    void browser.closed.then(() => this.onBrowserClosed())
    const { root } = browser
    root.on('Target.targetCreated', ({ targetInfo }) => this.onTargetCreated(targetInfo))
    root.on('Target.targetDestroyed', ({ targetId }) => {
      for (const window of this.windows) window.onTargetClosed(targetId)
      this.onWindowClosed(this.windowOf(targetId))
    })
    root.on('Target.targetCrashed', ({ targetId, status, errorCode }) => {
      this.windowOf(targetId)?.onCrashed(status, errorCode)
    })
    const firstSession = this.nextTarget().then(async ({ targetId, url }) => ({
      targetId,
      url,
      session: await browser.attach(targetId),
    }))
    // all at once: a browser that has just started takes its time for each answer
    const [{ targetId, url, session }] = await Promise.all([
      firstSession,
      root.send('Target.setDiscoverTargets', { discover: true }),
      watchDownloads(root, {
        folder: join(this.profile, 'downloads'),
        pickFiles: this.pickFiles,
        mayDownload: (frame) => this.mayDownload(frame),
        onLost: (name, error) => this.tellLost(name, error),
      }),
    ])
    await Promise.all([desktop.adoptRoot(ROOT_TITLE), this.documentLoads(session, url)])
    this.firstWindow = { targetId, session }
    this.root = desktop.outOfSight ? await this.openHidden(url) : session
    if (!desktop.hidesByMinimizing) this.firstPage = this.openBlank().catch(() => undefined)
    // windows open meanwhile; they hear of it
    this.guarded('theme of the system', this.theme.watch(this.root))
    if (desktop.hidesByMinimizing && !desktop.outOfSight) await this.minimizeRoot(session, targetId)
    desktop.on('state', (native, state) => this.windowByNative(native)?.onState(state))
    desktop.on('bounds', (native) => this.windowByNative(native)?.onBounds())
    desktop.on('active', (native) => {
      const active = this.windowByNative(native)
      // first the one that loses the focus, as pages expect
      for (const window of this.windows) if (window !== active) window.onActive(false)
      active?.onActive(true)
    })
  }

  /** A page of the program may, an outside page only when somebody uses it. */
  private async mayDownload(frame: string): Promise<boolean> {
    if (this.windowOf(frame)) return true
    const used = await Promise.all(Array.from(this.windows, (window) => window.isViewUsed()))
    return used.includes(true)
  }

  private tellLost(name: string, error: unknown): void {
    this.onFault(`download of ${name}`, error)
    const reason = systemReason(errorMessage(error))
    this.tell(`“${name}”没有保存${reason && `：${reason}`}。请重试。`)
  }

  /** A dialog that cannot be shown counts as cancelled. */
  private tellUnopened(error: unknown): readonly string[] {
    this.onFault('file dialog', error)
    this.tell('选择文件的窗口没有打开', errorMessage(error))
    return []
  }

  /** Where the user is, which may be another window than the one that has asked for something. */
  private tell(message: string, detail?: string): void {
    const window = [...this.windows].find(({ focused }) => focused)
    this.guarded('notice', this.showMessageBox(window, { message, detail, buttons: ['确定'] }))
  }

  /**
   * Waits until the page shows its document. On a busy computer an empty one is there before, which can open no window,
   * and takes with it what listens in it.
   */
  private async documentLoads(page: Session, url: string): Promise<void> {
    // without it no window could open any more
    page.on('Inspector.targetCrashed', () => page.tell('Page.reload'))
    page.tell('Inspector.enable')
    const navigated = new Promise<void>((resolve) => page.on('Page.frameNavigated', () => resolve()))
    // in this order, so that no navigation falls between the two
    const [, { frameTree }] = await Promise.all([page.send('Page.enable'), page.send('Page.getFrameTree')])
    if (frameTree.frame.url === url) return
    await Promise.race([navigated, this.browser.closed, delay(WINDOW_MS, undefined, { ref: false })])
  }

  /** A page without a window. It can open none either. */
  private async openHidden(url: string): Promise<Session> {
    const { targetId } = await this.browser.root.send('Target.createTarget', { url, hidden: true })
    const session = await this.browser.attach(targetId)
    await this.documentLoads(session, url)
    return session
  }

  /** Where nothing can be hidden, the first window waits in the taskbar. Who brings it up wants the program. */
  private async minimizeRoot(session: Session, targetId: string): Promise<void> {
    const { root } = this.browser
    // without it no window could open any more; at the program's own end nothing is asked
    session.on('Page.javascriptDialogOpening', () => {
      session.tell('Page.handleJavaScriptDialog', { accept: this.isQuitting })
    })
    await session.send('Page.enable')
    const { windowId } = await root.send('Browser.getWindowForTarget', { targetId })
    const minimize = () => root.send('Browser.setWindowBounds', { windowId, bounds: { windowState: 'minimized' } })
    await minimize()
    session.on('Runtime.bindingCalled', ({ name }) => {
      if (name !== ACTIVATED) return
      this.guarded('the first window stays in sight', minimize())
      this.emit('activate')
    })
    await session.send('Runtime.addBinding', { name: ACTIVATED })
    await session.send('Runtime.evaluate', {
      expression: `document.title = ${JSON.stringify(language.strivo)}
        document.addEventListener('visibilitychange', () => document.hidden || ${ACTIVATED}(''))
        addEventListener('beforeunload', (event) => event.preventDefault())`,
      userGesture: true, // without one the browser closes the page without asking
    })
  }

  private async openNext(options: WindowOptions): Promise<ShellWindow> {
    if (!this.root) throw new Error('The shell has not started')
    const [first, display] = await Promise.all([this.firstPage, this.display()])
    this.firstPage = undefined
    const page = first ?? (await this.openBlank())
    const window = new ShellWindow(this, options, { ...page, display })
    this.windows.add(window)
    await window.start()
    if (this.desktop.outOfSight) this.closeFirstWindow()
    this.emit('window-opened', window)
    return window
  }

  /** It would stay in the taskbar. From now on the windows open each other. */
  private closeFirstWindow(): void {
    if (!this.firstWindow || !this.windows.size) return
    this.browser.root.tell('Target.closeTarget', { targetId: this.firstWindow.targetId })
    this.firstWindow = undefined
  }

  private async openBlank(): Promise<BlankPage> {
    const { browser, desktop } = this
    const own = this.firstWindow ? undefined : [...this.windows].find(({ isCrashed }) => !isCrashed)?.session
    const opener = this.firstWindow?.session ?? own
    // the program's pages have no `open` of the browser, but a world beside their scripts has
    const world = own && { contextId: await besideScripts(own) }
    const made = this.nextTarget().then(async ({ targetId }) => {
      const session = await browser.attach(targetId)
      const { windowId } = await browser.root.send('Browser.getWindowForTarget', { targetId })
      return { targetId, session, windowId }
    })
    const caught = desktop.catchNext()
    const asked = opener
      ? opener.send('Runtime.evaluate', {
          expression: `void open(${JSON.stringify(this.blankPage)}, '_blank', 'popup,noopener')`,
          userGesture: true,
          ...world,
        })
      : // after a crash of all pages; it shows its address, but can tell what has happened
        browser.root.send('Target.createTarget', { url: this.blankPage, newWindow: true })
    const [page, native] = await Promise.all([made, caught, asked])
    // a window that nobody sees yet would take the keys that the user types
    if (desktop.outOfSight) [...this.windows].find(({ focused }) => focused)?.focus()
    return { ...page, native }
  }

  /** The next page that the browser makes. */
  private nextTarget(): Promise<Protocol.Target.TargetInfo> {
    const { promise, resolve, reject } = Promise.withResolvers<Protocol.Target.TargetInfo>()
    const late = setTimeout(() => {
      this.onTarget = undefined // should it still come, it is closed
      reject(new Error('The browser opened no window'))
    }, WINDOW_MS)
    this.onTarget = resolve
    void this.browser.closed.then(() => reject(new Error('The browser ended before it opened a window')))
    promise.then(
      () => clearTimeout(late),
      () => clearTimeout(late), // whoever waits for the window hears of it
    )
    return promise
  }

  private onTargetCreated(target: Protocol.Target.TargetInfo): void {
    if (target.type !== 'page' || target.url.startsWith('devtools://')) return
    const { onTarget } = this
    this.onTarget = undefined
    if (onTarget) onTarget(target)
    // no page opens windows of its own
    else this.browser.root.tell('Target.closeTarget', { targetId: target.targetId })
  }

  private onWindowClosed(window: ShellWindow | undefined): void {
    if (!window) return
    this.windows.delete(window)
    this.theme.remove(window.session)
    window.onClosed()
    if (!this.windows.size && !this.isQuitting) this.emit('window-all-closed')
  }

  private onBrowserClosed(): void {
    for (const window of this.windows) {
      this.windows.delete(window)
      window.onClosed()
    }
    if (!this.isQuitting) this.emit('browser-gone')
  }

  private windowOf(targetId: string): ShellWindow | undefined {
    return [...this.windows].find((window) => window.targetId === targetId)
  }

  private windowByNative(native: number): ShellWindow | undefined {
    return [...this.windows].find((window) => window.native === native)
  }
}

/** The page went away or on while something was on its way to it. */
function isAfterTheEnd(error: unknown): boolean {
  if (error instanceof PageClosedError) return true
  return (
    error instanceof Error &&
    /Browser window not found|No target with given id|Invalid InterceptionId|Cannot find context|context was destroyed/.test(
      error.message,
    )
  )
}
