import { IdEventEmitter } from '../../base/event/id_event_emitter.ts'
import { type DeviceSizeTable, DeviceTypeResolver } from './devices/size_tables.ts'
import { containerVariables, setVariables, TxtContainerScaler } from './devices/text_measures.ts'
import type { FusionEditorWrapper } from './editor/fusion_editor_wrapper.ts'
import { FusionNoteUtils } from './fusion_note_utils.ts'
import { FusionHostApi } from './host_api.ts'
import { isPositiveNumber } from './layers/background.ts'
import { NimbleIndex } from './layers/regions.ts'
import { buildFrame, FusionScrollLock, type PageFrame } from './page_frame.ts'
import { PageResourceLoader } from './page_resource_loader.ts'
import { clampScale, PageZoom } from './page_zoom.ts'
import { installPageFont } from './styles/page_font.ts'
import './styles/page.css'
import './styles/page_text.css'
import './styles/rulings.css'
import { DEFAULT_CONFIG } from './types.ts'
import type { FusionNoteInfo, RendererEvents, RendererExtraConfig, RendererOptions } from './types.ts'

const MAX_FIT_WIDTH_PX = 1200
const CENTRE_DELAY_MS = 100

/** The frame in which pages are shown, their measures and their scale. Its ids are fixed, so a page holds one. */
export class FusionPageRendererBase extends IdEventEmitter<RendererEvents> {
  scale = 1
  protected noteInfo: FusionNoteInfo
  protected readonly extraConfig: RendererExtraConfig
  protected readonly frame: PageFrame
  protected readonly lazyUpdate: PageResourceLoader
  protected readonly zoom: PageZoom
  protected editorRender: FusionEditorWrapper | undefined
  /** Restored after every render. */
  protected defaultScale: number | undefined
  private readonly listening = new AbortController()
  private centreTimer: ReturnType<typeof setTimeout> | undefined

  constructor({ noteInfo, id, config = {}, hooks, api }: RendererOptions<never>) {
    super()
    const given = Object.entries(config).filter(([, value]) => value !== undefined)
    this.extraConfig = { ...DEFAULT_CONFIG, ...Object.fromEntries(given) }
    this.noteInfo = withMeasures(noteInfo)
    Object.assign(FusionHostApi.MCEAPI, api)
    Object.assign(FusionHostApi.JSHook, hooks)
    FusionNoteUtils.onAttachmentSrcFallback((miss) => this.emit('attachmentSrcMiss', miss))
    installPageFont()
    this.lazyUpdate = new PageResourceLoader(this.extraConfig.renderLimit)
    this.frame = buildFrame(id, this.extraConfig)
    this.zoom = new PageZoom(this, () => FusionScrollLock.unlockHovScroll(this.frame.scrollContainerWrapper))
    this.takeNote(noteInfo)
    this.publishHeight()
    this.calcScale()
    this.updateDefaultScale()
    this.listen()
  }

  /** Fits the page to the room there is; it is never enlarged. */
  calcScale({ sourceWidth } = this.noteInfo): void {
    const { fullscreen } = this.extraConfig
    const room = (!fullscreen && this.frame.wrapperContainer.parentElement?.clientWidth) || window.innerWidth
    const fitted = Math.min(1, Math.min(room, MAX_FIT_WIDTH_PX) / sourceWidth)
    this.applyScale(this.getFixedScaleValue() ?? fitted)
  }

  updateScale(scale: number): void {
    this.applyScale(scale)
    this.resetHeight()
    this.publishHeight()
    this.emit('scaleChanged', { scale })
  }

  getFixedScaleValue(): number | undefined {
    const { defaultScaleVal: fixed } = this.extraConfig
    return typeof fixed === 'number' && Number.isFinite(fixed) ? clampScale(fixed) : undefined
  }

  isFixedScaleEnabled(): boolean {
    return this.getFixedScaleValue() !== undefined
  }

  protected get sizes(): DeviceSizeTable {
    return DeviceTypeResolver.getDeviceType(this.noteInfo.source, this.noteInfo.editWidth)
  }

  protected get isPinchEnabled(): boolean {
    return Boolean(this.extraConfig.defaultZoomScalePercent) && !this.isFixedScaleEnabled()
  }

  protected takeNote(noteInfo: FusionNoteInfo): void {
    this.noteInfo = withMeasures(noteInfo)
    setVariables(this.frame.container, containerVariables(this.sizes))
    if (this.extraConfig.disableHandleWrite) setVariables(document.body, containerVariables(this.sizes))
    NimbleIndex.initNimble(this.noteInfo)
  }

