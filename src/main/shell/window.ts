import { randomBytes } from 'node:crypto'
import { EventEmitter } from 'node:events'
import type { Protocol } from 'devtools-protocol'
import { PAGE_HOST, PAGE_MANNERS, VIEW_LINKS } from '#shell_in_page'
import type { Session } from './cdp.ts'
import { type Bounds, type BrowserWindowState, type Desktop, PLAIN_STATE, type WindowState } from './desktop.ts'
import { dragged } from './drag.ts'
import { BINDING, PageLink, SYNC_URL } from './page_link.ts'
import { RequestGuard } from './request_guard.ts'
import type { Shell } from './shell.ts'
import type { Key, WindowEvents, WindowOptions } from './window_options.ts'

/** Moving and resizing come as many small notices; after this pause the gesture counts as finished. */
const GESTURE_END_MS = 120
/** A navigation and the page's question about it belong together when they are this close. */
const SAME_NAVIGATION_MS = 500
let lastId = 0

/** One window with its page. `shell.open` makes them. */
export class ShellWindow extends EventEmitter<WindowEvents> {
  readonly id = ++lastId
  url = ''
  title = ''
  loading = false
  visible = false
  focused = false
  destroyed = false
  /** The window system's number for it. */
  readonly native: number
  readonly options: WindowOptions
  readonly targetId: string
  readonly session: Session
  private readonly shell: Shell
  private readonly desktop: Desktop
  private readonly windowId: number
  private readonly frame: string
  private readonly link: PageLink
  private readonly guard: RequestGuard
  private state: WindowState = PLAIN_STATE
  private bounds: Bounds
  /** Where it lay when the last `moved` or `resized` was told. */
  private settled: Bounds
  private isOnTop: boolean
  private skipsTaskbar: boolean
  private parent: ShellWindow | undefined
  private openModals = 0
  private zoom = 1
  private dragStart: Bounds | undefined
  private gestureEnd: NodeJS.Timeout | undefined
  /** The page may be left without asking: the main process itself closes, loads or reloads it. */
  private mayLeave = false
  private asked: { readonly url: string; readonly at: number } | undefined

  constructor(
    shell: Shell,
    options: WindowOptions,
    made: { targetId: string; session: Session; native: number; windowId: number; frame: string; workArea: Bounds },
  ) {
    super()
    this.shell = shell
    this.desktop = shell.desktop
    this.options = options
    this.targetId = made.targetId
    this.session = made.session
    this.native = made.native
    this.windowId = made.windowId
    this.frame = made.frame
    this.isOnTop = options.alwaysOnTop ?? false
    this.skipsTaskbar = options.skipTaskbar ?? false
    this.parent = options.parent
    this.bounds = firstBounds(options, made.workArea)
    this.settled = this.bounds
    this.link = new PageLink({
      token: randomBytes(16).toString('hex'),
      session: this.session,
      channels: shell.channels,
      event: { sender: this },
      folder: shell.profile,
      onShell: (what, args) => this.onPageReport(what, args),
    })
    this.guard = new RequestGuard({
      frame: this.frame,
      pages: shell.pages,
      served: shell.served,
      link: this.link,
      onLeave: (url) => this.emit('will-navigate', url),
      onViewLeave: (url) => this.emit('view-navigate', url),
    })
  }

  /** Wires the new, still hidden window and starts its page. */
  async start(): Promise<void> {
    const { session, options } = this
    this.listen()
    await Promise.all([
      session.send('Page.enable'),
      session.send('Runtime.enable'),
      session.send('Debugger.enable'), // for pathForFile
      session.send('DOM.enable'),
      session.send('Runtime.addBinding', { name: BINDING }),
      session.send('Page.addScriptToEvaluateOnNewDocument', { source: this.pageScript() }),
      session.send('Fetch.enable', { patterns: this.guard.patterns }),
      session.send('Target.setAutoAttach', {
        autoAttach: true,
        waitForDebuggerOnStart: true,
        flatten: true,
        filter: [{ type: 'iframe' }],
      }),
    ])
    this.desktop.setFrame(this.native, {
      hasFrame: options.frame !== false,
      isResizable: options.resizable !== false,
      isMinimizable: options.minimizable !== false,
      isMaximizable: options.maximizable !== false,
    })
    if (this.parent) this.desktop.setParent(this.native, this.parent.native)
    if (options.backgroundColor) await this.setBackgroundColor(options.backgroundColor)
    await this.setBounds(this.bounds)
    this.once('did-finish-load', () => this.emit('ready-to-show'))
    if (options.page !== undefined) await this.load(options.page)
    if (options.show) this.show()
  }

