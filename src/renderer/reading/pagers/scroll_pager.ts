import { endSelection } from '../input.ts'
import type { Chapter } from '../types.ts'
import { fitTables } from './chapter_content.ts'
import { ChapterPager, type Direction, picturesIn } from './chapter_pager.ts'

/** A link's target stands a little below the upper edge. */
const TARGET_MARGIN_PX = 32
/** How near the book's end counts as read to the end. */
const NEAR_END_PX = 100
/** So many screens of text are there before the reader scrolls to them. */
const SCREENS_AHEAD = 2
/** Chapters on each side of the one in view; others are dropped. */
const KEPT_CHAPTERS = 5

/** The chapters one below the other, in one column that scrolls. */
export class ScrollPager extends ChapterPager {
  override readonly mode: string = 'scroll'
  protected screenWitdh = 0
  protected srceenHeight = 0
  protected offsetTopPercent = 0
  private prevScrollTop = 0
  private noscorllEvent = false
  /** What stood at the upper edge, so that a new layout can bring it back there. */
  private anchor: { element: Element; part: number } | undefined
  private isFilling = false

  init(): void {
    this.screenWitdh = this.scroller.clientWidth
    this.srceenHeight = this.scroller.clientHeight
    this.renderer.on('scroll', () => this.onScroll())
  }

  private get scroller(): HTMLElement {
    const { options, root } = this.renderer
    return options.scroll_container ?? root ?? document.documentElement
  }

  protected override async openChapter(index: number, page?: number, percent?: number): Promise<void> {
    await this.makeCurrent(index)
    this.gotoPage(page === 0 ? 0 : (percent ?? 0))
  }

  protected override async doGotoChapter(index: number): Promise<void> {
    if (!this.cache.has(index)) {
      // what is shown stays when the chapter cannot be had
      const chapter = await this.fetchChapter(index)
      this.noscorllEvent = true
      this.cleanList()
      this.cleanCache()
      await this.insertChapter(index, chapter)
      this.noscorllEvent = false
    }
    await this.loadScreenBehind(index)
    this.curIndex = index
    this.curDiv = this.cache.get(index)?.container
    this.scrollTo(this.topOf(index))
  }

  /** So that also the chapter's last line can stand at the upper edge. Without it the chapter can be read all the same. */
  private async loadScreenBehind(index: number): Promise<void> {
    const { total } = this.renderer.options
    let room = this.scroller.clientHeight
    try {
      for (let next = index + 1; next < total && room > 0; next++) {
        if (!this.cache.has(next)) await this.loadChapter(next)
        room -= this.extent(next)
      }
    } catch (error) {
      this.renderer.emit('chapterfailed', error)
    }
  }

  private async loadChapter(index: number): Promise<void> {
    await this.insertChapter(index, await this.fetchChapter(index))
  }

  private async insertChapter(index: number, fetched: Chapter | undefined): Promise<void> {
    const chapter = this.build(index, fetched)
    const next = [...this.cache.keys()].filter((other) => other > index).toSorted((a, b) => a - b)[0]
    const place = next === undefined ? undefined : this.cache.get(next)?.container
    const before = place?.getBoundingClientRect().top ?? 0
    this.renderer.list?.insertBefore(chapter.container, place ?? null)
    fitTables(chapter.content)
    this.cache.set(index, chapter)
    if (!place) return picturesIn(chapter.content)
    // the browser keeps the text in its place only where it has been scrolled since the last jump
    const moved = place.getBoundingClientRect().top - before
    if (moved) this.scrollTo(this.scroller.scrollTop + moved)
  }

  /** `percent` of the current chapter. */
  override gotoPage(percent: number): void {
    endSelection()
    const before = this.scroller.scrollTop
    const top = this.topOf(this.curIndex) + (this.extent(this.curIndex) * percent) / 100
    this.scrollTo(top)
    this.afterMove(top < before ? 'prev' : 'next')
  }

  protected override showOffset(offset: number, isTarget: boolean): void {
    endSelection()
    const before = this.scroller.scrollTop
    const margin = isTarget && offset > TARGET_MARGIN_PX ? TARGET_MARGIN_PX : 0
    const top = this.topOf(this.curIndex) + offset - margin
    this.scrollTo(top)
    this.afterMove(top < before ? 'prev' : 'next')
  }

  private scrollTo(top: number): void {
    this.scroller.scrollTop = top
    this.prevScrollTop = this.scroller.scrollTop
  }

  private afterMove(direction: Direction): void {
    this.readPlace()
    this.initPageSize()
    this.emitVisibleAnchorChapter(direction)
    this.fill()
  }

  private onScroll(): void {
    if (this.noscorllEvent || !this.cache.size) return
    const { scrollTop } = this.scroller
    if (scrollTop === this.prevScrollTop) return
    const direction = scrollTop > this.prevScrollTop ? 'next' : 'prev'
    this.prevScrollTop = scrollTop
    this.trackChapter(direction)
    this.afterMove(direction)
  }

  /** On the way down a chapter is the current one as soon as it comes into view, on the way up while it is at the top. */
  private trackChapter(direction: Direction): void {
    const { scrollTop, clientHeight } = this.scroller
    const probe = scrollTop + clientHeight * (direction === 'next' ? 0.98 : 0.02)
    this.curIndex = this.chapterAt(probe)
    this.curDiv = this.cache.get(this.curIndex)?.container
  }

