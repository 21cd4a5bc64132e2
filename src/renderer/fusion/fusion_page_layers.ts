import { LEAST_TILES, type MixturePage, PAGE_STATE } from '../../base/model/mixture_note_model.ts'
import type { NoteEditor } from '../editor/types.ts'
import { editorVariables } from './devices/text_measures.ts'
import { FusionEditorWrapper } from './editor/fusion_editor_wrapper.ts'
import { fileByRole, FusionNoteUtils } from './fusion_note_utils.ts'
import { FusionPageRendererBase } from './fusion_page_renderer_base.ts'
import { FusionHostApi } from './host_api.ts'
import { drawBackground } from './layers/background.ts'
import { handwritingLayer, tilesOf } from './layers/handwriting.ts'
import { box, type LayerContext, tileCountOf } from './layers/layer_context.ts'
import { regionLayer } from './layers/regions.ts'
import { EDITOR_ID, readonlyTextLayer, renderTxtImage, textLayerWidth } from './layers/text.ts'
import { SCROLL_FRAME_ID, STATUS_BAR_ID } from './page_frame.ts'
import { embeddedFaces } from './styles/page_font.ts'
import { PageMode, type RelayedEditorEvents } from './types.ts'

// prettier-ignore
const RELAYED = [
  'ed_input', 'ed_change', 'ed_blur', 'ed_tap', 'ed_contextmenu', 'ed_keydown', 'ed_mouseleave', 'ed_nodeChange', 'ed_touchstart',
  'ed_touchmove', 'ed_touchend', 'ed_click', 'ed_hideHelpSidebar', 'ed_log',
] as const satisfies readonly (keyof RelayedEditorEvents)[]

/** Lays pages out as layers: regions, background, text, handwriting, page number. */
export class FusionPageLayers extends FusionPageRendererBase {
  /** The one element of the editable view, which all pages share. */
  protected currentPageElement: HTMLElement | undefined
  /** The page that single-page mode shows. */
  protected currentPageInfo: MixturePage | undefined
  protected textWrapper: HTMLElement | undefined
  /** The page and file whose text the editor holds. */
  private editedText: string | undefined

  /** Grows the edited page by whole tiles until its text fits. It never shrinks. */
  updatePageHeight(): void {
    const { currentPageInfo: page, currentPageElement: element, extraConfig: config } = this
    const textHeight = this.editorRender?.isReady ? this.editorRender.getEditorHeight() : undefined
    if (!page || !element || !textHeight) return
    const missing = Math.ceil((this.sizes.px120y + textHeight - this.heightOf(page)) / this.noteInfo.sourceWidth)
    if (missing <= 0) return
    const count = Math.min(tileCountOf(page) + missing, config.maxHwCount)
    element.style.overflowY = count >= config.maxHwCount ? 'clip' : ''
    if (count <= tileCountOf(page)) return
    page.hwCount = count
    const listed = this.noteInfo.pages.find(({ id }) => id === page.id)
    if (listed) listed.hwCount = count
    element.style.height = `${this.heightOf(page)}px`
    const background = element.querySelector<HTMLElement>('.background-layer')
    if (background) drawBackground(this.contextOf(page), background, this.heightOf(page))
    this.resetHeight()
  }

  /** Hands the host a picture of a page that is drawn. */
  async generateThumbnail(pageIdx: number): Promise<void> {
    const element = this.frame.container.querySelector<HTMLElement>(`#page-${pageIdx}`)
    if (!element) return
    try {
      const { domToJpeg } = await import('modern-screenshot')
      const size = { width: element.offsetWidth, height: element.offsetHeight }
      const font = {
        cssText: await embeddedFaces(`${element.textContent} ${this.editorRender?.getContentText() ?? ''}`),
      }
      const picture = await domToJpeg(element, { ...size, font, scale: this.scale, backgroundColor: '#ffffff' })
      await FusionHostApi.MCEAPI.generateThumbnailCallback?.(picture, pageIdx)
    } catch (error) {
      console.info('[page_renderer] no thumbnail could be drawn', pageIdx, error)
    }
  }

  protected renderPage(element: HTMLElement, page: MixturePage, keepsText = false): void {
    const { extraConfig: config, lazyUpdate: loader } = this
    loader.updateSinglePageFlag(false, page.index)
    if (page.pageState !== PAGE_STATE.HIDDEN || config.pageMode === PageMode.Single) {
      page.hwCount ||= LEAST_TILES
      const context = this.contextOf(page)
      Object.assign(element.style, { height: `${this.heightOf(page)}px`, overflowY: '' })
      element.classList.toggle('has-template', Boolean(fileByRole(page.src, 'template.jpg')))
      const background = config.disableHandleWrite ? [] : [box('background-layer')]
      element.prepend(regionLayer(context), ...background)
      for (const layer of background) drawBackground(context, layer, this.heightOf(page))
      if (config.readonly) this.renderReadonlyText(element, context)
      else if (!keepsText) this.renderEditableText(element, context)
      if (!config.disableHandleWrite) element.append(handwritingLayer(context))
      if (config.showPageNum) element.append(this.pageNumber(page))
    }
    loader.updateSinglePageFlag(true, page.index)
  }

  /** The editor's frame would lose its document if it were moved, so the text layer stays. */
  protected emptyContainer(element: HTMLElement): void {
    for (const layer of element.querySelectorAll(':scope > :not(.text-layer-wrapper)')) layer.remove()
  }

