import { EventEmitter } from 'node:events'
import {
  type BrowserWindowState,
  type Desktop,
  type DesktopEvents,
  PLAIN_STATE,
  type Place,
  type ShowTraits,
  type WindowState,
} from './desktop.ts'

/**
 * A desktop without a window system: every call keeps its meaning as state, and every notice comes back. Headless
 * runs use it, and systems for which there is no adapter; there a hidden window is a minimised one.
 */
export class StatefulDesktop extends EventEmitter<DesktopEvents> implements Desktop {
  private lastWindow = 0
  private activeWindow = 0
  private readonly states = new Map<number, WindowState>()
  readonly hidesByMinimizing: boolean
  readonly outOfSight: Place | undefined
  readonly restoresByActivating = false

  constructor(hidesByMinimizing: boolean, outOfSight?: Place) {
    super()
    this.hidesByMinimizing = hidesByMinimizing
    this.outOfSight = outOfSight
  }

  async adoptRoot(): Promise<number> {
    return ++this.lastWindow
  }

  async catchNext(): Promise<number> {
    return ++this.lastWindow
  }

  setFrame(): void {}
  setParent(): void {}
  setSizeLimits(): void {}
  close(): void {}
  async delivered(): Promise<void> {}

  show(window: number, traits: ShowTraits): void {
    const { isOnTop, isMaximized, isFullScreen } = traits
    this.change(window, { isOnTop, isMaximized, isFullScreen })
  }

  hide(window: number): void {
    if (this.activeWindow === window) this.activate(0)
  }

  activate(window: number): void {
    this.activeWindow = window
    this.later('active', window)
  }

  setFullScreen(): boolean {
    return false
  }

  setOnTop(window: number, isOnTop: boolean): void {
    this.change(window, { isOnTop })
  }

  browserChanged(window: number, { state, moved }: { state?: BrowserWindowState; moved?: boolean }): void {
    if (state) {
      this.change(window, {
        isMinimized: state === 'minimized',
        ...(state !== 'minimized' && { isMaximized: state === 'maximized' }),
        isFullScreen: state === 'fullscreen',
      })
    }
    if (state || moved) this.later('bounds', window)
  }

  private change(window: number, change: Partial<WindowState>): void {
    const state = { ...(this.states.get(window) ?? PLAIN_STATE), ...change }
    this.states.set(window, state)
    this.later('state', window, state)
  }

  /** As with a real window system, the notice comes after the call. */
  private later<E extends keyof DesktopEvents>(event: E, ...args: DesktopEvents[E]): void {
    setImmediate(() => this.emit<E>(event, ...(args as never)))
  }
}
