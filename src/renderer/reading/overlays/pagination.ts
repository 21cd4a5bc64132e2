import type { ChapterRenderer } from '../chapter_renderer.ts'
import { glyphButton } from '../glyph.ts'
import { made } from './overlay.ts'

/** So near an end of the bar, the end is meant. */
const SNAP_PX = 5

/** The footer with the book's progress, and the buttons beside the text. Both belong to the page modes. */
export class Pagination {
  private readonly renderer: ChapterRenderer
  private readonly footer: HTMLElement
  private readonly buttons: HTMLElement
  private readonly pageCount = made('span', 'chapter-renderer-footer_count')
  private readonly chapterCount = made('span', 'p-page_count')
  private readonly percentText = made('span', 'p-progress_text')
  private readonly bar = made('div', 'progress-bar')
  private readonly track = made('div', 'progress', this.bar)
  private readonly trackHolder = made('div', 'p-progress', this.track)
  private readonly prevPage = glyphButton('chevron-left', '上一页', 'is-large pagination-prev')
  private readonly nextPage = glyphButton('chevron-right', '下一页', 'is-large pagination-next')
  private readonly prevChapter = glyphButton('chevron-left', '上一章', 'p-prev')
  private readonly nextChapter = glyphButton('chevron-right', '下一章', 'p-next')
  /** False after the user has moved the bar: the next "pagechange" then leaves it there. */
  private isInitPage = true
  private progressNumber = 0

  constructor(renderer: ChapterRenderer) {
    this.renderer = renderer
    const dot = made('span', 'p-progress_dot', '·')
    const parts = [this.prevChapter, this.trackHolder, this.percentText, dot, this.chapterCount, this.nextChapter]
    this.footer = made(
      'footer',
      'chapter-renderer-footer',
      this.pageCount,
      made('div', 'chapter-renderer-progress', ...parts),
    )
    this.buttons = made('div', 'chapter-renderer-pagination', this.prevPage, this.nextPage)
    renderer.container?.append(this.footer, this.buttons)
    const { footer, pagination } = renderer.options.readerStyle
    this.footer.classList.toggle('is-active', footer === '1' && !renderer.isScroll)
    this.buttons.classList.toggle('is-active', pagination === '1' && !renderer.isScroll)
    renderer.on('pagechange', (page) => this.setPageCount(page))
    this.wire()
  }

  private wire(): void {
    const { renderer } = this
    const actions: [HTMLElement, () => Promise<void>][] = [
      [this.prevPage, () => renderer.prev()],
      [this.nextPage, () => renderer.next()],
      [this.prevChapter, () => renderer.gotoChapterByIndex(this.chapter() - 1)],
      [this.nextChapter, () => renderer.gotoChapterByIndex(this.chapter() + 1)],
    ]
    for (const [button, act] of actions)
      button.addEventListener('click', (event) => {
        event.stopPropagation()
        void act()
      })
    // one way for clicks and drags: the bar follows the pointer until it is released
    this.trackHolder.addEventListener('pointerdown', (event) => {
      if (event.button !== 0) return
      event.preventDefault()
      this.trackHolder.setPointerCapture(event.pointerId)
      this.follow(event)
      const follow = (moved: PointerEvent) => this.follow(moved)
      this.trackHolder.addEventListener('pointermove', follow)
      this.trackHolder.addEventListener(
        'lostpointercapture',
        () => {
          this.trackHolder.removeEventListener('pointermove', follow)
          this.isInitPage = false
          void renderer.gotoProgress(this.progressNumber)
        },
        { once: true },
      )
    })
  }

  private follow({ clientX }: PointerEvent): void {
    const { left, width } = this.track.getBoundingClientRect()
    const x = clientX - left
    const covered = x <= SNAP_PX ? 0 : x >= width - SNAP_PX ? width : x
    this.showProgress(width ? (covered / width) * 100 : 0)
  }

  private showProgress(percent: number): void {
    this.progressNumber = Number(percent.toFixed(1))
    this.percentText.textContent = `${this.progressNumber}%`
    this.bar.style.width = `${this.progressNumber}%`
  }

  private chapter(): number {
    return this.renderer.getIndex()?.index ?? 0
  }

  setPageCount({ curIndex, totalSize }: { curIndex: number; totalSize: number }): void {
    const { total, use_auto_page_size: isWholeBook } = this.renderer.options
    const place = this.renderer.getIndex()
    const [chapter, page, pages] = [place?.index ?? 0, place?.pageIndex ?? 0, place?.pageCount ?? 0]
    this.pageCount.textContent = `${curIndex + 1}/${totalSize}`
    this.chapterCount.textContent = `${chapter + 1}/${total}`
    if (this.isInitPage)
      this.showProgress(isWholeBook ? (curIndex / totalSize) * 100 : this.renderer.getReaderChapter().progress)
    this.isInitPage = true

    const [isFirstChapter, isLastChapter] = [chapter <= 0, chapter >= total - 1]
    setDisabled(this.prevChapter, isFirstChapter)
    setDisabled(this.nextChapter, isLastChapter)
    setDisabled(this.prevPage, isFirstChapter && page <= 0)
    setDisabled(this.nextPage, isLastChapter && page >= pages - 1)
  }

  getPageCount(): number {
    return this.progressNumber
  }

  showFooter(): void {
    this.footer.classList.add('is-active')
  }

  hideFooter(): void {
    this.footer.classList.remove('is-active')
  }

  toggleFooter(): void {
    this.footer.classList.toggle('is-active')
  }

  showPagination(): void {
    this.buttons.classList.add('is-active')
  }

  hidePagination(): void {
    this.buttons.classList.remove('is-active')
  }
}

function setDisabled(button: HTMLButtonElement, isDisabled: boolean): void {
  button.disabled = isDisabled
  button.classList.toggle('disable', isDisabled)
}