  protected preRender(position: number): void {
    const page = this.noteInfo.pages[position]
    for (const objectName of page ? [...tilesOf(page), fileByRole(page.src, 'template.jpg')] : [])
      if (objectName) this.lazyUpdate.addCache({ type: 'image', objectName })
  }

  protected clearEditor(): void {
    this.editedText = undefined
    this.editorRender?.clearContent()
  }

  private heightOf(page: MixturePage): number {
    return this.noteInfo.sourceWidth * tileCountOf(page) + (this.extraConfig.pageNumHeight || 0)
  }

  private contextOf(page: MixturePage): LayerContext {
    return { note: this.noteInfo, page, sizes: this.sizes, config: this.extraConfig, loader: this.lazyUpdate }
  }

  private pageNumber({ index }: MixturePage): HTMLElement {
    const band = box('page-num', { height: `${this.extraConfig.pageNumHeight || 0}px` })
    band.appendChild(document.createElement('span')).append(`${index + 1}/${this.noteInfo.pages.length}`)
    return band
  }

  private placeText(element: HTMLElement, wrapper: HTMLElement): void {
    if (!this.extraConfig.disableHandleWrite) return element.append(wrapper)
    document.body.append(wrapper)
    document.body.classList.add('pdf')
    this.frame.wrapperContainer.style.display = 'none'
  }

  private renderReadonlyText(element: HTMLElement, context: LayerContext): void {
    const { src, index: pageIdx } = context.page
    const objectName = fileByRole(src, 'page.bin')
    if (objectName)
      this.placeText(
        element,
        readonlyTextLayer(context, objectName, () => this.emit('pageTextMissing', { pageIdx })),
      )
  }

  private renderEditableText(element: HTMLElement, context: LayerContext): void {
    const { page } = context
    const objectName = fileByRole(page.src, 'page.bin')
    const editor = this.openEditor(element, context)
    this.textWrapper?.setAttribute('data-page-bin', objectName)
    const text = `${page.id}:${objectName}`
    const show = (html: string) => {
      this.editedText = text
      editor.setContent(FusionNoteUtils.mergeLi(html), (shown) => this.renderEditorPictures(shown))
      this.updatePageHeight()
    }
    if (!objectName) return show('')
    if (text !== this.editedText) this.clearEditor()
    this.lazyUpdate.addCache({
      type: 'txt',
      objectName,
      relativeKey: 'page.bin',
      idx: page.index,
      callback: (html) => {
        if (html !== undefined) show(html)
        else if (text === this.editedText) editor.updateHasSetContent(true)
        else this.emit('pageTextMissing', { pageIdx: page.index })
      },
    })
  }

  private renderEditorPictures(editor: NoteEditor): void {
    if (!this.currentPageInfo) return
    renderTxtImage(this.contextOf(this.currentPageInfo), editor.getBody(), (apply) => {
      const { isChanged } = editor
      editor.undoManager.amend(apply)
      editor.isChanged = isChanged
    })
  }

  private openEditor(element: HTMLElement, context: LayerContext): FusionEditorWrapper {
    const { renderType, useZoom, directionality, language, disableDarkMode, defaultZoomScalePercent } = this.extraConfig
    if (!this.textWrapper?.isConnected) {
      this.textWrapper = this.createTextWrapper()
      this.placeText(element, this.textWrapper)
    }
    const width = `${textLayerWidth(context)}px`
    this.textWrapper.style.setProperty('--text-width', width)
    this.textWrapper.querySelector<HTMLElement>('.text-layer')?.style.setProperty('width', width)
    const isOnWhite = disableDarkMode || element.classList.contains('has-template')
    const ink = isOnWhite ? '#000000' : 'var(--ink-1)'
    const properties = { ...editorVariables(context.sizes), '--text-width': width, '--page-ink': ink }
    const pinchScale = this.isPinchEnabled ? defaultZoomScalePercent : undefined
    const options = {
      renderType,
      selector: `#${EDITOR_ID}`,
      scrollEleSelector: `#${SCROLL_FRAME_ID}`,
      siderbar_selector: `#${CSS.escape(this.frame.sidebar.id)}`,
      statusbar_selector: `#${STATUS_BAR_ID}`,
      properties,
      useZoom,
      config: { directionality, language, disableDarkMode, defaultZoomScalePercent: pinchScale },
    }
    this.editorRender = FusionEditorWrapper.getInstance(options, (editor) => this.handleEditorEvent(editor))
    this.editorRender.setEditorProperties(properties)
    this.editorRender.updateZoomVal(this.scale)
    return this.editorRender
  }

  private createTextWrapper(): HTMLElement {
    const wrapper = box('text-layer-wrapper')
    wrapper.append(Object.assign(box('text-layer'), { id: EDITOR_ID }))
    wrapper.addEventListener('click', ({ target, clientY }) => {
      if (target !== wrapper) return
      const textEnd = this.editorRender?.getEditor()?.getContainer().getBoundingClientRect().bottom
      this.editorRender?.focus(clientY > (textEnd ?? Infinity))
      this.emit('ed_click')
    })
    return wrapper
  }

  private handleEditorEvent(editor: FusionEditorWrapper): void {
    this.editedText = undefined
    for (const name of RELAYED) editor.on(name, (...args) => this.emit(name, ...args))
    editor.on('ed_resize', () => this.updatePageHeight())
    editor.on('ed_wheel', this.zoom.handleWheel)
    editor.on('ed_touchstart', this.zoom.handleTouchStart)
    editor.on('ed_touchmove', this.zoom.handleTouchMove)
    editor.on('ed_touchend', this.zoom.handleTouchEnd)
  }
}
