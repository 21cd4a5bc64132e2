import { LEAST_TILES, type MixturePage } from '../../base/model/mixture_note_model.ts'
import { PageTextConverter } from '../../note_format/page_text/page_text_converter.ts'
import { HTML_TO_PAGE_OPTIONS, PAGE_SAVE_OPTIONS } from '../../note_format/page_text/page_text_options.ts'
import type { NoteEditor } from '../editor/types.ts'
import { getDeviceSizeConfig } from './devices/size_tables.ts'
import { getDeviceValuesConfig } from './devices/value_tables.ts'
import { FusionNoteUtils, type PageBinHeader } from './fusion_note_utils.ts'
import { FusionPageLayers } from './fusion_page_layers.ts'
import { box } from './layers/layer_context.ts'
import { NimbleIndex, regionId } from './layers/regions.ts'
import { htmlToPageText } from './page_text.ts'
import { type FusionNoteInfo, PageMode, type RendererOptions, RenderType } from './types.ts'

const HIGHLIGHT_DELAY_MS = 100

interface WordCountPlugin {
  readonly body: { getWordCount(): number; getCharacterCount(): number }
}

/** Shows a mixture note: all its pages or one, to be read or with its text in an editor. */
export class FusionNoteRenderer extends FusionPageLayers {
  /** Of the renderer that was built last. */
  static renderType: RenderType = RenderType.WebShare
  static readonly getMarkdownNote = () => PageTextConverter
  static readonly getSizeConfig = getDeviceSizeConfig
  static readonly getValuesConfig = getDeviceValuesConfig

  readonly getSizeConfig = getDeviceSizeConfig
  readonly getValuesConfig = getDeviceValuesConfig

  constructor(options: RendererOptions<FusionNoteRenderer>) {
    super(options)
    FusionNoteRenderer.renderType = this.extraConfig.renderType
    options.config?.setup?.(this)
  }

  destroy(): void {
    this.cleanupLifecycleListeners()
    this.lazyUpdate.clearCache(true)
    NimbleIndex.destroy()
    this.removeAllListeners()
    this.editorRender?.destroy()
    this.editorRender = this.currentPageInfo = this.currentPageElement = undefined
    this.removeLooseText()
    this.frame.wrapperContainer.replaceChildren()
  }

  getRenderType(): RenderType {
    return this.extraConfig.renderType
  }

  /** Draws the page that is shown anew, as it stands at `position` of the note by now. Its text stays as it is. */
  renderAroundText(position: number): void {
    const page = this.noteInfo.pages[position]
    if (!page || !this.currentPageElement) return
    this.lazyUpdate.clearCache()
    this.currentPageInfo = page
    this.emptyContainer(this.currentPageElement)
    this.renderPage(this.pageElementFor(page), page, true)
    this.updatePageHeight()
    this.resetHeight()
  }

  /** Draws one page, or all without a position. Texts and pictures follow. What was not saved before is gone. */
  render(position?: number): void {
    const { pageMode, readonly, renderLimit } = this.extraConfig
    const { container, scrollContainerWrapper } = this.frame
    const { pages } = this.noteInfo
    const isSingle = pageMode === PageMode.Single && position !== undefined
    const shownId = this.currentPageInfo?.id
    this.lazyUpdate.clearCache()
    this.editorRender?.updateHasSetContent(false)
    this.currentPageInfo = isSingle ? pages[position] : undefined
    if (readonly) {
      container.replaceChildren()
      this.removeLooseText()
    } else if (!this.currentPageInfo) this.clearEditor()
    if (this.currentPageElement) this.emptyContainer(this.currentPageElement)

    const drawn = isSingle ? [this.currentPageInfo] : pages
    for (const page of drawn) if (page) this.renderPage(this.pageElementFor(page), page)
    // whoever reads a page that is drawn anew stays where he is
    if (!isSingle || this.currentPageInfo?.id !== shownId) scrollContainerWrapper.scrollTop = 0
    this.keepTextReadable()
    this.resetHeight()
    if (isSingle && !renderLimit) this.preRender(position + 1)
    this.restoreDefaultScale()
  }

  /** Shows and marks a region; the index of its page, or -1. */
  nimbleScrollIntoView(temporaryId: string | number): number {
    const pageIndex = NimbleIndex.getNimble(temporaryId)?.pageIndex
    if (pageIndex === undefined) return -1
    // drawing the shown page again would drop what was just typed into it
    if (this.extraConfig.pageMode === PageMode.Single && this.currentPageInfo?.index !== pageIndex)
      this.render(pageIndex)
    this.removeNimbleHighlight()
    const region = () => this.frame.container.querySelector(`#${CSS.escape(regionId(temporaryId))}`)
    requestAnimationFrame(() => {
      region()?.scrollIntoView({ behavior: 'instant', block: 'center', inline: 'center' })
      setTimeout(() => {
        this.removeNimbleHighlight()
        region()?.classList.add('active')
      }, HIGHLIGHT_DELAY_MS)
    })
    return pageIndex
  }

  removeNimbleHighlight(): void {
    this.frame.container.querySelector('.nimble.active')?.classList.remove('active')
  }

