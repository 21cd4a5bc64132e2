import { EventEmitter } from 'node:events'
import type { XEvent } from 'x11'
import { delay } from '../../base/async.ts'
import { FocusGuard } from './focus_guard.ts'
import type { Desktop, DesktopEvents, FrameTraits, ShowTraits, Size, WindowState } from './desktop.ts'
import { type AtomName, X_TYPE, XConnection } from './x11_connection.ts'

/** The program may start with the desktop, whose disk is busy then. */
const START_MS = 20_000
const SEARCH_STEP_MS = 5
const RESCUE_MS = 250
/** All windows of one program share the upper bits of their numbers. */
const PROGRAM_BITS = 21
const EVERY_DESKTOP = 0xffffffff

/** Windows on Linux, as the window manager handles them (ICCCM and EWMH). */
export class X11Desktop extends EventEmitter<DesktopEvents> implements Desktop {
  readonly hidesByMinimizing = false
  readonly restoresByActivating = true
  private readonly x: XConnection
  private readonly guard: FocusGuard
  private readonly hiddenPlace: number
  private rootWindow = 0
  /** Windows that the browser has just made, while one of them is waited for. */
  private readonly born = new Set<number>()
  private onBorn: ((window: number) => void) | undefined
  /** All windows made since the connection stands, until the browser's first one is found among them. */
  private readonly made = new Set<number>()
  /** Not shown yet: whoever maps them meanwhile is wrong. */
  private readonly unshown = new Set<number>()

  static async open(display = process.env.DISPLAY): Promise<X11Desktop> {
    const x = await XConnection.open(display)
    // a browser that starts first would take the keyboard by itself, whatever window has it
    const isManaged = async () => (await x.numbers(x.root, '_NET_SUPPORTED')).includes(x.atom('_NET_ACTIVE_WINDOW'))
    if (!(await comesTrue(isManaged))) throw new Error('No window manager is running')
    const hiddenPlace = x.makeHiddenPlace()
    return new X11Desktop(x, await FocusGuard.start(display, hiddenPlace, x.atom('_NET_WM_PID')), hiddenPlace)
  }

  private constructor(x: XConnection, guard: FocusGuard, hiddenPlace: number) {
    super()
    this.x = x
    this.guard = guard
    this.hiddenPlace = hiddenPlace
    x.on('event', (event) => this.onEvent(event))
  }

  /** Keeps the first window of this process out of sight from its birth on. */
  expectRoot(browserPid: number): void {
    this.guard.expectFirst(browserPid)
  }

  async adoptRoot(title: string): Promise<number> {
    const isFound = async () => (this.rootWindow = await this.find(title)) > 0
    if (!(await comesTrue(isFound))) throw new Error('The browser showed no window')
    this.guard.end()
    this.made.clear()
    // it may still be on its way to the screen
    this.unshown.add(this.rootWindow)
    this.x.watch(this.rootWindow)
    this.x.withdraw(this.rootWindow)
    return this.rootWindow
  }

  /**
   * A window that appears takes the focus and a place in the taskbar. This one is put out of sight at birth,
   * withdrawn as soon as it would appear, and managed from its first `show` on.
   */
  catchNext(): Promise<number> {
    this.born.clear()
    this.guard.expect(this.rootWindow)
    return new Promise((resolve) => {
      this.onBorn = resolve
    })
  }

  setFrame(window: number, traits: FrameTraits): void {
    const functions =
      4 + 32 + (traits.isResizable ? 2 : 0) + (traits.isMinimizable ? 8 : 0) + (traits.isMaximizable ? 16 : 0)
    const [hasFunctionsAndDecorations, decorations] = [3, traits.hasFrame ? 1 : 0]
    const hints = [hasFunctionsAndDecorations, functions, decorations, 0, 0]
    this.x.setNumbers(window, '_MOTIF_WM_HINTS', this.x.atom('_MOTIF_WM_HINTS'), hints)
  }

