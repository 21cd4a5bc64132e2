import type { ChapterRenderer } from '../chapter_renderer.ts'
import type { Chapter, PagerIndex, TocEntry } from '../types.ts'
import { fillHtml, fillText, treeOf } from './chapter_content.ts'
import { markNotes } from './note_marks.ts'

export interface ShownChapter {
  readonly container: HTMLElement
  readonly content: HTMLElement
}

export type Direction = 'next' | 'prev'

/** A catalogue entry that begins in the chapter, and where: in pixels along the direction of reading. */
interface EntryPlace {
  readonly position: number
  readonly offset: number
}

/** Unfinished pictures change the layout; a slow one must not hold up the chapter. */
const PICTURES_WAIT_MS = 1000

/** Lays the chapters out for one page mode, moves through them, and knows the place that is shown. */
export abstract class ChapterPager {
  protected readonly renderer: ChapterRenderer
  protected readonly cache = new Map<number, ShownChapter>()
  protected curIndex = 0
  protected curDiv: HTMLElement | undefined
  protected inited = false
  /** The entry that the catalogue marks, in books whose entries lead into chapters; -1 until it is known. */
  protected catalogIndex = -1
  protected useSubChapter = false
  private running: Promise<unknown> = Promise.resolve()
  private isGone = false

  constructor(renderer: ChapterRenderer) {
    this.renderer = renderer
  }

  /** The class of its chapters' elements. */
  abstract readonly mode: string
  readonly isHtml: boolean = false

  abstract init(): void
  abstract gotoPage(place: number): void
  abstract prev(): Promise<void>
  abstract next(): Promise<void>
  abstract initPageSize(): void
  abstract resize(): Promise<void>
  abstract cleanList(): void

  /** Opens the chapter with the place as it was asked for: a page, a percent, or its start. */
  protected abstract openChapter(index: number, page?: number, percent?: number): Promise<void>
  /** Makes the chapter the current one, and lays it out. */
  protected abstract doGotoChapter(index: number): Promise<void>
  /** Where the element begins in its chapter. */
  protected abstract startOf(element: Element): number
  /** How far the chapter goes. */
  protected abstract extent(index: number): number
  /** Where the part that is shown begins and ends in its chapter. */
  protected abstract view(): { readonly index: number; readonly start: number; readonly end: number }
  /** `isTarget` when the reader followed a link there. */
  protected abstract showOffset(offset: number, isTarget: boolean): void
  /** Percent of the chapter that is read. */
  protected abstract chapterPercent(): number
  protected abstract pageParts(): Pick<PagerIndex, 'pageIndex' | 'pageCount'>

  async initTotalSize(): Promise<void> {
    const { options } = this.renderer
    this.useSubChapter = options.obj?.object?.getUseSubChapter() ?? false
    if (options.use_auto_page_size) await this.doInitTotalSize()
    else this.renderer.emit('initPage', true)
  }

  /** Before the book is shown: nothing to measure, unless the mode has pages. */
  protected async doInitTotalSize(): Promise<void> {
    this.renderer.emit('initPage', true)
  }

  /** Opens a position of the catalogue, or a chapter in books whose catalogue names whole chapters. */
  gotoChapterAnchor(index: number, page?: number, percent?: number): Promise<void> {
    const { total, getChapterHrefIndex } = this.renderer.options
    if (!this.useSubChapter) return this.gotoChapter(Math.min(index, total - 1), page, percent)
    const toc = this.toc()
    const entry = toc[Math.min(index, toc.length - 1)]
    const chapter = entry && getChapterHrefIndex?.(entry.href).index
    if (!entry || chapter === undefined) return this.gotoChapter(0, page, percent)
    if (chapter < total) return this.gotoChapterHref(entry.href, percent ?? 0)
    this.renderer.emit('overChapter', true)
    return this.gotoChapter(total - 1, undefined, 100)
  }

  gotoChapter(index: number, page?: number, percent?: number): Promise<void> {
    if (!(index >= 0 && index < this.renderer.options.total)) return Promise.resolve()
    return this.move(async () => {
      await this.openChapter(index, page, percent)
      this.renderer.emit('loadingfinish', index, this.curDiv)
    })
  }

