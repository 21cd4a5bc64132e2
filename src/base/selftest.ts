/**
 * The automation bridge: what a driver outside the program asks, and what the main process answers. Each request is
 * {id, method, params}, each reply {id, ok, result} or {id, ok, error: {message}}.
 */

/** In the order in which the bridge announces them. */
export const SELFTEST_BRIDGE_METHODS = [
  'ping',
  'listWindows',
  'getPaths',
  'captureContextMenu',
  'clickContextMenuItem',
  'captureHtml',
  'captureElements',
  'captureText',
  'captureScreenshot',
  'captureSnapshot',
  'openWindow',
  'resizeWindow',
  'click',
  'clickElement',
  'clearElement',
  'inspectElement',
  'scroll',
  'pressKey',
  'typeText',
] as const satisfies readonly (keyof SelftestMethods)[]

export type SelftestMethod = (typeof SELFTEST_BRIDGE_METHODS)[number]

export interface SelftestMethods {
  ping: Method<object, { ok: true; pid: number; startedAt: number }>
  listWindows: Method<object, SelftestWindowSummary[]>
  getPaths: Method<object, SelftestPathInfo>
  captureContextMenu: Method<object, SelftestContextMenu>
  clickContextMenuItem: Method<
    { itemId?: string; text?: string; path?: string; exact?: boolean; index?: number },
    { timestamp: number; item: SelftestMenuItemSummary; matchedCount: number }
  >
  captureHtml: Method<SelftestTarget, OfPage & { htmlLength: number; html: string }>
  captureElements: Method<
    SelftestTarget & { selector?: string; includeHidden?: boolean; limit?: number },
    OfPage & {
      selector: string
      includeHidden: boolean
      count: number
      truncated: boolean
      elements: SelftestElementRecord[]
    }
  >
  captureText: Method<SelftestTarget, SelftestText>
  captureScreenshot: Method<
    SelftestTarget & { persist?: boolean; fileName?: string; includeDataUrl?: boolean },
    SelftestScreenshot
  >
  captureSnapshot: Method<
    SelftestTarget & { includeScreenshot?: boolean; persistScreenshot?: boolean; includeDataUrl?: boolean },
    OfWindow & { text: SelftestText; screenshot?: SelftestScreenshot }
  >
  openWindow: Method<
    { name: string; payload?: Record<string, unknown>; waitMs?: number },
    { timestamp: number; name: string; payload: Record<string, unknown>; windows: SelftestWindowSummary[] }
  >
  resizeWindow: Method<
    SelftestTarget & { width: number; height: number; x?: number; y?: number; waitMs?: number },
    {
      timestamp: number
      before: SelftestWindowSummary
      after: SelftestWindowSummary
      requested: { width: number; height: number; x?: number; y?: number }
    }
  >
  click: Method<Input & Point & Button, Acted<'click'> & Required<Button>>
  clickElement: Method<
    Input & Partial<SelftestElementQuery> & Button,
    Acted<'click-element'> & Required<Button> & { element: SelftestMatchedElement }
  >
  clearElement: Method<
    Input & Partial<SelftestElementQuery>,
    Acted<'clear-element'> & { element: SelftestMatchedElement }
  >
  inspectElement: Method<
    SelftestTarget & Partial<SelftestElementQuery>,
    OfWindow & { query: SelftestElementQuery; matchCount: number; elements: SelftestInspectedElement[] }
  >
  scroll: Method<
    Input & Point & { deltaX?: number; deltaY?: number },
    Acted<'scroll'> & { deltaX: number; deltaY: number }
  >
  pressKey: Method<
    Input & { key: string; modifiers?: string | readonly string[] },
    Acted<'press-key'> & { key: string; modifiers: string[] }
  >
  typeText: Method<Input & Point & { text: string }, Acted<'type-text'> & { textLength: number }>
}

/** The window that a request is about: by number, else by name, else the one in use. */
export interface SelftestTarget {
  windowId?: number
  windowName?: string
}

export interface SelftestWindowSummary {
  id: number
  name: string
  title: string
  url: string
  visible: boolean
  focused: boolean
  destroyed: boolean
  bounds: SelftestBox
  /** In milliseconds since the epoch. */
  createdAt: number
}

export interface SelftestBox {
  x: number
  y: number
  width: number
  height: number
}

export interface SelftestPathInfo {
  cacheRoot: string
  primaryLogDir: string
  legacyLogDir: string
  availableLogDirs: string[]
  selftestRoot: string
  screenshotDir: string
  bridgeManifestPath: string
  bridgeSocketPath: string
}

/** Content of "bridge.json", by which a driver finds the running program. */
export interface SelftestBridgeDescriptor {
  version: 1
  path: string
  pid: number
  startedAt: number
  methods: readonly SelftestMethod[]
}

/** Every criterion that is not empty must hold; `exact` compares whole texts. */
export interface SelftestElementQuery {
  selector: string
  text: string
  role: string
  placeholder: string
  exact: boolean
  index: number
}

export interface SelftestMatchedElement {
  tag: string
  text: string
  role: string
  ariaLabel: string
  placeholder: string
  selector: string
  rect: SelftestBox
}

export interface SelftestInspectedElement extends SelftestMatchedElement {
  styles: Record<SelftestStyle, string>
}

export const SELFTEST_STYLES = [
  'display',
  'alignItems',
  'whiteSpace',
  'overflow',
  'textOverflow',
  'color',
  'backgroundColor',
  'fontSize',
  'lineHeight',
] as const
export type SelftestStyle = (typeof SELFTEST_STYLES)[number]

export interface SelftestElementRecord extends SelftestMatchedElement {
  index: number
  center: { x: number; y: number }
  id: string
  className: string
  type: string
  title: string
  name: string
  value: string
  disabled: boolean
  visible: boolean
  clickable: boolean
  editable: boolean
  attributes: Record<string, string>
}

export interface SelftestTextSnapshot {
  pageTitle: string
  pageUrl: string
  language: string
  selectionText: string
  visibleText: string
  headings: string[]
  buttons: string[]
  inputs: { tag: string; type: string; placeholder: string; value: string; ariaLabel: string }[]
}

export interface SelftestScreenshot extends OfWindow {
  width: number
  height: number
  byteLength: number
  filePath?: string
  dataUrl?: string
}

export interface SelftestContextMenu {
  timestamp: number
  source: '' | 'menu-popup' | 'tray-popup'
  popupCount: number
  hasMenu: boolean
  itemCount: number
  items: SelftestMenuItemSummary[]
}

export interface SelftestMenuItemSummary {
  id: string
  label: string
  path: string[]
  commandId: number
  type: string
  role: string
  accelerator: string
  enabled: boolean
  visible: boolean
  checked: boolean
  submenu: boolean
}

interface Method<Params, Result> {
  params: Params
  result: Result
}

interface OfWindow {
  timestamp: number
  target: SelftestWindowSummary
}

interface OfPage extends OfWindow {
  pageTitle: string
  pageUrl: string
}

type SelftestText = OfWindow & SelftestTextSnapshot

/** `focus: false` leaves the window as it is; otherwise it comes to the front first. */
interface Input extends SelftestTarget {
  focus?: boolean
}

interface Point {
  x?: number
  y?: number
}

interface Button {
  button?: 'left' | 'middle' | 'right'
  clickCount?: number
}

interface Acted<Action extends string> extends OfWindow {
  action: Action
  x: number
  y: number
}