  /** The edited page as the content of its `page.bin`. Nothing while the editor does not hold the page's text. */
  getEditorContent(header: PageBinHeader): { pageIdx: number; content: string; relativeKey: string } | undefined {
    if (!this.editorRender?.isReady || !this.currentPageInfo) return undefined
    const text = htmlToPageText(this.editorRender.getContent(), PAGE_SAVE_OPTIONS)
    return {
      pageIdx: this.currentPageInfo.index,
      content: FusionNoteUtils.createContentHeader(header) + text,
      relativeKey: this.textWrapper?.getAttribute('data-page-bin') ?? '',
    }
  }

  getSummaryContent(): string {
    return this.editorRender?.getContentText() ?? ''
  }

  getCurrentPageHwCount(): { pageIdx: number; hwCount: number } {
    const { index = 0, hwCount = 0 } = this.currentPageInfo ?? {}
    return { pageIdx: index, hwCount: hwCount > LEAST_TILES ? hwCount : LEAST_TILES }
  }

  /** Grows the page to its text, so that the next save stores the count. */
  refreshHwCount(): void {
    this.updatePageHeight()
    this.updateEditorChangeState(true)
  }

  getEditorChangeState(): boolean {
    return this.editorRender?.getChangeState() ?? false
  }

  execCommand(command: string, ui?: boolean, value?: unknown): void {
    this.editorRender?.execCommand(command, ui, value)
  }

  updateEditorChangeState(isChanged: boolean): void {
    this.editorRender?.setChangeState(isChanged)
  }

  /** Call `render` to see it. */
  updateNoteInfo(noteInfo: FusionNoteInfo): void {
    const { sourceWidth } = this.noteInfo
    this.takeNote(noteInfo)
    const shown = this.currentPageInfo
    // pictures that were added since are found in the editor's undo steps
    if (shown)
      shown.attachmentSrc = this.noteInfo.pages.find(({ id }) => id === shown.id)?.attachmentSrc ?? shown.attachmentSrc
    if (this.noteInfo.sourceWidth !== sourceWidth) this.fitSize()
    this.updateEditorChangeState(false)
  }

  /** For a host whose files have moved, or that goes on to another note: nothing fetched so far is used again. */
  forgetResources(): void {
    this.lazyUpdate.clearCache(true)
    this.clearEditor()
  }

  getWordcount(): { wordCount: number; characterCount: number } {
    const counts = (this.editorRender?.getEditor()?.plugins['wordcount'] as WordCountPlugin | undefined)?.body
    return { wordCount: counts?.getWordCount() ?? 0, characterCount: counts?.getCharacterCount() ?? 0 }
  }

  showStatusbar(): void {
    this.frame.statusBar.classList.add('show')
  }

  hideStatusbar(): void {
    this.frame.statusBar.classList.remove('show')
  }

  /** The tiles that the page needs: the text of one that was never grown may be longer than its count says. */
  getRealHwCount(): number {
    const count = this.currentPageInfo?.hwCount ?? 0
    if (count > LEAST_TILES || !this.extraConfig.readonly) return count
    const textHeight = this.frame.container.querySelector<HTMLElement>('.text-layer')?.offsetHeight ?? 0
    return Math.max(count, Math.ceil(textHeight / this.noteInfo.sourceWidth))
  }

  setEditorEditable(isEditable: boolean): void {
    this.assertEditable()
    this.editorRender?.setContenteditable(isEditable)
  }

  /** Until then the page's text is on its way, and presses on its place reach the host. */
  get isTextShown(): boolean {
    return this.editorRender?.isReady ?? false
  }

  /** The page's text may still be on its way. */
  whenWritable(action: () => void): void {
    this.assertEditable()
    this.editorRender?.whenWritable(action)
  }

  /** Puts the cursor behind the page's text. */
  focusText(): void {
    this.assertEditable()
    this.editorRender?.focus(true)
  }

  /** For a summary that becomes a page: HTML into page text, without the header. */
  html2markdown(html: string): string {
    return htmlToPageText(html, HTML_TO_PAGE_OPTIONS)
  }

  getEditor(): NoteEditor | undefined {
    this.assertEditable()
    return this.editorRender?.getEditor()
  }

  /** The room for the page has changed. What was read or written stays in view. */
  fitSize(): void {
    const { scrollContainerWrapper } = this.frame
    const place = scrollContainerWrapper.scrollTop / this.scale
    this.calcScale()
    this.resetHeight()
    scrollContainerWrapper.scrollTop = place * this.scale
  }

  private assertEditable(): void {
    if (this.extraConfig.readonly) throw new Error('Editor can only be disabled when readonly is false')
  }

  /** Text-only mode keeps its text layers outside the frame. */
  private removeLooseText(): void {
    for (const text of document.querySelectorAll('body > .text-layer-wrapper')) text.remove()
    document.body.classList.remove('pdf')
  }

  private pageElementFor({ index }: MixturePage): HTMLElement {
    const element = this.extraConfig.readonly ? box('') : (this.currentPageElement ??= box(''))
    element.id = `page-${index}`
    element.className = `page page-${index} page-wapper`
    element.setAttribute('data-page-idx', String(index))
    element.style.width = `${this.noteInfo.sourceWidth}px`
    if (element.parentElement !== this.frame.container) this.frame.container.append(element)
    return element
  }
}
