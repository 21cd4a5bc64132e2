import { endSelection } from '../input.ts'
import { fitTables, treeOf } from './chapter_content.ts'
import { ChapterPager, type Direction, picturesIn, type ShownChapter } from './chapter_pager.ts'

/** Rounding must not push a place that lies on a page's border to the page before. */
const TOLERANCE_PX = 1
/** The lines that stay free above and below the text. */
const FREE_LINES = 3

/** One chapter in columns; paging moves it sideways by a screen. The chapters beside it are laid out in advance. */
abstract class PagedPager extends ChapterPager {
  protected abstract readonly columns: number
  protected screenWitdh = 0
  protected srceenHeight = 0
  protected lineheight = 0
  protected pageHeight = 0
  protected pageIndex = 0
  protected pageCount = 0
  /** From one page's left edge to the next one's. */
  protected pageWitdh = 0
  private _prePage = 0

  init(): void {
    const { list, root } = this.renderer
    const screen = this.renderer.options.scroll_container ?? root
    this.screenWitdh = screen?.clientWidth ?? innerWidth
    this.srceenHeight = screen?.clientHeight ?? innerHeight
    this.lineheight = list ? heightOfLine(list) : 0
    const lines = this.lineheight ? Math.floor(this.srceenHeight / this.lineheight) : 0
    this.pageHeight = Math.max(1, lines - FREE_LINES) * this.lineheight
    list?.style.setProperty('--renderer-picture-height', `${this.pageHeight}px`)
  }

  protected override async openChapter(index: number, page?: number, percent?: number): Promise<void> {
    await this.makeCurrent(index)
    if (page !== undefined) this.gotoPage(page)
    else if (percent !== undefined) this.gotoPage(Math.floor((Math.max(0, this.pageCount - 1) * percent) / 100))
    else this.gotoPage(0)
  }

  protected override async doGotoChapter(index: number): Promise<void> {
    const chapter = await this.loadChapter(index)
    for (const { container } of this.cache.values()) container.classList.add('hidden')
    chapter.container.classList.remove('hidden')
    this.curIndex = index
    this.curDiv = chapter.container
    this.pageIndex = 0
    this.measure(chapter)
    this.loadCache(index)
  }

  /** Lays the chapter out, still hidden, unless it is there already. */
  private async loadChapter(index: number): Promise<ShownChapter> {
    const known = this.cache.get(index)
    if (known) return known
    const chapter = this.build(index, await this.fetchChapter(index))
    chapter.container.classList.add('hidden')
    this.renderer.list?.append(chapter.container)
    this.cache.set(index, chapter)
    this.layOut(chapter)
    await picturesIn(chapter.content)
    return chapter
  }

  /** The neighbours, so that turning into them takes no longer than any turn. Others are dropped. */
  private loadCache(index: number): void {
    for (const [other, { container }] of this.cache) {
      if (Math.abs(other - index) <= 1) continue
      container.remove()
      this.cache.delete(other)
    }
    const isNeeded = (other: number) =>
      other >= 0 && other < this.renderer.options.total && this.curIndex === index && !this.cache.has(other)
    for (const other of [index + 1, index - 1])
      requestIdleCallback(() => {
        if (!isNeeded(other)) return
        this.inTurn(async () => {
          if (isNeeded(other)) await this.loadChapter(other)
        }).catch((error: unknown) => console.error('[reader] a chapter could not be prepared', error))
      })
  }

  /** Whole pixels, so that the columns of a long chapter do not drift away from the pages. */
  private layOut({ container, content }: ShownChapter): void {
    container.style.height = `${this.pageHeight}px`
    content.style.width = ''
    const room = Math.floor(content.getBoundingClientRect().width)
    const gap = Number.parseFloat(getComputedStyle(content).columnGap) || 0
    const width = room - ((room - gap * (this.columns - 1)) % this.columns)
    content.style.width = `${width}px`
    this.pageWitdh = width + gap
    fitTables(content)
  }

  private measure(chapter: ShownChapter): void {
    let count = Math.max(1, Math.ceil(this.extentOf(chapter) / this.pageWitdh))
    // room that the book leaves below its last line can begin a page of its own
    while (count > 1 && !isAnythingShown(chapter.content, (count - 1) * this.pageWitdh)) count--
    this.pageCount = count
  }

  /** A picture that came late has moved the text. */
  private readonly onPicture = (): void => {
    const chapter = this.cache.get(this.curIndex)
    const before = this.pageCount
    if (!chapter) return
    this.measure(chapter)
    if (this.pageCount !== before) this.initPageSize()
  }

  protected override build(...args: Parameters<ChapterPager['build']>): ShownChapter {
    const chapter = super.build(...args)
    chapter.content.shadowRoot?.addEventListener('load', this.onPicture, true)
    return chapter
  }

  override gotoPage(page: number): void {
    const content = this.cache.get(this.curIndex)?.content
    if (!content) return
    endSelection()
    this.pageIndex = Math.min(Math.max(0, page), this.pageCount - 1)
    content.style.transform = `translateX(${-this.pageWitdh * this.pageIndex}px)`
    const direction: Direction = this.pageIndex >= this._prePage ? 'next' : 'prev'
    this._prePage = this.pageIndex
    this.initPageSize()
    this.emitVisibleAnchorChapter(direction)
  }

  override initPageSize(): void {
    if (this.renderer.options.use_auto_page_size) this.renderer.initPagination(this.curIndex, this.pageIndex)
    else this.renderer.initPagination(this.pageIndex, this.pageCount)
  }

  override prev(): Promise<void> {
    return this.move(async () => {
      if (!this.curDiv) return
      if (this.pageIndex > 0) this.gotoPage(this.pageIndex - 1)
      else if (this.curIndex === 0) return void this.renderer.emit('pagestart', '')
      else {
        await this.makeCurrent(this.curIndex - 1)
        this._prePage = this.pageCount
        this.gotoPage(this.pageCount - 1)
      }
      this.renderer.hasMoved = true
    })
  }