  setParent(window: number, parent: number): void {
    this.x.setNumbers(window, 'WM_TRANSIENT_FOR', X_TYPE.WINDOW, [parent])
  }

  setSizeLimits(window: number, smallest: Size, largest: Size): void {
    const hints = Array.from({ length: 18 }, () => 0)
    const isPlacedByUs = 1
    hints[0] = isPlacedByUs | (smallest.width || smallest.height ? 16 : 0) | (largest.width || largest.height ? 32 : 0)
    hints[5] = smallest.width
    hints[6] = smallest.height
    hints[7] = largest.width || 32767
    hints[8] = largest.height || 32767
    this.x.setNumbers(window, 'WM_NORMAL_HINTS', X_TYPE.SIZE_HINTS, hints)
  }

  /** What the window is must be written before it is mapped: requests about a withdrawn window are ignored. */
  show(window: number, traits: ShowTraits): void {
    const states: AtomName[] = [
      ...(traits.isOnTop ? (['_NET_WM_STATE_ABOVE'] as const) : []),
      ...(traits.skipsTaskbar ? (['_NET_WM_STATE_SKIP_TASKBAR', '_NET_WM_STATE_SKIP_PAGER'] as const) : []),
      ...(traits.isModal ? (['_NET_WM_STATE_MODAL'] as const) : []),
      ...(traits.isMaximized ? (['_NET_WM_STATE_MAXIMIZED_VERT', '_NET_WM_STATE_MAXIMIZED_HORZ'] as const) : []),
      ...(traits.isFullScreen ? (['_NET_WM_STATE_FULLSCREEN'] as const) : []),
    ]
    const atoms = states.map((name) => this.x.atom(name))
    this.x.setNumbers(window, '_NET_WM_STATE', X_TYPE.ATOM, atoms)
    // a window that no act of the user has called does not get the focus with its appearance
    if (!traits.takesFocus) this.x.setNumbers(window, '_NET_WM_USER_TIME', X_TYPE.CARDINAL, [0])
    this.unshown.delete(window)
    this.x.setBackground(window, traits.background)
    this.x.setManaged(window)
    this.x.map(window)
    // a window manager that is still busy with the last hiding wipes out what has just been written
    for (const atom of atoms) this.setState(window, atom, true)
  }

  hide(window: number): void {
    this.x.withdraw(window)
  }

  activate(window: number): void {
    const fromPager = 2
    const ask = () => this.x.request(window, '_NET_ACTIVE_WINDOW', [fromPager, 0, 0])
    ask()
    // some window managers only mark a window that lies on another desktop
    this.showDesktopOf(window).then(
      (isOther) => isOther && ask(),
      () => undefined, // the window has just closed
    )
  }

  private async showDesktopOf(window: number): Promise<boolean> {
    const { x } = this
    const [[own], [shown]] = await Promise.all([
      x.numbers(window, '_NET_WM_DESKTOP'),
      x.numbers(x.root, '_NET_CURRENT_DESKTOP'),
    ])
    if (own === undefined || own === EVERY_DESKTOP || own === shown) return false
    x.request(x.root, '_NET_CURRENT_DESKTOP', [own, 0])
    return true
  }

  setOnTop(window: number, isOnTop: boolean): void {
    this.setState(window, this.x.atom('_NET_WM_STATE_ABOVE'), isOnTop)
  }

  setFullScreen(window: number, isFullScreen: boolean): boolean {
    this.setState(window, this.x.atom('_NET_WM_STATE_FULLSCREEN'), isFullScreen)
    return true
  }

  async delivered(): Promise<void> {
    await this.x.numbers(this.x.root, '_NET_ACTIVE_WINDOW') // the server answers in the order of the requests
  }

  /** The window manager's own notices say what has become of it. */
  browserChanged(): void {}

  close(): void {
    this.guard.close()
    this.x.close()
  }

  private setState(window: number, state: number, isOn: boolean): void {
    const fromProgram = 1
    this.x.request(window, '_NET_WM_STATE', [isOn ? 1 : 0, state, 0, fromProgram])
  }