  private chapterAt(top: number): number {
    const indexes = [...this.cache.keys()].toSorted((a, b) => a - b)
    return indexes.findLast((index) => this.topOf(index) <= top + 1) ?? indexes[0] ?? this.curIndex
  }

  /** Loads what the reader will soon scroll to, on both sides, without gaps. */
  private fill(): void {
    if (this.isFilling) return
    this.isFilling = true
    this.fillNow()
      .catch((error: unknown) => console.error('[reader] a chapter could not be loaded', error))
      .finally(() => (this.isFilling = false))
  }

  private async fillNow(): Promise<void> {
    for (let index = this.missing(); index !== undefined; index = this.missing()) {
      const { cache } = this
      const generation = cache.values().next().value
      const loaded = this.inTurn(async () => {
        // a jump may have changed what is needed
        if (generation === cache.values().next().value && index !== undefined && !cache.has(index))
          await this.loadChapter(index)
      })
      await loaded
    }
    const { index: shown } = this.view()
    for (const [index, { container }] of this.cache) {
      if (Math.abs(index - shown) <= KEPT_CHAPTERS) continue
      container.remove()
      this.cache.delete(index)
    }
  }

  private missing(): number | undefined {
    const indexes = [...this.cache.keys()]
    if (!indexes.length) return undefined
    const { scrollTop, scrollHeight, clientHeight } = this.scroller
    const ahead = SCREENS_AHEAD * clientHeight
    const [first, last] = [Math.min(...indexes), Math.max(...indexes)]
    const { index } = this.view()
    if (last + 1 < this.renderer.options.total && last - index < KEPT_CHAPTERS)
      if (scrollHeight - scrollTop - clientHeight < ahead) return last + 1
    return first > 0 && index - first < KEPT_CHAPTERS && scrollTop < ahead ? first - 1 : undefined
  }

  /** How far the chapter at the upper edge is read, and what stands there. */
  private readPlace(): void {
    const { index, start } = this.view()
    const length = this.extent(index)
    this.offsetTopPercent = this.isAtEnd() ? 1 : length ? Math.min(1, Math.max(0, start / length)) : 0
    const { left, top, width } = this.scroller.getBoundingClientRect()
    const element = elementAt(left + width / 2, top + 2)
    const box = element?.getBoundingClientRect()
    this.anchor = element && box?.height ? { element, part: (top - box.top) / box.height } : undefined
  }

  private isAtEnd(): boolean {
    const { scrollTop, scrollHeight, clientHeight } = this.scroller
    return this.cache.has(this.renderer.options.total - 1) && scrollHeight - scrollTop - clientHeight < NEAR_END_PX
  }

  override async prev(): Promise<void> {
    console.log('滚动模式不支持翻页')
  }

  override async next(): Promise<void> {
    console.log('滚动模式不支持翻页')
  }

  override initPageSize(): void {
    this.renderer.emitProgress()
  }

  /** The browser lays the text out by itself; the line that was at the upper edge comes back there. */
  override async resize(): Promise<void> {
    endSelection()
    const { anchor, scroller } = this
    for (const { content } of this.cache.values()) fitTables(content)
    if (anchor?.element.isConnected) {
      const box = anchor.element.getBoundingClientRect()
      this.scrollTo(scroller.scrollTop + box.top + anchor.part * box.height - scroller.getBoundingClientRect().top)
    }
    this.fill()
    this.renderer.emit('loadingfinish', this.curIndex)
  }

  override cleanList(): void {
    for (const { container } of this.cache.values()) container.remove()
    this.curDiv = undefined
  }

  private topOf(index: number): number {
    const container = this.cache.get(index)?.container
    if (!container) return 0
    return container.getBoundingClientRect().top - this.scroller.getBoundingClientRect().top + this.scroller.scrollTop
  }

  protected override startOf(element: Element): number {
    const chapter = [...this.cache.values()].find(({ container, content }) =>
      element.getRootNode() === content.shadowRoot ? true : container.contains(element),
    )
    return chapter ? element.getBoundingClientRect().top - chapter.container.getBoundingClientRect().top : 0
  }

  protected override extent(index: number): number {
    return this.cache.get(index)?.container.offsetHeight ?? 0
  }

  protected override view() {
    const { scrollTop, clientHeight } = this.scroller
    const index = this.isAtEnd() ? this.renderer.options.total - 1 : this.chapterAt(scrollTop)
    const start = scrollTop - this.topOf(index)
    return { index, start, end: start + clientHeight }
  }

  protected override chapterPercent(): number {
    return this.offsetTopPercent * 100
  }

  protected override pageParts() {
    return { pageIndex: this.offsetTopPercent }
  }
}

/** The innermost element there, also within a chapter's own tree. */
function elementAt(x: number, y: number): Element | undefined {
  let element = document.elementFromPoint(x, y) ?? undefined
  while (element?.shadowRoot) {
    const inner = element.shadowRoot.elementFromPoint(x, y)
    if (!inner || inner === element) break
    element = inner
  }
  return element
}

export class HtmlScrollPager extends ScrollPager {
  override readonly mode = 'html_scroll'
  override readonly isHtml = true
}
