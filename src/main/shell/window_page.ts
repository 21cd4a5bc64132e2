import { randomBytes } from 'node:crypto'
import { EventEmitter } from 'node:events'
import { pathToFileURL } from 'node:url'
import type { Protocol } from 'devtools-protocol'
import { delay } from '../../base/async.ts'
import { KEEP_ZOOM, PAGE_HOST, WINDOW_BEHAVIOUR, VIEW_LINKS } from '#shell_in_page'
import { PageClosedError, type Session } from './cdp.ts'
import type { Policy } from './content_policy.ts'
import type { Bounds, Size } from './desktop.ts'
import { OutsideView, type ViewOptions } from './outside_view.ts'
import { BINDING, PageLink, SYNC_URL } from './page_link.ts'
import { capturePage, printPage } from './page_output.ts'
import { RequestGuard } from './request_guard.ts'
import type { Shell } from './shell.ts'
import type { ShellWindow } from './window.ts'
import { WindowInput } from './window_input.ts'
import type { Key, WindowEvents, WindowOptions } from './window_options.ts'

/** A navigation and the page's question about it belong together when they are this close. */
const SAME_NAVIGATION_MS = 500
const FIRST_FRAME_MS = 500
const DEV_TOOLS_BOUNDS = { left: 80, top: 80, width: 1000, height: 640 }

/** In a world of its own, since a frame that runs no scripts has the wheel, too. */
const KEEP_ZOOM_EVERYWHERE = { source: `(${KEEP_ZOOM})()`, worldName: 'zoom' }

export interface MadePage {
  readonly targetId: string
  readonly session: Session
}

/** The half of a window that lives in the browser: its page, what the page may do, and what is done to it. */
export abstract class WindowPage extends EventEmitter<WindowEvents> {
  url = ''
  title = ''
  loading = false
  destroyed = false
  /** Its process has died, and nothing in it answers until it is loaded again. */
  isCrashed = false
  readonly options: WindowOptions
  /** The browser's name for the page, and for its own frame. */
  readonly targetId: string
  readonly input: WindowInput
  protected readonly shell: Shell
  readonly session: Session
  private readonly link: PageLink
  private readonly guard: RequestGuard
  private readonly view: OutsideView
  private zoom = 1
  /** 0xRRGGBB, for the window itself. */
  protected background = 0xffffff
  /** The browser's name for the page of its developer tools; "" while they are closed. */
  private devTools = ''
  /** Where the pointer was last used; menus pop up there. */
  private pointer = { x: 0, y: 0 }
  /** The page may be left without asking: the main process itself closes, loads or reloads it. */
  private mayLeave = false
  private asked: { readonly url: string; readonly at: number } | undefined

  constructor(shell: Shell, options: WindowOptions, { targetId, session }: MadePage) {
    super()
    this.shell = shell
    this.options = options
    this.targetId = targetId
    this.session = session
    this.input = new WindowInput(session)
    this.view = new OutsideView(session)
    this.link = new PageLink({
      token: randomBytes(16).toString('hex'),
      session,
      channels: shell.channels,
      event: { sender: this.asWindow() },
      folder: shell.profile,
      onShell: (what, args) => this.onPageReport(what, args),
    })
    this.guard = new RequestGuard({
      frame: targetId,
      pages: shell.pages,
      policies: shell.policies,
      served: shell.served,
      link: this.link,
      view: this.view,
      onLeave: (url) => this.emit('will-navigate', url),
      onViewLeave: (url) => this.emit('view-navigate', url),
      onViewState: (state) => this.emit('view-state', state),
      onRefused: (url) => this.emit('page-error', `Refused to run ${url}: it is no file of the program`),
    })
  }

  protected abstract asWindow(): ShellWindow

  /** Loads a page file below the shell's `pages` folder. */
  async load(page: string): Promise<void> {
    await this.navigate(this.shell.pages + page)
  }

