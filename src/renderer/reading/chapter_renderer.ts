import { EventEmitter } from '../../base/event/event_emitter.ts'
import { holdInput } from './input.ts'
import type { ChapterPager } from './pagers/chapter_pager.ts'
import { DoublePager, HtmlDoublePager, HtmlSinglePager, SinglePager } from './pagers/paged_pager.ts'
import { HtmlScrollPager, ScrollPager } from './pagers/scroll_pager.ts'
import { pluginManager } from './plugins/plugin_manager.ts'
import { bookProgress, placeAtProgress } from './reading_position.ts'
import { applyTheme, clearStyle, STYLE_VARIABLES } from './style_values.ts'
import {
  type PagerIndex,
  ReaderPageMode,
  type ReaderPosition,
  type ReaderStyle,
  type RendererEvents,
  type RendererOptions,
  type TocEntry,
} from './types.ts'

/** A burst of changes gives one layout. */
const RELAYOUT_MS = 500

const PAGERS: Readonly<Record<number, new (renderer: ChapterRenderer) => ChapterPager>> = {
  [ReaderPageMode.SCROLL]: ScrollPager,
  [ReaderPageMode.SINGLE]: SinglePager,
  [ReaderPageMode.DOUBLE]: DoublePager,
  [ReaderPageMode.HTML_SCROLL]: HtmlScrollPager,
  [ReaderPageMode.HTML_SINGLE]: HtmlSinglePager,
  [ReaderPageMode.HTML_DOUBLE]: HtmlDoublePager,
}

const DEFAULTS = { index: 0, total: 0, font_size: 1.2, fontFamilys: [] }
const FONT_SIZES = { least: 1, most: 2, step: 0.1 }

/**
 * Shows a book in an element of the page. A plugin reads the book and fills in the options; one pager lays it out for
 * one page mode. Another mode needs a new renderer.
 */
export class ChapterRenderer extends EventEmitter<RendererEvents> {
  options: RendererOptions = { ...DEFAULTS, readerStyle: {} }
  root: HTMLElement | undefined
  container: HTMLElement | undefined
  list: HTMLElement | undefined
  temp_list: HTMLElement | undefined
  pager: ChapterPager | undefined
  isScroll = true
  /** The user has gone to another place in the book; whoever stores the place resets it. */
  hasMoved = false
  readonly defalutReaderStyle: ReaderStyle = {}
  private relayout: ReturnType<typeof setTimeout> | undefined
  private releaseInput: (() => void) | undefined

  init(id: string, options: Partial<RendererOptions>): void {
    this.emit('loadingstart', '')
    const readerStyle = { ...this.defalutReaderStyle, ...options.readerStyle }
    this.options = { ...DEFAULTS, ...options, readerStyle }
    const mode = readerStyle.pageMode ?? ReaderPageMode.SCROLL
    this.isScroll =
      mode !== ReaderPageMode.SINGLE && mode !== ReaderPageMode.DOUBLE && mode < ReaderPageMode.HTML_SINGLE
    const root = document.getElementById(id)
    if (!root) throw new Error(`the page has no element #${id}`)
    this.root = root
    root.style.overflow = this.isScroll ? 'auto' : 'hidden'
    root.style.scrollbarGutter = this.isScroll ? 'stable' : '' // an open panel hides the bar, and moves nothing
    this.applyStyle(readerStyle)
    this.container = element('chapter-renderer-container')
    this.container.classList.toggle('is-scrolling', this.isScroll)
    this.list = element('chapter-renderer-list')
    this.container.append(this.list)
    root.append(this.container)

    const pager = new (PAGERS[mode] ?? ScrollPager)(this)
    this.pager = pager
    this.on('initPage', () => void this.openPlace(this.options))
    this.on('reRenderer', () => this.setReaderStyle())
    this.on('resize', () => this.resize())
    this.releaseInput = holdInput(this)
    pager.init()
    if (this.options.plugins) pluginManager.init(this.options.plugins, this)
    if (this.options.getChapter) this.initTotalSize()
  }

  private applyStyle({ theme, fontFamily, fontSize, fontSpace, paragraphSpace, pageSpace }: ReaderStyle): void {
    if (theme === 'paper') this.themePaper()
    else if (theme === 'dark') this.themeDark()
    else this.themeLight()
    const values = { fontFamily, fontSize, fontSpace, paragraphSpace, pageSpace }
    for (const [name, value] of Object.entries(values))
      if (value) this.setVariable(name as keyof typeof STYLE_VARIABLES, value)
  }

  /** A stored place: the reader has not moved there. */
  async openPlace({
    index,
    percent,
    unlisted,
  }: Pick<RendererOptions, 'index' | 'percent' | 'unlisted'>): Promise<void> {
    await (unlisted
      ? this.pager?.gotoChapter(unlisted.index, undefined, unlisted.percent)
      : this.pager?.gotoChapterAnchor(index, undefined, percent))
  }

  setReaderStyle(): void {
    this.options.readerStyle = { ...this.defalutReaderStyle }
  }

  setPageMode(mode: number): void {
    this.options.readerStyle.pageMode = mode
  }

  /** Announces the page shown: page and page count of the chapter, or chapter and page with pages counted in advance. */
  initPagination(a: number, b: number): void {
    const { use_auto_page_size: isWholeBook, getTotalSize } = this.options
    const total = isWholeBook ? (getTotalSize?.() ?? 0) : b
    if (!isWholeBook) this.emit('pagechange', { curIndex: a, totalSize: b })
    else if (total > 0) this.emit('pagechange', { curIndex: (getTotalSize?.(a) ?? 0) + b, totalSize: total })
  }