  private async find(title: string): Promise<number> {
    for (const window of this.made) {
      // a window may close between the two questions
      if ((await this.x.text(window, '_NET_WM_NAME').catch(() => '')) === title) return window
    }
    return 0
  }

  private onEvent(event: XEvent): void {
    const { x } = this
    switch (event.name) {
      case 'CreateNotify':
        if (!this.rootWindow && !event.overrideRedirect) this.made.add(event.wid)
        if (!this.onBorn || event.overrideRedirect || !this.isOurs(event.wid)) return
        this.born.add(event.wid)
        this.rescueLater(event.wid)
        return
      case 'ReparentNotify':
        if (event.parent === this.hiddenPlace) {
          // the root window stays there; for another one the guard came too late: it has been taken over already
          const isRoot = !this.rootWindow || event.wid === this.rootWindow
          if (!isRoot && !this.born.has(event.wid)) x.moveToRoot(event.wid)
        } else if (event.parent !== x.root) this.onAppeared(event.wid) // the window manager was faster
        return
      case 'MapNotify':
        return this.onAppeared(event.wid)
      case 'DestroyNotify':
        this.unshown.delete(event.wid)
        return
      case 'ConfigureNotify':
        this.emit('bounds', event.wid)
        return
      case 'PropertyNotify':
        this.onProperty(event.wid, event.atom).catch(() => {
          // the window closed before it was asked
        })
    }
  }

  private onAppeared(window: number): void {
    if (this.born.has(window)) this.takeOver(window)
    else if (this.unshown.has(window)) this.x.withdraw(window)
  }

  private rescueLater(window: number): void {
    setTimeout(() => void this.rescue(window), RESCUE_MS)
  }

  /**
   * When the window became unmanaged just after the window manager had been asked to map it, nobody does. Helper
   * windows of the browser are never mapped either; they speak no protocol.
   */
  private async rescue(window: number): Promise<void> {
    if (!this.born.has(window)) return
    const protocols = await this.x.numbers(window, 'WM_PROTOCOLS').catch(() => undefined)
    if (!protocols || !this.born.has(window)) return
    if (protocols.length) this.takeOver(window)
    else this.rescueLater(window) // a busy browser has not finished it yet
  }

  private takeOver(window: number): void {
    const { onBorn, x } = this
    this.onBorn = undefined
    this.guard.end()
    this.unshown.add(window)
    x.withdraw(window)
    x.moveToRoot(window)
    this.born.clear()
    x.watch(window)
    onBorn?.(window)
  }

  private isOurs(window: number): boolean {
    return (window ^ this.rootWindow) >>> PROGRAM_BITS === 0
  }

  private async onProperty(window: number, atom: number): Promise<void> {
    const { x } = this
    if (window === x.root) {
      if (atom !== x.atom('_NET_ACTIVE_WINDOW')) return
      const [active = 0] = await x.numbers(x.root, '_NET_ACTIVE_WINDOW')
      this.emit('active', active)
    } else if (atom === x.atom('_NET_WM_STATE') || atom === x.atom('WM_STATE')) {
      this.emit('state', window, await this.readState(window))
    }
  }

  private async readState(window: number): Promise<WindowState> {
    const states = await this.x.numbers(window, '_NET_WM_STATE')
    const has = (name: AtomName) => states.includes(this.x.atom(name))
    return {
      isOnTop: has('_NET_WM_STATE_ABOVE'),
      isMaximized: has('_NET_WM_STATE_MAXIMIZED_VERT') && has('_NET_WM_STATE_MAXIMIZED_HORZ'),
      isMinimized: has('_NET_WM_STATE_HIDDEN'),
      isFullScreen: has('_NET_WM_STATE_FULLSCREEN'),
    }
  }
}

async function comesTrue(check: () => Promise<boolean>): Promise<boolean> {
  const end = Date.now() + START_MS
  while (!(await check())) {
    if (Date.now() > end) return false
    await delay(SEARCH_STEP_MS)
  }
  return true
}