  /** Loads a local document that is none of the program's pages. It gets no bridge, and may do what the policy says. */
  async loadDocument(path: string, policy: Policy): Promise<void> {
    if (this.options.bridge) throw new Error('A window with a bridge shows only pages of the program')
    const url = pathToFileURL(path).href
    this.guard.document = { url, path, policy }
    await this.navigate(url)
  }

  private async navigate(url: string): Promise<void> {
    this.mayLeave = true
    this.loading = true
    const { errorText } = await this.session.send('Page.navigate', { url })
    if (errorText) throw new Error(`The page ${url} does not load: ${errorText}`)
  }

  /** For pictures: lays the page out at this size, however large the window is, and without scroll bars. */
  async setViewport({ width, height }: Size): Promise<void> {
    const metrics = { width, height, deviceScaleFactor: 1, mobile: false }
    await this.session.send('Emulation.setDeviceMetricsOverride', metrics)
    await this.session.send('Emulation.setScrollbarsHidden', { hidden: true })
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

  /** Runs a function of `in_page` that waits for the user; undefined when the page went away before the answer. */
  async ask(question: string, ...args: readonly unknown[]): Promise<unknown> {
    try {
      return await this.evaluate(`(${question})(...${JSON.stringify(args)})`)
    } catch (error) {
      const isGone = error instanceof PageClosedError || /context was destroyed|navigated or closed/.test(String(error))
      if (isGone) return undefined
      throw error
    }
  }

  /** Fulfilled when the page has drawn itself, or takes too long for it. */
  async drawn(): Promise<void> {
    const frames = `new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn)))`
    await Promise.race([this.ask(`() => ${frames}`), delay(FIRST_FRAME_MS)])
  }

  capture(clip?: Bounds, scale?: number): Promise<Buffer> {
    return capturePage(this.session, clip, scale)
  }

  printToPDF(options?: Protocol.Page.PrintToPDFRequest): AsyncGenerator<Buffer, void> {
    return printPage(this.session, options)
  }

  /** Shows the outside page at `url` in a part of the window; null takes it away. */
  setView(url: string | null, options?: ViewOptions): Promise<void> {
    return this.view.set(url, options)
  }

  setViewVisible(isVisible: boolean): Promise<void> {
    return this.view.setVisible(isVisible)
  }

  isViewUsed(): Promise<boolean> {
    return this.view.isUsed(this.shell.browser)
  }

  /** A PNG of the outside page; undefined when none is to be seen. */
  async captureView(): Promise<Buffer | undefined> {
    const bounds = await this.view.bounds()
    return bounds && this.capture(bounds)
  }

  async setTitle(title: string): Promise<void> {
    await this.evaluate(`document.title = ${JSON.stringify(title)}`)
    this.title = title // the browser tells of it only now and then
  }

  async setZoom(factor: number): Promise<void> {
    this.zoom = factor
    await this.evaluate(`document.documentElement.style.zoom = ${factor}`)
  }

  async setBackgroundColor(color: string): Promise<void> {
    const rgba = toRgba(color)
    this.background = (rgba.r << 16) | (rgba.g << 8) | rgba.b
    await this.session.send('Emulation.setDefaultBackgroundColorOverride', { color: rgba })
  }

  async toggleDevTools(): Promise<void> {
    if (this.devTools) this.closeDevTools()
    else await this.openDevTools()
  }

  async openDevTools(): Promise<void> {
    const { root } = this.shell.browser
    const { targetId } = await root.send('Target.openDevTools', { targetId: this.targetId })
    this.devTools = targetId
    // they take the size of the browser's first window, which is tiny
    const { windowId } = await root.send('Browser.getWindowForTarget', { targetId })
    await root.send('Browser.setWindowBounds', { windowId, bounds: DEV_TOOLS_BOUNDS })
  }

  closeDevTools(): void {
    if (this.devTools) this.shell.browser.root.tell('Target.closeTarget', { targetId: this.devTools })
    this.devTools = ''
  }

  /** The shell saw some page close; it may have been the developer tools. */
  onTargetClosed(targetId: string): void {
    if (targetId === this.devTools) this.devTools = ''
  }

  getPointer(): { readonly x: number; readonly y: number } {
    return this.pointer
  }

  /** Asks the `close` listeners, then closes. */
  close(): void {
    if (!this.destroyed && this.askToClose()) this.destroy()
  }

  /** Closes without asking. */
  destroy(): void {
    if (this.destroyed) return
    this.mayLeave = true
    this.closeDevTools()
    this.shell.browser.root.tell('Target.closeTarget', { targetId: this.targetId })
  }

  onCrashed(reason: string, exitCode: number): void {
    this.loading = false
    this.isCrashed = true
    this.emit('render-process-gone', { reason, exitCode })
  }

  /** Wires the new page; the next document is the first one with the bridge. */
  protected async prepare(): Promise<void> {
    const { session, options } = this
    this.listen()
    await Promise.all([
      session.send('Page.enable'),
      session.send('Runtime.enable'),
      session.send('Debugger.enable'), // for pathForFile
      session.send('DOM.enable'),
      session.send('Log.enable'), // for what the content policy refuses
      session.send('Runtime.addBinding', { name: BINDING }),
      session.send('Page.addScriptToEvaluateOnNewDocument', { source: this.pageScript() }),
      session.send('Page.addScriptToEvaluateOnNewDocument', KEEP_ZOOM_EVERYWHERE),
      session.send('Fetch.enable', { patterns: this.guard.patterns }),
      session.send('Target.setAutoAttach', {
        autoAttach: true,
        waitForDebuggerOnStart: true,
        flatten: true,
        // workers wait too, and would wait for ever if they were not attached
        filter: [{ type: 'iframe' }, { type: 'worker' }],
      }),
      this.shell.theme.add(session),
      options.backgroundColor && this.setBackgroundColor(options.backgroundColor),
    ])
  }

  /** What the shell's scripts in the page tell. */
  protected onPageReport(what: string, args: readonly unknown[]): void {
    switch (what) {
      case 'pointer':
        this.pointer = { x: Number(args[0]), y: Number(args[1]) }
        return
      case 'title':
        this.title = String(args[0])
        return
      case 'key':
        this.emit('key', args[0] as Key)
        return
      case 'navigate':
        return this.leave(String(args[0]))
      case 'open':
        this.emit('new-window', String(args[0]))
    }
  }

  private listen(): void {
    const { session, link, guard } = this
    session.on('Runtime.bindingCalled', ({ name, executionContextId, payload }) => {
      if (name === BINDING) this.shell.guarded('message of a page', link.receive(executionContextId, payload))
    })
    session.on('Runtime.executionContextCreated', ({ context }) => {
      if (context.auxData?.isDefault && context.auxData.frameId === this.targetId) link.context = context.id
    })
    session.on('Runtime.exceptionThrown', ({ exceptionDetails }) => {
      this.emit('page-error', textOfException(exceptionDetails))
    })
    session.on('Log.entryAdded', ({ entry }) => {
      if (entry.source === 'security' && entry.level === 'error') this.emit('page-error', entry.text)
    })
    session.on('Fetch.requestPaused', (paused) => {
      this.shell.guarded(`request ${paused.request.url}`, guard.onPageRequest(session, paused))
    })
    session.on('Target.attachedToTarget', ({ sessionId, targetInfo }) => {
      const attached = this.shell.browser.session(sessionId)
      if (targetInfo.type === 'worker') attached.tell('Runtime.runIfWaitingForDebugger')
      else this.shell.guarded('frame of an outside page', this.guardFrame(attached))
    })
    session.on('Page.javascriptDialogOpening', ({ type }) => this.onPageDialog(type))
    session.on('Page.frameRequestedNavigation', ({ frameId, disposition, url }) => {
      if (frameId === this.targetId && disposition === 'currentTab') this.asked = { url, at: Date.now() }
    })
    session.on('Page.frameNavigated', ({ frame }) => {
      if (frame.parentId) return
      this.url = frame.url + (frame.urlFragment ?? '')
      this.mayLeave = false
      this.isCrashed = false
    })
    session.on('Page.navigatedWithinDocument', ({ frameId, url }) => {
      if (frameId === this.targetId) this.url = url
    })
    session.on('Page.loadEventFired', () => this.onLoaded())
    session.on('Debugger.paused', ({ callFrames }) => {
      this.shell.guarded('path of a file', this.tellPathOfFile(callFrames[0]?.callFrameId))
    })
  }

  private pageScript(): string {
    const { frame, resizable, bridge = '' } = this.options
    const { token } = this.link.options
    const host = { binding: BINDING, token, syncUrl: SYNC_URL, pages: this.shell.pages }
    const manners = {
      isFrameless: frame === false,
      isResizable: resizable !== false,
      icon: this.shell.icon,
      tellsChanges: this.shell.desktop.hidesByMinimizing,
    }
    return `(() => { 'use strict'
const host = (${PAGE_HOST})(${JSON.stringify(host)})
if (!host) return
;(${WINDOW_BEHAVIOUR})(host, ${JSON.stringify(manners)})
${bridge}
})()`
  }

  private onLoaded(): void {
    if (!this.url || this.url === this.shell.blankPage) return
    this.loading = false
    // going back to the blank page would count as closing the window
    this.session.tell('Page.resetNavigationHistory')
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
    session.on('Page.frameRequestedNavigation', ({ frameId, url }) => {
      if (frameId === this.view.frame && leavesBrowser(url)) this.emit('view-navigate', url)
    })
    session.on('Log.entryAdded', ({ entry }) => {
      const refusal = refusalIn(entry)
      if (refusal) this.emit('view-refused', ...refusal)
    })
    await session.send('Fetch.enable', { patterns: [{ urlPattern: '*', resourceType: 'Document' }] })
    await session.send('Log.enable')
    await session.send('Page.enable')
    await session.send('Page.addScriptToEvaluateOnNewDocument', {
      source: `(${VIEW_LINKS})(${JSON.stringify(BROWSER_SCHEMES)})`,
    })
    await session.send('Page.addScriptToEvaluateOnNewDocument', KEEP_ZOOM_EVERYWHERE)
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
}

/** What the browser shows or refuses itself. Other programs have the rest, such as mail; a sandboxed frame may not call them. */
const BROWSER_SCHEMES = ['http:', 'https:', 'about:', 'blob:', 'data:', 'file:', 'filesystem:', 'javascript:']
const leavesBrowser = (url: string): boolean => !BROWSER_SCHEMES.includes(URL.parse(url)?.protocol ?? 'about:')

/** The browser refuses these by itself, and says so only in the page's log. */
function refusalIn({ source, text }: Protocol.Log.LogEntry): WindowEvents['view-refused'] | undefined {
  const [, device] = /^Permissions policy violation: (camera|microphone)\b/.exec(text) ?? []
  if (device) return ['media', device]
  const [, file] = (source === 'security' && /^Not allowed to load local resource: (file:.*)/.exec(text)) || []
  return file ? ['file', file] : undefined
}

function toRgba(color: string): Protocol.DOM.RGBA {
  const [r = 255, g = 255, b = 255, a = 255] = (color.slice(1).match(/../g) ?? []).map((part) => parseInt(part, 16))
  return { r, g, b, a: a / 255 }
}

function textOfException({ exception, text }: Protocol.Runtime.ExceptionDetails): string {
  // Only what was thrown as an object has a description.
  return exception?.description ?? `${text} ${String(exception?.value)}`
}
