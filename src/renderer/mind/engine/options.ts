import type { MindMapNode } from '../data/mind_map_node.ts'
import type { SystemClipboard } from './system_clipboard.ts'
import type { ViewData } from './view.ts'

/** "electron" is the desktop, "eink" the notebook; "web" is a map embedded in another page. */
type MindDeviceType = 'electron' | 'eink' | 'mobile' | 'web'

export interface ConstructionOptions {
  readonly el: HTMLElement
  /** An empty list leaves the canvas empty until `setData`. */
  readonly data?: MindMapNode | readonly []
  readonly theme?: string
  readonly autoFocus?: boolean
  readonly deviceType?: MindDeviceType
  /** The map grows to the left. */
  readonly isUseLeft?: boolean
  readonly viewData?: ViewData
  /** The system's, unless another is given. */
  readonly clipboard?: SystemClipboard
  readonly?: boolean
}

export const MindMapErrorTypes = {
  DATA_CHANGE_DETAIL_EVENT_ERROR: 'DATA_CHANGE_DETAIL_EVENT_ERROR',
  EXPORT_LOAD_IMAGE_ERROR: 'EXPORT_LOAD_IMAGE_ERROR',
  READ_CLIPBOARD_ERROR: 'READ_CLIPBOARD_ERROR',
  LOAD_CLIPBOARD_IMAGE_ERROR: 'LOAD_CLIPBOARD_IMAGE_ERROR',
} as const

/** Shared by every engine of the page. */
export const MindMapOptions = {
  scaleRatio: 0.2,
  translateRatio: 1,
  /** Both in percent. */
  minZoomRatio: 0.075,
  maxZoomRatio: 100,
  expandBtnSize: 40,
  addBtnSize: 30,
  floatBtnConfig: { fontSize: 20, btnWidth: 80, btnHeight: 45 },
  imgTextMargin: 5,
  textAutoWrapWidth: 500,
  mousewheelMoveStep: 100,
  nodeTextEditZIndex: 3000,
  maxHistoryCount: 500,
  fitPadding: 120,
  useLeftKeySelectionRightKeyDrag: false,
  errorHandler: (type: keyof typeof MindMapErrorTypes, error: unknown): void =>
    console.error('[mind_map]', type, error),
  defaultGeneralizationText: '概要',
  addHistoryTime: 100,
  isDisableDrag: false,
  isLimitMindMapInCanvas: true,
  emptyTextMeasureHeightText: 'abc123我和你',
  /** Near an edge the view moves along: by this step, within this distance, in pixels. */
  selectTranslateStep: 3,
  selectTranslateLimit: 20,
  dragMultiNodeRectConfig: { width: 40, height: 20 },
  exportPaddingX: 10,
  exportPaddingY: 10,
  minExportImgCanvasScale: 2,
  maxCanvasSize: 2560,
}

/** Directions of the wheel, and the names of the arrow keys in key strings. */
export const DIR = { UP: 'Up', DOWN: 'Down', LEFT: 'Left', RIGHT: 'Right' } as const
export type Direction = (typeof DIR)[keyof typeof DIR]