  // --- page

  /** Loads a page file below the shell's `pages` folder. */
  async load(page: string): Promise<void> {
    this.mayLeave = true
    this.loading = true
    const { errorText } = await this.session.send('Page.navigate', { url: this.shell.pages + page })
    if (errorText) throw new Error(`The page ${page} does not load: ${errorText}`)
  }

  async reload(): Promise<void> {
    this.mayLeave = true
    this.loading = true
    await this.session.send('Page.reload')
  }

  /** Sends to the page's `host.on` listeners; nothing happens when the page is gone or has no bridge. */
  send(channel: string, ...args: unknown[]): void {
    if (!this.destroyed) this.link.send(channel, args)
  }

  async evaluate(expression: string): Promise<unknown> {
    const { result, exceptionDetails } = await this.session.send('Runtime.evaluate', {
      expression,
      awaitPromise: true,
      returnByValue: true,
      userGesture: true,
    })
    if (exceptionDetails) throw new Error(textOfException(exceptionDetails))
    return result.value
  }

  /** A PNG of the page or a part of it, whether the window is shown or not. */
  async capture(clip?: Bounds): Promise<Buffer> {
    const { data } = await this.session.send('Page.captureScreenshot', {
      format: 'png',
      ...(clip && { clip: { ...clip, scale: 1 } }),
    })
    return Buffer.from(data, 'base64')
  }

  async printToPDF(options: Protocol.Page.PrintToPDFRequest = {}): Promise<Buffer> {
    const { data } = await this.session.send('Page.printToPDF', {
      printBackground: true,
      preferCSSPageSize: true,
      ...options,
    })
    return Buffer.from(data, 'base64')
  }

  async setTitle(title: string): Promise<void> {
    await this.evaluate(`document.title = ${JSON.stringify(title)}`)
  }

  async setZoom(factor: number): Promise<void> {
    this.zoom = factor
    await this.evaluate(`document.documentElement.style.zoom = ${factor}`)
  }

  async setBackgroundColor(color: string): Promise<void> {
    await this.session.send('Emulation.setDefaultBackgroundColorOverride', { color: toRgba(color) })
  }

  async openDevTools(): Promise<void> {
    await this.shell.browser.root.send('Target.openDevTools', { targetId: this.targetId })
  }

  // --- window

  show(focus = true): void {
    if (this.destroyed) return
    if (!this.visible) {
      this.visible = true
      this.desktop.show(this.native, {
        isOnTop: this.isOnTop,
        skipsTaskbar: this.skipsTaskbar,
        isModal: this.options.modal ?? false,
        isMaximized: this.state.isMaximized,
        isFullScreen: this.state.isFullScreen,
      })
      if (this.desktop.hidesByMinimizing) this.tellBrowser({ windowState: 'normal' })
      // the window system may have put it elsewhere
      if (this.isPlain()) this.tellBrowser(toBrowserBounds(this.bounds))
      this.blockParent(true)
      this.emit('show')
    }
    if (this.state.isMinimized) this.restore()
    if (focus) this.focus()
  }

  hide(): void {
    if (!this.visible || this.destroyed) return
    this.visible = false
    this.blockParent(false)
    this.desktop.hide(this.native)
    if (this.desktop.hidesByMinimizing) this.tellBrowser({ windowState: 'minimized' })
    this.emit('hide')
  }

  focus(): void {
    if (this.visible) this.desktop.activate(this.native)
  }

  minimize(): void {
    this.setBrowserState('minimized')
  }

  restore(): void {
    this.setBrowserState('normal')
  }

  maximize(): void {
    this.setBrowserState('maximized')
  }

  unmaximize(): void {
    this.setBrowserState('normal')
  }

  setFullScreen(isFullScreen: boolean): void {
    this.setBrowserState(isFullScreen ? 'fullscreen' : 'normal')
  }

  isMaximized(): boolean {
    return this.state.isMaximized
  }

  isMinimized(): boolean {
    return this.state.isMinimized
  }