  protected applyScale(scale: number): void {
    const { style } = this.frame.container
    style.transformOrigin = this.extraConfig.directionality === 'rtl' ? 'top right' : 'top left'
    style.width = `${this.noteInfo.sourceWidth}px`
    if (this.extraConfig.useZoom) style.zoom = String(scale)
    else style.transform = `scale(${scale})`
    style.setProperty('--scale', String(scale))
    this.scale = scale
    this.keepTextReadable()
    this.editorRender?.updateZoomVal(scale)
  }

  protected keepTextReadable(): void {
    const { container } = this.frame
    if (!this.extraConfig.useZoom || !this.extraConfig.readonly) return
    for (const layer of container.querySelectorAll<HTMLElement>('.text-layer'))
      TxtContainerScaler.calcTxtContainer(container, layer, this.scale)
  }

  /** A transform leaves the layout alone, so the scrolled area gets the size of the scaled pages, and centres them. */
  protected resetHeight(): void {
    const { useZoom, fullscreen, directionality } = this.extraConfig
    if (useZoom) return
    const { container, scrollContainer, wrapperContainer } = this.frame
    const height = [...container.children].reduce((sum, page) => sum + page.clientHeight, 0)
    const width = this.noteInfo.sourceWidth * this.scale
    const basis = (fullscreen ? document.body.clientWidth : wrapperContainer.clientWidth) || window.innerWidth
    Object.assign(scrollContainer.style, {
      height: `${height * this.scale}px`,
      // the frame's scroll bar takes its room from the page's margin, rather than calling for a second bar
      width: width <= basis + 1 ? '' : `${width}px`,
      [directionality === 'rtl' ? 'paddingRight' : 'paddingLeft']: `${Math.max(0, (basis - width) / 2)}px`,
    })
  }

  protected restoreDefaultScale(): void {
    if (this.defaultScale === undefined) return
    this.updateScale(this.defaultScale)
    clearTimeout(this.centreTimer)
    this.centreTimer = setTimeout(() => this.centerScrollAndLock(), CENTRE_DELAY_MS)
  }

  protected cleanupLifecycleListeners(): void {
    this.listening.abort()
    this.lazyUpdate.removeAllListeners()
    this.zoom.stop()
    clearTimeout(this.centreTimer)
    if (this.isPinchEnabled) FusionScrollLock.unlockHovScroll(this.frame.scrollContainerWrapper)
  }

  private updateDefaultScale(): void {
    const { defaultZoomScalePercent: factor } = this.extraConfig
    this.defaultScale = this.getFixedScaleValue() ?? (factor ? this.scale * factor : undefined)
    this.restoreDefaultScale()
  }

  private centerScrollAndLock(): void {
    const frame = this.frame.scrollContainerWrapper
    const half = Math.max(0, frame.scrollWidth - frame.clientWidth) / 2
    frame.scrollLeft = this.extraConfig.directionality === 'rtl' ? -half : half
    if (half && !frame.scrollLeft) document.documentElement.scrollLeft = half
    if (this.isPinchEnabled) FusionScrollLock.lockHovScroll(frame)
  }

  private publishHeight(): void {
    const height = `${this.frame.wrapperContainer.clientHeight}px`
    document.documentElement.style.setProperty('--fusion-note-page-height', height)
  }

  private listen(): void {
    const { zoom, extraConfig: config } = this
    const host = this.frame.wrapperContainer
    const active = { passive: false, signal: this.listening.signal }
    this.lazyUpdate.on('pageRendered', (page) => {
      void FusionNoteUtils.isFontLoaded(config.language).then(() => this.emit('pageRendered', page))
    })
    if (this.isFixedScaleEnabled()) return
    if (config.useCtrlWheelScale) host.addEventListener('wheel', zoom.handleWheel, active)
    if (this.isPinchEnabled) {
      host.addEventListener('touchstart', zoom.handleTouchStart, active)
      host.addEventListener('touchmove', zoom.handleTouchMove, active)
      host.addEventListener('touchend', zoom.handleTouchEnd, active)
      return
    }
    const onResize = () => {
      if (!config.useCtrlWheelScale) this.calcScale()
      this.resetHeight()
      this.publishHeight()
    }
    window.addEventListener('resize', onResize, active)
  }
}

/** A note that lacks its measures has those of its device. */
function withMeasures(note: FusionNoteInfo): FusionNoteInfo {
  const sizes = DeviceTypeResolver.getDeviceType(note.source, note.editWidth)
  const or = (length: unknown, usual: number) => (isPositiveNumber(Number(length)) ? Number(length) : usual)
  return {
    source: note.source,
    editWidth: or(note.editWidth, sizes.px1404),
    sourceWidth: or(note.sourceWidth, sizes.px1872y),
    pages: Array.isArray(note.pages) ? note.pages : [],
  }
}
