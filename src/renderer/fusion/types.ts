import { MOST_TILES } from './layers/layer_context.ts'
import type { MixturePage } from '../../base/model/mixture_note_model.ts'
import type { FusionHostMembers, FusionHooks } from './host_api.ts'

/** What the renderer reads of a note. It changes tile counts in it, so the caller hands over a deep copy. */
export interface FusionNoteInfo {
  source: string
  /** The writing column. */
  editWidth: number
  /** The whole page, and the side of a tile. */
  sourceWidth: number
  pages: MixturePage[]
}

export const RenderType = { WebShare: 'webShare', MobileRender: 'mobileRender', PCRender: 'PCRender' } as const
export type RenderType = (typeof RenderType)[keyof typeof RenderType]

export const PageMode = { All: 'all', Single: 'single' } as const
export type PageMode = (typeof PageMode)[keyof typeof PageMode]

export interface RendererExtraConfig {
  readonly showPageNum: boolean
  readonly pageNumHeight: number
  readonly renderType: RenderType
  /** Pages are fitted to the window, or else to the host element's parent. */
  readonly fullscreen: boolean
  readonly pageMode: PageMode
  /** Scales by the style `zoom` in place of a transform. */
  readonly useZoom: boolean
  readonly directionality: 'ltr' | 'rtl'
  /** One request to the host at a time, and none for the next page in advance. */
  readonly renderLimit: boolean
  readonly readonly: boolean
  readonly readonlyAutoDirection: boolean
  readonly maxHwCount: number
  readonly useCtrlWheelScale: boolean
  readonly showStatusBar: boolean
  /** A factor on the fitted scale; switches pinching on. */
  readonly defaultZoomScalePercent?: number
  /** A fixed scale; switches all zooming and fitting off. */
  readonly defaultScaleVal?: number
  readonly disableDarkMode: boolean
  /** Text only, directly in the document's body. */
  readonly disableHandleWrite: boolean
  readonly style: { readonly '--fusion-note-page-top'?: number | string }
  readonly sidebarContainerId?: string
  readonly language: string
  /** How template pictures are placed. */
  readonly version?: string
}

export const DEFAULT_CONFIG: RendererExtraConfig = {
  showPageNum: true,
  pageNumHeight: 100,
  renderType: RenderType.WebShare,
  fullscreen: true,
  pageMode: PageMode.All,
  useZoom: false,
  directionality: 'ltr',
  renderLimit: true,
  readonly: true,
  readonlyAutoDirection: false,
  maxHwCount: MOST_TILES,
  useCtrlWheelScale: false,
  showStatusBar: false,
  disableDarkMode: false,
  disableHandleWrite: false,
  style: {},
  language: 'zh_CN',
}

export interface RendererOptions<Renderer> {
  readonly noteInfo: FusionNoteInfo
  /** Selects the element that the renderer empties and fills. */
  readonly id: string
  readonly config?: Partial<RendererExtraConfig> & { readonly setup?: (renderer: Renderer) => void }
  readonly hooks?: Partial<FusionHooks>
  readonly api?: Partial<FusionHostMembers>
}

export interface AttachmentMiss {
  readonly key: string
  readonly type: string
  readonly dataType: string
  readonly pageIdx: number
}

/** Events of the editor that the renderer passes on as they are. */
export interface RelayedEditorEvents {
  ed_input: [unknown]
  ed_change: [unknown]
  ed_blur: [unknown]
  ed_tap: [unknown]
  ed_contextmenu: [MouseEvent]
  ed_keydown: [KeyboardEvent]
  ed_mouseleave: [unknown]
  ed_nodeChange: [unknown]
  ed_touchstart: [TouchEvent]
  ed_touchmove: [TouchEvent]
  ed_touchend: [TouchEvent]
  ed_click: []
  ed_hideHelpSidebar: []
  ed_log: [{ action: string; data?: string; timestamp: number }]
}

export interface RendererEvents extends RelayedEditorEvents {
  scaleChanged: [{ scale: number }]
  /** The host has answered for everything on the page. */
  pageRendered: [{ pageIdx: number }]
  /** The page names a text that the host could not give. It shows empty and cannot be edited. */
  pageTextMissing: [{ pageIdx: number }]
  attachmentSrcMiss: [AttachmentMiss]
}