  /** Follows a link inside the book. With a percent it goes that far into the catalogue entry which begins there. */
  gotoChapterHref(href: string, percent?: number): Promise<void> {
    const { total, getChapterHrefIndex } = this.renderer.options
    const target = getChapterHrefIndex?.(href)
    // a chapter that was bought on the notebook is in the catalogue alone
    if (target && target.index >= total && target.catalogIndex >= 0) this.renderer.emit('overChapter', true)
    if (!this.isHtml || !target || !(target.index >= 0 && target.index < total)) return Promise.resolve()
    return this.move(async () => {
      await this.makeCurrent(target.index)
      const element = this.find(fragmentOf(href), target.index)
      let offset = element ? this.startOf(element) : 0
      if (percent !== undefined && target.catalogIndex >= 0)
        offset += (Math.max(offset, this.endOfEntry(target.catalogIndex)) - offset) * (percent / 100)
      this.showOffset(offset, percent === undefined)
      if (element && percent === undefined) focusTarget(element)
      if (target.catalogIndex >= 0) this.markEntry(target.catalogIndex)
      this.renderer.emit('loadingfinish', target.index, this.curDiv)
    })
  }

  gotoMark(index: number, id: string): Promise<void> {
    return this.move(async () => {
      await this.makeCurrent(index)
      const element = this.find(id, index)
      if (element) this.showOffset(this.startOf(element), true)
    })
  }

  getIndex(): PagerIndex {
    const { index } = this.view()
    const { total, getWordCount } = this.renderer.options
    return {
      index,
      total,
      ...this.pageParts(),
      wordCount: getWordCount?.(index) ?? 0,
      catalogIndex: this.useSubChapter ? this.entryInView().position : index,
      catalogTotal: this.toc().length,
    }
  }

  /** Percent of the catalogue entry, in books whose entries lead into chapters; else of the chapter. */
  getPercent(): number {
    if (!this.useSubChapter) return this.chapterPercent()
    const { position, offset } = this.entryInView()
    if (offset === undefined) return this.unlistedPlace()?.isBehind ? 100 : 0
    const length = this.endOfEntry(position) - offset
    return length > 0 ? Math.min(100, Math.max(0, ((this.view().start - offset) / length) * 100)) : 0
  }

  /** The place within the chapter, where no catalogue entry of the chapter comes before it. */
  unlistedPlace(): { index: number; percent: number; isBehind: boolean } | undefined {
    if (!this.useSubChapter || this.entryInView().offset !== undefined) return undefined
    const { index } = this.view()
    return { index, percent: this.chapterPercent(), isBehind: this.toc().some((entry) => entry.index < index) }
  }

  /** The text that the window shows of the current chapter, or of the element. */
  getVisibleText(root?: HTMLElement): string {
    const content = this.cache.get(this.curIndex)?.content
    const tree = root ?? (content && treeOf(content))
    if (!tree) return ''
    const walker = document.createTreeWalker(tree, NodeFilter.SHOW_TEXT)
    const pieces: string[] = []
    for (let node = walker.nextNode(); node; node = walker.nextNode()) {
      const parent = node.parentElement
      if (parent && !EXCLUDED_NODES.has(parent.nodeName.toUpperCase()) && isVisible(parent))
        pieces.push(node.nodeValue?.trim() ?? '')
    }
    return pieces.join('').trim()
  }

  cleanCache(): void {
    this.cache.clear()
  }

  /** What is still on its way comes to nothing. */
  takeDown(): void {
    this.isGone = true
    this.cleanList()
    this.cleanCache()
  }

  /** One movement after the other: keys may come faster than chapters. */
  protected inTurn(work: () => Promise<void>): Promise<void> {
    const turn = this.running.then(() => (this.isGone ? undefined : work()))
    this.running = turn.catch(() => undefined) // the caller hears of it
    return turn
  }

  /** The same for what the reader asks for. Its failure is announced: the place stays as it is. */
  protected async move(work: () => Promise<void>): Promise<void> {
    try {
      await this.inTurn(work)
    } catch (error) {
      if (!this.isGone) this.renderer.emit('chapterfailed', error)
    }
  }

  protected async makeCurrent(index: number): Promise<void> {
    if (this.inited && index === this.curIndex && this.curDiv) return
    await this.doGotoChapter(index)
    this.inited = true
  }

  protected async fetchChapter(index: number): Promise<Chapter | undefined> {
    const { getChapter, notes = [] } = this.renderer.options
    const chapter = await getChapter?.(index)
    return chapter && markNotes(chapter, notes)
  }

