import type { Protocol } from 'devtools-protocol'
import {
  type Bounds,
  type BrowserWindowState,
  type Desktop,
  type Size,
  type Display,
  PLAIN_STATE,
  type WindowState,
} from './desktop.ts'
import { dragged } from './drag.ts'
import type { Shell } from './shell.ts'
import type { WindowOptions } from './window_options.ts'
import { type MadePage, WindowPage } from './window_page.ts'

/** Moving and resizing come as many small notices; after this pause the gesture counts as finished. */
const GESTURE_END_MS = 120
/** At a broken scale the browser rounds a window outwards; taken at its word, it would grow with every start and drag. */
const ROUNDING_PX = 8
const NO_LIMIT: Size = { width: 0, height: 0 }
let lastId = 0

export interface MadeWindow extends MadePage {
  readonly native: number
  readonly windowId: number
  readonly display: Display
}

/** One window with its page. `shell.open` makes them. */
export class ShellWindow extends WindowPage {
  readonly id = ++lastId
  visible = false
  focused = false
  /** The window system's number for it. */
  readonly native: number
  private readonly desktop: Desktop
  private readonly windowId: number
  private readonly scaleFactor: number
  private state: WindowState = PLAIN_STATE
  private bounds: Bounds
  /** Where it lies when it is neither maximised nor full screen. */
  private plain: Bounds
  /** Where it lay when the last `moved` or `resized` was told. */
  private settled: Bounds
  private isOnTop: boolean
  private isResizable: boolean
  /** It lies at the desktop's hidden place, since it has not been shown yet. */
  private isAway: boolean
  /** It was in full screen when it was minimised. */
  private returnsToFullScreen = false
  private parent: ShellWindow | undefined
  /** The only size that it may have, once a page has fixed it. */
  private fixedSize: Size | undefined
  private openModals = 0
  private dragStart: Bounds | undefined
  private gestureEnd: NodeJS.Timeout | undefined

  constructor(shell: Shell, options: WindowOptions, made: MadeWindow) {
    super(shell, options, made)
    this.desktop = shell.desktop
    this.native = made.native
    this.windowId = made.windowId
    this.scaleFactor = made.display.scaleFactor
    this.isOnTop = options.alwaysOnTop ?? false
    this.isResizable = options.resizable !== false
    this.isAway = shell.desktop.outOfSight !== undefined
    this.parent = options.parent
    this.bounds = firstBounds(options, made.display)
    this.plain = this.bounds
    this.settled = this.bounds
  }

  /** Wires the new, still hidden window and starts its page. */
  async start(): Promise<void> {
    const { options } = this
    this.applyFrame()
    if (this.parent) this.desktop.setParent(this.native, this.parent.native)
    await Promise.all([this.prepare(), this.setBounds(this.bounds)])
    this.once('did-finish-load', () => this.emit('ready-to-show'))
    if (options.page !== undefined) await this.load(options.page)
    if (options.show) this.show()
  }

  show(focus = true): void {
    if (this.destroyed) return
    if (!this.visible) {
      this.visible = true
      this.desktop.show(this.native, {
        takesFocus: focus,
        isOnTop: this.isOnTop,
        skipsTaskbar: this.options.skipTaskbar ?? false,
        isModal: this.options.modal ?? false,
        background: this.background,
        isMaximized: this.state.isMaximized,
        isFullScreen: this.state.isFullScreen,
      })
      if (this.desktop.hidesByMinimizing) this.tellBrowser({ windowState: 'normal' })
      // the window system may have put it elsewhere
      if (this.isPlain() || this.isAway) this.tellBrowser(toBrowserBounds(this.plain))
      this.isAway = false
      const { isMaximized, isFullScreen } = this.state
      if (this.desktop.outOfSight && (isMaximized || isFullScreen)) {
        this.tellBrowser({ windowState: isFullScreen ? 'fullscreen' : 'maximized' })
      }
      this.blockParent(true)
      this.emit('show')
    }
    if (this.state.isMinimized) this.restore()
    // on Windows only this brings a window up, and nobody sees a reminder below the others
    if (focus || (this.isOnTop && this.desktop.outOfSight)) this.focus()
  }