  getCover(): string {
    return this.options.getCover?.() ?? ''
  }

  /** The book's plugin calls it when the book can be shown. */
  initTotalSize(): void {
    void this.pager?.initTotalSize()
  }

  gotoChapter(index: number, percent?: number): Promise<void> {
    if (!this.pager) return Promise.resolve()
    this.hasMoved = true
    const { progress_by_word_count: byWords, obj, getChapterPageSize } = this.options
    if (!percent) return this.pager.gotoChapterAnchor(index)
    if (this.isScroll || (byWords && obj?.object)) return this.pager.gotoChapterAnchor(index, undefined, percent)
    const page = Math.ceil(((getChapterPageSize?.(index) ?? 0) * percent) / 100) - 1
    return this.pager.gotoChapterAnchor(index, Math.max(0, page))
  }

  async gotoChapterByIndex(index: number): Promise<void> {
    this.hasMoved = true
    await this.pager?.gotoChapter(index)
  }

  async gotoChapterHref(href: string, percent?: number): Promise<void> {
    this.hasMoved = true
    await this.pager?.gotoChapterHref(href, percent)
  }

  /** `percent` is that of the whole book, 0 to 100. */
  async gotoProgress(percent: number): Promise<void> {
    const place = placeAtProgress(percent, this.options)
    if (!place) return
    this.hasMoved = true
    await this.pager?.gotoChapter(place.index, place.page, place.percent)
  }

  gotoCatalog(index: number, href?: string): Promise<void> {
    return href ? this.gotoChapterHref(href) : this.gotoChapter(index)
  }

  async gotoMark(index: number, id: string): Promise<void> {
    this.hasMoved = true
    await this.pager?.gotoMark(index, id)
  }

  getReaderChapter(): ReaderPosition {
    const place = this.pager?.getIndex()
    if (!place) return { index: 0, percent: 0, progress: 0 }
    const unlisted = this.pager?.unlistedPlace()
    return {
      index: Math.max(0, place.catalogIndex),
      percent: this.pager?.getPercent() ?? 0,
      progress: bookProgress(place, this.options),
      ...(unlisted && { unlisted }),
    }
  }

  getReaderChapterByIndex(): ReaderPosition {
    return { index: Math.max(0, this.getIndex()?.index ?? 0), percent: this.pager?.getPercent() ?? 0, progress: 0 }
  }

  emitProgress(): void {
    this.emit('curProgress', this.getReaderChapter())
  }

  getVisibleText(): string {
    return this.pager?.getVisibleText() ?? ''
  }

  getCatalog(): readonly TocEntry[] {
    return this.options.getToc?.() ?? []
  }

  getIndex(): PagerIndex | undefined {
    return this.pager?.getIndex()
  }

  async prev(): Promise<void> {
    await this.pager?.prev()
  }

  async next(): Promise<void> {
    await this.pager?.next()
  }

  themeDark(): void {
    applyTheme(document.documentElement, 'dark')
  }

  themeLight(): void {
    applyTheme(document.documentElement, 'light')
  }

  themePaper(): void {
    applyTheme(document.documentElement, 'paper')
  }

  setFontFamily(value: string): void {
    this.setVariable('fontFamily', value)
  }

  setFontSize(value: string): void {
    this.willResize()
    this.setVariable('fontSize', value)
  }

  setFontSpace(value: string): void {
    this.willResize()
    this.setVariable('fontSpace', value)
  }

  setParagraphSpace(value: string, lineHeight?: string): void {
    this.willResize()
    this.setVariable('paragraphSpace', value)
    if (lineHeight) this.setVariable('lineHeight', lineHeight)
  }

  setPageSpace(value: string): void {
    this.willResize()
    this.setVariable('pageSpace', value)
  }

  private setVariable(name: keyof typeof STYLE_VARIABLES, value: string): void {
    document.documentElement.style.setProperty(STYLE_VARIABLES[name], value)
  }

  fontSizeUp(): number {
    return this.stepFontSize(FONT_SIZES.step)
  }

  fontSizeDown(): number {
    return this.stepFontSize(-FONT_SIZES.step)
  }

  private stepFontSize(step: number): number {
    const size = Number((this.options.font_size + step).toFixed(1))
    this.options.font_size = Math.min(FONT_SIZES.most, Math.max(FONT_SIZES.least, size))
    this.setVariable('fontSize', `${this.options.font_size}rem`)
    this.resize()
    return this.options.font_size
  }

  /** Pages laid out for another size or style are covered and dropped at once. */
  willResize(): void {
    if (this.isScroll) return
    this.emit('loadingstart', '')
    this.pager?.cleanList()
    this.pager?.cleanCache()
  }

  resize(): void {
    this.willResize()
    clearTimeout(this.relayout)
    // a column that scrolls is laid out by the browser, and only has to find its place again
    this.relayout = setTimeout(() => void this.pager?.resize(), this.isScroll ? 0 : RELAYOUT_MS)
  }

  resetRenderer(callback?: () => void): void {
    clearTimeout(this.relayout)
    this.releaseInput?.()
    this.pager?.takeDown()
    this.container?.remove()
    clearStyle(document.documentElement)
    if (callback) setTimeout(callback)
  }
}

function element(className: string): HTMLElement {
  const made = document.createElement('div')
  made.className = className
  return made
}