  /** The chapter's element, which is not in the page yet. */
  protected build(index: number, chapter: Chapter | undefined): ShownChapter {
    const container = document.createElement('article')
    container.className = `chapter-renderer-chapter ${this.mode}`
    container.id = `chapter-${index}`
    const content = document.createElement('section')
    content.className = 'chapter-renderer-content'
    container.append(content)
    const files = this.renderer.options.obj?.files
    const options = {
      bookAddress: files?.address('') ?? '',
      onLink: (target: string) => {
        this.renderer.hasMoved = true
        void this.gotoChapterHref(target)
      },
    }
    if (chapter && this.isHtml) fillHtml(content, chapter, options)
    else if (chapter) fillText(content, chapter)
    content.classList.toggle('is-foreign', !!chapter && !/\p{Script=Han}/u.test(chapter.content))
    return { container, content }
  }

  protected toc(): readonly TocEntry[] {
    return this.renderer.options.getToc?.() ?? []
  }

  /** Marks the entry in view, and tells the catalogue: the last that is visible on the way forward, else the first. */
  protected emitVisibleAnchorChapter(direction: Direction): void {
    if (!this.useSubChapter) return void this.renderer.emit('aftergotochapter', this.curIndex)
    const { start, end } = this.view()
    const visible = this.entriesHere().filter(({ offset }) => offset >= start && offset < end)
    const entry = direction === 'next' ? visible.at(-1) : visible[0]
    this.markEntry((entry ?? this.entryInView()).position)
  }

  private markEntry(position: number): void {
    this.catalogIndex = position
    this.renderer.emit('aftergotochapter', position)
  }

  /** The entry to which the beginning of the view belongs; without `offset` it begins in an earlier chapter. */
  private entryInView(): { position: number; offset?: number } {
    const { index, start } = this.view()
    const here = this.entriesHere().findLast(({ offset }) => offset <= start + 1)
    return (
      here ?? {
        position: Math.max(
          0,
          this.toc().findLastIndex((entry) => entry.index < index),
        ),
      }
    )
  }

  private entriesHere(): EntryPlace[] {
    const { index } = this.view()
    return this.toc().flatMap((entry, position) => {
      if (entry.index !== index) return []
      const offset = this.offsetOfEntry(entry)
      return offset === undefined ? [] : [{ position, offset }]
    })
  }

  private endOfEntry(position: number): number {
    const [entry, next] = [this.toc()[position], this.toc()[position + 1]]
    const isSameChapter = next && next.index === entry?.index
    return (isSameChapter ? this.offsetOfEntry(next) : undefined) ?? this.extent(entry?.index ?? this.curIndex)
  }

  private offsetOfEntry({ index, href }: TocEntry): number | undefined {
    const id = fragmentOf(href)
    if (!id) return 0
    const element = this.find(id, index)
    return element && this.startOf(element)
  }

  private find(id: string, index: number): Element | undefined {
    const content = this.cache.get(index)?.content
    if (!id || !content) return undefined
    const name = CSS.escape(id)
    const tree = treeOf(content)
    return tree.querySelector(`#${name}`) ?? tree.querySelector(`a[name="${name}"]`) ?? undefined
  }
}

const EXCLUDED_NODES = new Set(['TITLE', 'SCRIPT', 'STYLE', 'META', 'HEAD', 'BR'])

export function fragmentOf(href: string): string {
  const at = href.indexOf('#')
  return at < 0 ? '' : decodeURIComponentSafely(href.slice(at + 1))
}

function decodeURIComponentSafely(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text // a stray per cent sign
  }
}

/** Settled when the pictures have their size. */
export async function picturesIn(content: HTMLElement): Promise<void> {
  const waiting = [...treeOf(content).querySelectorAll('img')].filter((picture) => !picture.complete)
  if (!waiting.length) return
  const loaded = waiting.map(
    (picture) =>
      new Promise<void>((resolve) => {
        for (const event of ['load', 'error']) picture.addEventListener(event, () => resolve(), { once: true })
      }),
  )
  await Promise.race([Promise.all(loaded), new Promise((resolve) => setTimeout(resolve, PICTURES_WAIT_MS))])
}

function focusTarget(element: Element): void {
  if (!(element instanceof HTMLElement)) return
  if (!element.hasAttribute('tabindex')) element.tabIndex = -1
  element.focus({ preventScroll: true })
}

function isVisible(element: Element): boolean {
  const { left, right, top, bottom } = element.getBoundingClientRect()
  return right > 0 && bottom > 0 && left < innerWidth && top < innerHeight
}