  isFullScreen(): boolean {
    return this.state.isFullScreen
  }

  isAlwaysOnTop(): boolean {
    return this.isOnTop
  }

  setAlwaysOnTop(isOnTop: boolean): void {
    if (isOnTop === this.isOnTop) return
    this.isOnTop = isOnTop
    if (this.visible) this.desktop.setOnTop(this.native, isOnTop)
    this.emit('always-on-top-changed', isOnTop)
  }

  setSkipTaskbar(skips: boolean): void {
    this.skipsTaskbar = skips
    if (this.visible) this.desktop.setSkipsTaskbar(this.native, skips)
  }

  getParent(): ShellWindow | undefined {
    return this.parent?.destroyed ? undefined : this.parent
  }

  setParent(parent: ShellWindow | undefined): void {
    this.parent = parent
    this.desktop.setParent(this.native, parent?.native ?? 0)
  }

  getBounds(): Bounds {
    return this.bounds
  }

  async setBounds(bounds: Partial<Bounds>): Promise<void> {
    this.bounds = { ...this.bounds, ...bounds }
    const { width, height } = this.bounds
    const { resizable, minWidth = 0, minHeight = 0, maxWidth = 0, maxHeight = 0 } = this.options
    const isFixed = resizable === false
    this.desktop.setSizeLimits(
      this.native,
      isFixed ? { width, height } : { width: minWidth, height: minHeight },
      isFixed ? { width, height } : { width: maxWidth, height: maxHeight },
    )
    if (!this.isPlain()) this.setBrowserState('normal')
    await this.shell.browser.root.send('Browser.setWindowBounds', {
      windowId: this.windowId,
      bounds: toBrowserBounds(this.bounds),
    })
    this.desktop.browserChanged(this.native, { moved: true })
  }

  /** Asks the `close` listeners, then closes. */
  close(): void {
    if (!this.destroyed && this.askToClose()) this.destroy()
  }

  /** Closes without asking. */
  destroy(): void {
    if (this.destroyed) return
    this.mayLeave = true
    this.shell.browser.root.tell('Target.closeTarget', { targetId: this.targetId })
  }

  // --- what the shell passes on

  onState(state: WindowState): void {
    // a hidden window has no state for the window system; it gets its old one back with the next show
    if (!this.visible) return
    const before = this.state
    this.state = state
    if (state.isMinimized !== before.isMinimized) this.emit(state.isMinimized ? 'minimize' : 'restore')
    if (state.isMaximized !== before.isMaximized) this.emit(state.isMaximized ? 'maximize' : 'unmaximize')
    if (state.isFullScreen !== before.isFullScreen) {
      this.emit(state.isFullScreen ? 'enter-full-screen' : 'leave-full-screen')
    }
    if (state.isOnTop !== this.isOnTop && state.isOnTop !== before.isOnTop) {
      this.isOnTop = state.isOnTop
      this.emit('always-on-top-changed', state.isOnTop)
    }
  }

  onActive(isActive: boolean): void {
    if (isActive === this.focused) return
    this.focused = isActive
    this.emit(isActive ? 'focus' : 'blur')
  }

  onBounds(): void {
    clearTimeout(this.gestureEnd)
    this.gestureEnd = setTimeout(() => void this.settle(), GESTURE_END_MS)
  }

  onCrashed(reason: string, exitCode: number): void {
    this.loading = false
    this.emit('render-process-gone', { reason, exitCode })
  }

  onClosed(): void {
    if (this.destroyed) return
    if (this.visible) this.blockParent(false)
    this.destroyed = true
    this.visible = false
    clearTimeout(this.gestureEnd)
    this.onActive(false)
    this.emit('closed')
  }

  // --- inside

