/** What the shell asks of the window system beyond the debugging protocol, and what comes back. */
import type { EventEmitter } from 'node:events'

export interface Bounds {
  readonly x: number
  readonly y: number
  readonly width: number
  readonly height: number
}

export type Place = Pick<Bounds, 'x' | 'y'>

export interface Size {
  readonly width: number
  readonly height: number
}

export interface WindowState {
  readonly isOnTop: boolean
  readonly isMaximized: boolean
  readonly isMinimized: boolean
  readonly isFullScreen: boolean
}

export const PLAIN_STATE: WindowState = {
  isOnTop: false,
  isMaximized: false,
  isMinimized: false,
  isFullScreen: false,
}

/** What a window is while it is shown; the window system forgets it with each hiding. */
export interface ShowTraits {
  readonly takesFocus: boolean
  readonly isOnTop: boolean
  readonly skipsTaskbar: boolean
  readonly isModal: boolean
  /** Shown until the browser has drawn into the window; 0xRRGGBB. */
  readonly background: number
  readonly isMaximized: boolean
  readonly isFullScreen: boolean
}

export interface FrameTraits {
  readonly hasFrame: boolean
  readonly isResizable: boolean
  readonly isMinimizable: boolean
  readonly isMaximizable: boolean
}

export interface Display {
  readonly bounds: Bounds
  /** The part that panels leave free. */
  readonly workArea: Bounds
  readonly scaleFactor: number
}

export type BrowserWindowState = 'normal' | 'minimized' | 'maximized' | 'fullscreen'

export interface DesktopEvents {
  state: [window: number, state: WindowState]
  /** The window that has the focus now; 0 for none of ours. */
  active: [window: number]
  bounds: [window: number]
}

/** Windows are named by numbers that the desktop gives them. */
export interface Desktop extends EventEmitter<DesktopEvents> {
  /** There is no true hiding here; the browser minimises the window instead. */
  readonly hidesByMinimizing: boolean
  /** Out of sight: new windows lie here until they first show, and are drawn all the same. */
  readonly outOfSight?: Place | undefined
  /** A minimised window that is activated comes back in the state that it had. */
  readonly restoresByActivating: boolean
  /** Takes over the browser's first window, which opens all others, and hides it; 0 when it cannot. */
  adoptRoot(title: string): Promise<number>
  /** The next window that the browser opens, caught before it is seen. Call it before the window is asked for. */
  catchNext(): Promise<number>
  setFrame(window: number, traits: FrameTraits): void
  setParent(window: number, parent: number): void
  show(window: number, traits: ShowTraits): void
  hide(window: number): void
  activate(window: number): void
  setOnTop(window: number, isOnTop: boolean): void
  /** False when only the browser can do it; it then writes over the page how to leave. */
  setFullScreen(window: number, isFullScreen: boolean): boolean
  /** Limits are in the display's own pixels; 0 is none. */
  setSizeLimits(window: number, smallest: Size, largest: Size): void
  /** Resolves when the window system has everything that was asked here: the browser's own requests may overtake it. */
  delivered(): Promise<void>
  /** The browser has been told to bring a window into this state or place. */
  browserChanged(window: number, change: { state?: BrowserWindowState; moved?: boolean }): void
  close(): void
}
