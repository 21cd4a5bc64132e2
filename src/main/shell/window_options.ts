import type { Bounds } from './desktop.ts'
import type { ShellWindow } from './window.ts'

export interface WindowOptions extends Partial<Bounds> {
  /** Page file below the shell's `pages` folder, with query and fragment if any; without it the window stays blank. */
  readonly page?: string
  /** Text of the bridge script. It finds `host` (PageHost) and runs before the page's own scripts. */
  readonly bridge?: string
  /** Shown as soon as it exists; otherwise `show()` does it. */
  readonly show?: boolean
  readonly frame?: boolean
  readonly resizable?: boolean
  readonly minimizable?: boolean
  readonly maximizable?: boolean
  readonly minWidth?: number
  readonly minHeight?: number
  readonly maxWidth?: number
  readonly maxHeight?: number
  readonly alwaysOnTop?: boolean
  readonly skipTaskbar?: boolean
  readonly parent?: ShellWindow
  readonly modal?: boolean
  /** "#rrggbb" or "#rrggbbaa", seen until the page paints. */
  readonly backgroundColor?: string
}

export interface Key {
  /** As in the page's keyboard events: "a", "F11", "Escape". */
  readonly key: string
  readonly control: boolean
  readonly shift: boolean
  readonly alt: boolean
  readonly meta: boolean
}

export interface PageGone {
  /** "crashed", "oom", "killed", … */
  readonly reason: string
  readonly exitCode: number
}

export type ViewState = 'loading' | 'shown' | 'failed'

export interface WindowEvents {
  /** The first page has loaded; a window created hidden is shown now. */
  'ready-to-show': []
  'did-finish-load': []
  show: []
  hide: []
  focus: []
  blur: []
  minimize: []
  restore: []
  maximize: []
  unmaximize: []
  'enter-full-screen': []
  'leave-full-screen': []
  /** Once for a finished gesture. */
  moved: []
  resized: []
  'always-on-top-changed': [isOnTop: boolean]
  /** The user or the page wants to close the window. Decide at once: the browser waits for the answer. */
  close: [event: { preventDefault(): void }]
  closed: []
  /** The page wanted to leave for this address; it stays. */
  'will-navigate': [url: string]
  /** The page wanted a window with this address; there is none. */
  'new-window': [url: string]
  /** The outside page shown by `setView` wanted to go there; it stays. */
  'view-navigate': [url: string]
  /** How far the document of the outside page is; `failed` when its site gives none. */
  'view-state': [state: ViewState]
  /** The outside page wanted a camera or microphone, or a local file, and did not get it. */
  'view-refused': [what: 'media' | 'file', detail: string]
  key: [key: Key]
  'render-process-gone': [details: PageGone]
  /** An error that nothing in the page caught. */
  'page-error': [text: string]
}