  private listen(): void {
    const { session, link, guard } = this
    session.on('Runtime.bindingCalled', ({ name, executionContextId, payload }) => {
      if (name === BINDING) this.shell.guarded('message of a page', link.receive(executionContextId, payload))
    })
    session.on('Runtime.executionContextCreated', ({ context }) => {
      if (context.auxData?.isDefault && context.auxData.frameId === this.frame) link.context = context.id
    })
    session.on('Runtime.exceptionThrown', ({ exceptionDetails }) => {
      this.emit('page-error', textOfException(exceptionDetails))
    })
    session.on('Fetch.requestPaused', (paused) => {
      this.shell.guarded(`request ${paused.request.url}`, guard.onPageRequest(session, paused))
    })
    session.on('Target.attachedToTarget', ({ sessionId }) => {
      this.shell.guarded('frame of an outside page', this.guardFrame(this.shell.browser.session(sessionId)))
    })
    session.on('Page.javascriptDialogOpening', ({ type }) => this.onPageDialog(type))
    session.on('Page.frameRequestedNavigation', ({ frameId, disposition, url }) => {
      if (frameId === this.frame && disposition === 'currentTab') this.asked = { url, at: Date.now() }
    })
    session.on('Page.frameNavigated', ({ frame }) => {
      if (frame.parentId) return
      this.url = frame.url + (frame.urlFragment ?? '')
      this.mayLeave = false
    })
    session.on('Page.navigatedWithinDocument', ({ frameId, url }) => {
      if (frameId === this.frame) this.url = url
    })
    session.on('Page.loadEventFired', () => this.onLoaded())
    session.on('Debugger.paused', ({ callFrames }) => {
      this.shell.guarded('path of a file', this.tellPathOfFile(callFrames[0]?.callFrameId))
    })
  }

  private pageScript(): string {
    const { frame, resizable, bridge = '' } = this.options
    const host = { binding: BINDING, token: this.link.token, syncUrl: SYNC_URL, pages: this.shell.pages }
    const manners = { isFrameless: frame === false, isResizable: resizable !== false }
    return `(() => { 'use strict'
const host = (${PAGE_HOST})(${JSON.stringify(host)})
if (!host) return
;(${PAGE_MANNERS})(host, ${JSON.stringify(manners)})
${bridge}
})()`
  }

  private onLoaded(): void {
    if (this.url === 'about:blank') return
    this.loading = false
    // without a gesture the browser closes the page without asking
    this.session.tell('Runtime.evaluate', { expression: '0', userGesture: true })
    if (this.zoom !== 1) this.shell.guarded('zoom', this.setZoom(this.zoom))
    this.emit('did-finish-load')
  }

  /** A frame with a process of its own, which is an outside page: it gets no bridge, and its documents are watched. */
  private async guardFrame(session: Session): Promise<void> {
    session.on('Fetch.requestPaused', (paused) => {
      this.shell.guarded(`request ${paused.request.url}`, this.guard.onFrameDocument(session, paused))
    })
    await session.send('Fetch.enable', { patterns: [{ urlPattern: '*', resourceType: 'Document' }] })
    await session.send('Page.enable')
    await session.send('Page.addScriptToEvaluateOnNewDocument', { source: `(${VIEW_LINKS})()` })
    await session.send('Runtime.runIfWaitingForDebugger')
  }

  /** `pathForFile` stands still in the page; fills its answer in and lets it go on. */
  private async tellPathOfFile(callFrameId: string | undefined): Promise<void> {
    const { session } = this
    try {
      if (!callFrameId) return
      const { result } = await session.send('Debugger.evaluateOnCallFrame', {
        callFrameId,
        expression: `typeof shellAsksForPathOf === 'undefined' ? undefined : shellAsksForPathOf`,
      })
      if (!result.objectId) return
      const { path } = await session.send('DOM.getFileInfo', { objectId: result.objectId })
      await session.send('Debugger.evaluateOnCallFrame', { callFrameId, expression: `path = ${JSON.stringify(path)}` })
    } finally {
      session.tell('Debugger.resume')
    }
  }

  private onPageReport(what: string, args: readonly unknown[]): void {
    switch (what) {
      case 'drag':
        return this.drag(String(args[0]), [Number(args[1]), Number(args[2])])
      case 'drag-end':
        this.dragStart = undefined
        return this.onBounds()
      case 'toggle-maximize':
        if (this.options.resizable === false || this.options.maximizable === false) return
        return this.state.isMaximized ? this.unmaximize() : this.maximize()
      case 'key':
        this.emit('key', args[0] as Key)
        return
      case 'navigate':
        return this.leave(String(args[0]))
      case 'open':
        this.emit('new-window', String(args[0]))
    }
  }

  private drag(edge: string, way: readonly [number, number]): void {
    if (!this.isPlain()) return
    this.dragStart ??= this.bounds
    this.bounds = dragged(this.dragStart, edge, way, this.options)
    this.tellBrowser(toBrowserBounds(this.bounds))
  }