  hide(): void {
    if (!this.visible || this.destroyed) return
    this.visible = false
    this.blockParent(false)
    this.desktop.hide(this.native)
    if (this.desktop.hidesByMinimizing) this.tellBrowser({ windowState: 'minimized' })
    this.emit('hide')
    this.onActive(false)
  }

  focus(): void {
    if (!this.visible) return
    this.desktop.activate(this.native)
    if (this.desktop.outOfSight) this.shell.browser.root.tell('Target.activateTarget', { targetId: this.targetId })
  }

  minimize(): void {
    this.setBrowserState('minimized')
  }

  /** A minimised window comes back as it was, maximised or not. */
  restore(): void {
    const { isMinimized, isMaximized } = this.state
    if (!isMinimized || !isMaximized) this.setBrowserState('normal')
    else if (this.visible && this.desktop.restoresByActivating) this.focus()
    else this.setBrowserState('maximized')
  }

  maximize(): void {
    const { isMaximized, isFullScreen, isMinimized } = this.state
    // pages ask for it again as they start, and the browser would go there by way of the plain window
    if (this.visible && isMaximized && !isFullScreen && !isMinimized) return
    this.setBrowserState('maximized')
  }

  unmaximize(): void {
    this.setBrowserState('normal')
  }

  setFullScreen(isFullScreen: boolean): void {
    if (this.state.isMinimized) {
      this.returnsToFullScreen = isFullScreen
      return isFullScreen ? this.restore() : undefined
    }
    // a window that may have only one size would keep it
    if (isFullScreen) this.desktop.setSizeLimits(this.native, NO_LIMIT, NO_LIMIT)
    if (this.visible && this.desktop.setFullScreen(this.native, isFullScreen)) return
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

  /** Where it lies, or will lie again when it is neither maximised nor full screen. */
  getPlainBounds(): Bounds {
    return this.plain
  }

  async setBounds(bounds: Partial<Bounds>): Promise<void> {
    const wanted = { ...this.plain, ...bounds }
    this.bounds = this.plain = wanted
    this.limitSize()
    if (!this.isPlain()) this.setBrowserState('normal')
    // a window manager that has not yet heard of the end of a full screen, or of new limits, refuses the new bounds
    if (this.visible) await this.desktop.delivered()
    await this.shell.browser.root.send('Browser.setWindowBounds', {
      windowId: this.windowId,
      bounds: toBrowserBounds({ ...wanted, ...(this.isAway && this.desktop.outOfSight) }),
    })
    // an older answer about its place may have come meanwhile
    this.bounds = this.plain = wanted
    this.desktop.browserChanged(this.native, { moved: true })
  }

  /** Whether the user may change its size; while that is not so it keeps the one that it has or gets. */
  setResizable(isResizable: boolean): void {
    this.isResizable = isResizable
    this.applyFrame()
    this.limitSize()
    this.send('shell:resizable', isResizable)
  }

  /** From now on it keeps this size, whatever the user drags. */
  fixSize(width: number, height: number): Promise<void> {
    this.fixedSize = { width, height }
    return this.setBounds({ width, height })
  }

  // --- what the shell passes on

  onState(state: WindowState): void {
    // a hidden window has no state for the window system; it gets its old one back with the next show
    if (this.visible) this.changeState(state)
  }

  private changeState(state: WindowState): void {
    const before = this.state
    this.state = state
    if (state.isMinimized && !before.isMinimized && before.isFullScreen) {
      this.returnsToFullScreen = true
      // the browser draws nothing in a window that comes back as large as that at once
      this.desktop.setFullScreen(this.native, false)
    }
    if (!state.isMinimized && before.isMinimized && this.returnsToFullScreen) {
      this.returnsToFullScreen = false
      this.setFullScreen(true)
    }
    if (state.isMinimized !== before.isMinimized) this.emit(state.isMinimized ? 'minimize' : 'restore')
    // while it was minimised nobody could ask where it lies
    if (before.isMinimized && !state.isMinimized) this.onBounds()
    if (state.isMaximized !== before.isMaximized) this.emit(state.isMaximized ? 'maximize' : 'unmaximize')
    if (state.isFullScreen !== before.isFullScreen) {
      if (!state.isFullScreen) this.limitSize()
      this.emit(state.isFullScreen ? 'enter-full-screen' : 'leave-full-screen')
    }
    if (state.isOnTop !== this.isOnTop && state.isOnTop !== before.isOnTop) {
      this.isOnTop = state.isOnTop
      this.emit('always-on-top-changed', state.isOnTop)
    }
  }

  onActive(isActive: boolean): void {
    // the window system may still call a window active that has just been hidden
    if (isActive === this.focused || (isActive && !this.visible)) return
    this.focused = isActive
    this.emit(isActive ? 'focus' : 'blur')
  }

  onBounds(): void {
    clearTimeout(this.gestureEnd)
    this.gestureEnd = setTimeout(() => this.shell.guarded('place of a window', this.settle()), GESTURE_END_MS)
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

  protected override onPageReport(what: string, args: readonly unknown[]): void {
    switch (what) {
      case 'drag':
        return this.drag(String(args[0]), [Number(args[1]), Number(args[2])])
      case 'drag-end':
        this.dragStart = undefined
        return this.onBounds()
      case 'toggle-maximize':
        if (!this.isResizable || this.options.maximizable === false) return
        return this.state.isMaximized ? this.unmaximize() : this.maximize()
      case 'changed':
        return this.shell.guarded('state of a window', this.followUser(args[0]))
      default:
        super.onPageReport(what, args)
    }
  }

  /** The user has used the system's title bar or the taskbar, and a window that counts as hidden may be back. */
  private async followUser(isActive: unknown): Promise<void> {
    const { windowId } = this
    const { bounds } = await this.shell.browser.root.send('Browser.getWindowBounds', { windowId })
    const { windowState = 'normal' } = bounds
    if (this.destroyed || (!this.visible && (this.isAway || windowState === 'minimized'))) return
    if (!this.visible) {
      this.visible = true
      this.blockParent(true)
      this.emit('show')
    }
    this.desktop.browserChanged(this.native, { state: windowState })
    if (isActive === true) this.desktop.activate(this.native)
    // nothing else keeps a modal window in front there, and behind this one nobody would find it
    if (isActive === true && this.desktop.outOfSight) this.openModal()?.focus()
    if (isActive === false) this.onActive(false)
  }

  private drag(edge: string, way: readonly [number, number]): void {
    if (!this.isPlain()) return
    this.dragStart ??= this.plain
    this.bounds = this.plain = dragged(this.dragStart, edge, way, this.limits())
    this.tellBrowser(toBrowserBounds(this.bounds))
  }

  protected asWindow(): ShellWindow {
    return this
  }

  private isPlain(): boolean {
    return !this.state.isMaximized && !this.state.isFullScreen && !this.state.isMinimized
  }

  private setBrowserState(windowState: BrowserWindowState): void {
    if (!this.visible) {
      // becomes true with the next show
      this.changeState({
        isOnTop: this.isOnTop,
        isMinimized: false,
        isMaximized: windowState === 'maximized',
        isFullScreen: windowState === 'fullscreen',
      })
      return
    }
    // the browser goes from one special state to another only by way of the plain one, but minimises a maximised window
    const isDirect = windowState === 'normal' || (windowState === 'minimized' && !this.state.isFullScreen)
    if (!isDirect && !this.isPlain()) this.tellBrowser({ windowState: 'normal' })
    this.tellBrowser({ windowState })
    this.desktop.browserChanged(this.native, { state: windowState })
  }

  private tellBrowser(bounds: Protocol.Browser.Bounds): void {
    this.shell.browser.root.tell('Browser.setWindowBounds', { windowId: this.windowId, bounds })
  }

  private limits(): Pick<WindowOptions, 'minWidth' | 'minHeight' | 'maxWidth' | 'maxHeight'> {
    if (!this.fixedSize) return this.options
    const { width, height } = this.fixedSize
    return { minWidth: width, minHeight: height, maxWidth: width, maxHeight: height }
  }

  private applyFrame(): void {
    const { frame, minimizable, maximizable } = this.options
    this.desktop.setFrame(this.native, {
      hasFrame: frame !== false,
      isResizable: this.isResizable,
      isMinimizable: minimizable !== false,
      isMaximizable: maximizable !== false,
    })
  }

  private limitSize(): void {
    const { minWidth = 0, minHeight = 0, maxWidth = 0, maxHeight = 0 } = this.limits()
    const { width, height } = this.plain
    const scaled = (w: number, h: number) => ({
      width: Math.round(w * this.scaleFactor),
      height: Math.round(h * this.scaleFactor),
    })
    this.desktop.setSizeLimits(
      this.native,
      this.isResizable ? scaled(minWidth, minHeight) : scaled(width, height),
      this.isResizable ? scaled(maxWidth, maxHeight) : scaled(width, height),
    )
  }

  /** A gesture has ended: read where the window lies now, and tell. */
  private async settle(): Promise<void> {
    if (this.destroyed || this.dragStart || this.isAway || this.state.isMinimized) return
    const { windowId } = this
    const { bounds } = await this.shell.browser.root.send('Browser.getWindowBounds', { windowId })
    const { windowState = 'normal' } = bounds
    const slack = windowState === 'normal' && !Number.isInteger(this.scaleFactor) ? ROUNDING_PX : 0
    const meant = (found = 0, set: number) => (Math.abs(found - set) <= slack ? set : found)
    const [x, y] = [meant(bounds.left, this.plain.x), meant(bounds.top, this.plain.y)]
    const [width, height] = [meant(bounds.width, this.plain.width), meant(bounds.height, this.plain.height)]
    const before = this.settled
    this.bounds = this.settled = { x, y, width, height }
    // the browser does not know of a full screen that the window manager has made
    if (windowState === 'normal' && !this.state.isFullScreen) this.plain = this.bounds
    if (x !== before.x || y !== before.y) this.emit('moved')
    if (width !== before.width || height !== before.height) this.emit('resized')
  }

  /** The window manager keeps the focus on a modal window; clicks on its parent are stopped here. */
  private blockParent(isBlocked: boolean): void {
    const parent = this.options.modal ? this.getParent() : undefined
    if (!parent) return
    // a page whose input the browser ignores is not told that the user has come to it
    if (this.desktop.outOfSight) parent.followModals()
    else parent.countModals(isBlocked ? 1 : -1)
  }

  /** For its modal windows: one has opened or closed. */
  followModals(): void {
    const isInert = this.openModal() !== undefined
    this.shell.guarded('block of a window', this.evaluate(`document.documentElement.inert = ${isInert}`))
  }

  private openModal(): ShellWindow | undefined {
    return [...this.shell.windows].findLast(
      ({ options, visible, parent }) => options.modal && visible && parent === this,
    )
  }

  /** For its modal windows: tells it that one more or one less is open. */
  countModals(change: 1 | -1): void {
    this.openModals += change
    this.session.tell('Input.setIgnoreInputEvents', { ignore: this.openModals > 0 })
  }
}

/** In the middle of the screen. One of fixed size is no larger: nobody could reach what lies below the screen's edge. */
export function firstBounds(options: WindowOptions, { workArea, scaleFactor }: Omit<Display, 'bounds'>): Bounds {
  const most = options.resizable === false ? workArea : { width: Infinity, height: Infinity }
  const onPixel = wholePixels(scaleFactor)
  const width = Math.min(onPixel(options.width ?? 800, Math.ceil), onPixel(most.width))
  const height = Math.min(onPixel(options.height ?? 600, Math.ceil), onPixel(most.height))
  const middle = (start: number, room: number) => onPixel(start + Math.max(0, Math.round(room / 2)))
  return {
    x: options.x ?? middle(workArea.x, workArea.width - width),
    y: options.y ?? middle(workArea.y, workArea.height - height),
    width,
    height,
  }
}

/** Between two pixels the browser makes the page wider than its window, whose far edges then lack their line. */
function wholePixels(scaleFactor: number) {
  const step = [1, 2, 4, 5].find((one) => Number.isInteger(one * scaleFactor)) ?? 1
  return (length: number, round = Math.floor) => round(length / step) * step
}

function toBrowserBounds({ x, y, width, height }: Bounds): Protocol.Browser.Bounds {
  return { left: Math.round(x), top: Math.round(y), width: Math.round(width), height: Math.round(height) }
}