  override next(): Promise<void> {
    return this.move(async () => {
      if (!this.curDiv) return
      if (this.pageIndex < this.pageCount - 1) this.gotoPage(this.pageIndex + 1)
      else if (this.curIndex >= this.renderer.options.total - 1) return void this.renderer.emit('pageend', '')
      else {
        await this.makeCurrent(this.curIndex + 1)
        this._prePage = 0
        this.gotoPage(0)
      }
      this.renderer.hasMoved = true
    })
  }

  /** The page's number stays, as far as the chapter has so many pages. */
  override resize(): Promise<void> {
    return this.move(async () => {
      this.renderer.emit('winresize', '')
      const page = this.pageIndex
      this.cleanList()
      this.cleanCache()
      this.init()
      if (!this.inited) return
      await this.doGotoChapter(this.curIndex)
      this.gotoPage(page)
      const { options } = this.renderer
      options.index = this.getIndex().catalogIndex
      options.percent = this.getPercent()
      this.renderer.emit('loadingfinish', this.curIndex)
    })
  }

  override cleanList(): void {
    for (const { container } of this.cache.values()) container.remove()
    this.curDiv = undefined
  }

  /** Counts the pages of every chapter, for page numbers over the whole book. */
  protected override async doInitTotalSize(): Promise<void> {
    const { options, list } = this.renderer
    const temp = document.createElement('div')
    temp.className = 'chapter-renderer-list temp_chapter-renderer-list'
    this.renderer.temp_list = temp
    list?.after(temp)
    for (let index = 0; index < options.total; index++) {
      const chapter = this.build(index, await options.getChapter?.(index))
      temp.append(chapter.container)
      this.layOut(chapter)
      await picturesIn(chapter.content)
      options.setChapterPageSize?.(index, Math.ceil(this.extentOf(chapter) / this.pageWitdh))
      chapter.container.remove()
    }
    temp.remove()
    this.renderer.temp_list = undefined
    this.renderer.emit('initPage', true)
  }

  /** The edge of its column: everything that begins on a page begins with the page, or with its second column. */
  protected override startOf(element: Element): number {
    const root = element.getRootNode()
    const content = root instanceof ShadowRoot ? root.host : element.closest('section')
    if (!content) return 0
    const start = firstShown(treeOf(content), element)
    const left = start.getBoundingClientRect().left - content.getBoundingClientRect().left
    const column = this.pageWitdh / this.columns
    return Math.max(0, Math.floor((left + TOLERANCE_PX) / column) * column)
  }

  protected override extent(index: number): number {
    const chapter = this.cache.get(index)
    return chapter ? this.pageWitdh * Math.ceil(this.extentOf(chapter) / this.pageWitdh) : 0
  }

  private extentOf({ content }: ShownChapter): number {
    return content.scrollWidth
  }

  protected override view() {
    const start = this.pageIndex * this.pageWitdh
    return { index: this.curIndex, start, end: start + this.pageWitdh }
  }

  protected override showOffset(offset: number): void {
    this.gotoPage(Math.floor((offset + TOLERANCE_PX) / this.pageWitdh))
  }

  protected override chapterPercent(): number {
    return this.pageCount ? ((this.pageIndex + 1) / this.pageCount) * 100 : 0
  }

  protected override pageParts() {
    return { pageIndex: this.pageIndex, pageCount: this.pageCount }
  }
}

const isShown = (node: Node): boolean =>
  node instanceof Element ? node.matches('img, svg, image, video, math') : !!node.textContent?.trim()

/** The first words or picture from an element on, which itself may stand at the foot of the column before. */
function firstShown(tree: Node, element: Element): Range {
  const range = document.createRange()
  const nodes = document.createTreeWalker(tree, NodeFilter.SHOW_ELEMENT | NodeFilter.SHOW_TEXT)
  for (let node: Node | null = (nodes.currentNode = element); node; node = nodes.nextNode()) {
    range.selectNode(node)
    if (isShown(node) && range.getClientRects().length) return range
  }
  range.selectNode(element)
  return range
}

/** Whether words or pictures stand to the right of the offset. */
function isAnythingShown(content: HTMLElement, offset: number): boolean {
  const edge = content.getBoundingClientRect().left + offset + TOLERANCE_PX
  const nodes = document.createTreeWalker(treeOf(content), NodeFilter.SHOW_ELEMENT | NodeFilter.SHOW_TEXT)
  while (nodes.lastChild()) continue
  const range = document.createRange()
  for (let node: Node | null = nodes.currentNode; node; node = nodes.previousNode()) {
    if (!isShown(node)) continue
    range.selectNode(node)
    if (range.getBoundingClientRect().right > edge) return true
  }
  return false
}

function heightOfLine(list: HTMLElement): number {
  const probe = document.createElement('div')
  probe.className = 'chapter-renderer-content'
  probe.style.cssText = 'position: absolute; visibility: hidden; width: auto; height: auto; padding: 0'
  probe.textContent = '\u00A0'
  list.append(probe)
  const { height } = probe.getBoundingClientRect()
  probe.remove()
  return height
}

export class SinglePager extends PagedPager {
  override readonly mode: string = 'single'
  protected override readonly columns = 1
}

export class DoublePager extends PagedPager {
  override readonly mode: string = 'double'
  protected override readonly columns = 2
}

export class HtmlSinglePager extends SinglePager {
  override readonly mode = 'html_single'
  override readonly isHtml = true
}

export class HtmlDoublePager extends DoublePager {
  override readonly mode = 'html_double'
  override readonly isHtml = true
}