  private leave(url: string): void {
    if (url.startsWith(this.shell.pages)) this.shell.guarded(url, this.load(url.slice(this.shell.pages.length)))
    else this.emit('will-navigate', url)
  }

  /**
   * The browser asks before it leaves a page, for a closing window as for a navigation. Answered before it is drawn;
   * alert, confirm and prompt of a page would hold it up for ever, so they are dismissed.
   */
  private onPageDialog(type: Protocol.Page.DialogType): void {
    let accept = false
    if (type === 'beforeunload') {
      const navigation = this.asked && Date.now() - this.asked.at < SAME_NAVIGATION_MS ? this.asked.url : undefined
      this.asked = undefined
      if (this.mayLeave) accept = true
      else if (navigation === undefined) accept = this.askToClose()
      else if (navigation.startsWith(this.shell.pages)) accept = true
      else this.emit('will-navigate', navigation)
    }
    this.session.tell('Page.handleJavaScriptDialog', { accept })
  }

  private askToClose(): boolean {
    let isRefused = false
    this.emit('close', {
      preventDefault() {
        isRefused = true
      },
    })
    return !isRefused
  }

  private isPlain(): boolean {
    return !this.state.isMaximized && !this.state.isFullScreen && !this.state.isMinimized
  }

  private setBrowserState(windowState: BrowserWindowState): void {
    if (!this.visible) {
      // becomes true with the next show
      const { isOnTop } = this
      this.state = {
        isOnTop,
        isMinimized: false,
        isMaximized: windowState === 'maximized',
        isFullScreen: windowState === 'fullscreen',
      }
      return
    }
    // the browser goes from one special state to another only by way of the plain one
    if (windowState !== 'normal' && !this.isPlain()) this.tellBrowser({ windowState: 'normal' })
    this.tellBrowser({ windowState })
    this.desktop.browserChanged(this.native, { state: windowState })
  }

  private tellBrowser(bounds: Protocol.Browser.Bounds): void {
    this.shell.browser.root.tell('Browser.setWindowBounds', { windowId: this.windowId, bounds })
  }

  /** A gesture has ended: read where the window lies now, and tell. */
  private async settle(): Promise<void> {
    if (this.destroyed || this.dragStart || this.state.isMinimized) return
    const { windowId } = this
    const { bounds } = await this.shell.browser.root.send('Browser.getWindowBounds', { windowId })
    const { left: x = 0, top: y = 0, width = 0, height = 0 } = bounds
    const before = this.settled
    this.bounds = this.settled = { x, y, width, height }
    if (x !== before.x || y !== before.y) this.emit('moved')
    if (width !== before.width || height !== before.height) this.emit('resized')
  }

  /** The window manager keeps the focus on a modal window; clicks on its parent are stopped here. */
  private blockParent(isBlocked: boolean): void {
    const parent = this.options.modal ? this.getParent() : undefined
    if (!parent) return
    parent.countModals(isBlocked ? 1 : -1)
  }

  /** For its modal windows: tells it that one more or one less is open. */
  countModals(change: 1 | -1): void {
    this.openModals += change
    this.session.tell('Input.setIgnoreInputEvents', { ignore: this.openModals > 0 })
  }
}

function firstBounds(options: WindowOptions, workArea: Bounds): Bounds {
  const { width = 800, height = 600 } = options
  return {
    x: options.x ?? workArea.x + Math.max(0, Math.round((workArea.width - width) / 2)),
    y: options.y ?? workArea.y + Math.max(0, Math.round((workArea.height - height) / 2)),
    width,
    height,
  }
}

function toBrowserBounds({ x, y, width, height }: Bounds): Protocol.Browser.Bounds {
  return { left: Math.round(x), top: Math.round(y), width: Math.round(width), height: Math.round(height) }
}

function toRgba(color: string): Protocol.DOM.RGBA {
  const [r = 255, g = 255, b = 255, a = 255] = (color.slice(1).match(/../g) ?? []).map((part) => parseInt(part, 16))
  return { r, g, b, a: a / 255 }
}

function textOfException({ exception, text }: Protocol.Runtime.ExceptionDetails): string {
  return exception?.description ?? text
}
