import type { ChapterRenderer } from '../chapter_renderer.ts'
import type { ReaderNote, TocEntry } from '../types.ts'
import { made, Overlay } from './overlay.ts'

/** Table of contents and bookmarks. */
export class CatalogPanel extends Overlay {
  private defalutIndex: number
  private readonly entries = new Map<number, HTMLElement>()

  constructor(renderer: ChapterRenderer) {
    super(renderer, 'chapter-renderer-catalog')
    this.defalutIndex = renderer.options.index
    renderer.on('aftergotochapter', (index) => this.mark(index))
    renderer.on('showcatalog', () => this.show())
    renderer.on('hidecatalog', () => this.hide())
  }

  override show(): void {
    if (!this.renderer.options.getToc) return
    super.show()
    const entry = this.current()
    entry?.scrollIntoView({ block: 'center' })
    // that may cut the entry at the top
    const list = entry?.parentElement
    const top = list?.getBoundingClientRect().top ?? 0
    const first = [...(list?.children ?? [])].find((one) => one.getBoundingClientRect().bottom > top)
    first?.scrollIntoView()
  }

  protected override build(): void {
    const title = made(
      'div',
      'catalog-title',
      ...this.renderer.getCatalog().map((one, position) => this.entry(one, position)),
    )
    const mark = made('div', 'catalog-mark hide', ...this.bookmarks(this.renderer.options.notes ?? []))
    const tab = made('span', 'current', '目录')
    tab.addEventListener('click', () => {
      title.classList.remove('hide')
      mark.classList.add('hide')
    })
    this.overlay.append(made('nav', 'catalog-container', made('div', 'catalog-head', tab), title, mark))
    this.mark(this.defalutIndex)
  }

  /** The renderer names catalogue positions in books whose entries lead into chapters, chapters in all others. */
  private entry({ index, href, title, level = 0, isLock }: TocEntry, position: number): HTMLElement {
    const number = this.renderer.options.obj?.object?.getUseSubChapter() ? position : index
    const entry = made('div', `catalog-item catalog-${number}`, made('span', '', title))
    entry.title = title
    entry.style.setProperty('--level', String(level))
    entry.classList.toggle('lock', isLock ?? false)
    entry.addEventListener('click', () => {
      this.hide()
      void this.renderer.gotoCatalog(number, href || undefined)
    })
    if (!this.entries.has(number)) this.entries.set(number, entry)
    return entry
  }

  private bookmarks(notes: readonly ReaderNote[]): HTMLElement[] {
    const chapters = Map.groupBy(
      notes.filter(({ type }) => type === 'bookmark'),
      ({ index }) => index,
    )
    return [...chapters].flatMap(([index, marks]) => {
      const chapter = this.renderer.getCatalog().find((entry) => entry.index === index)
      const lines = marks.map(({ id, content }) => {
        const line = made('div', 'catalog-mark-content', content)
        line.addEventListener('click', () => {
          this.hide()
          void this.renderer.gotoMark(index, id)
        })
        return line
      })
      return [made('div', 'catalog-mark-title', chapter?.title ?? ''), ...lines]
    })
  }

  /** Chapters without an entry belong to the one before them. */
  private current(): HTMLElement | undefined {
    const known = [...this.entries.keys()].filter((number) => number <= this.defalutIndex)
    return this.entries.get(Math.max(...known))
  }

  private mark(index: number): void {
    this.defalutIndex = index
    for (const entry of this.entries.values()) entry.classList.remove('active-catalog')
    this.current()?.classList.add('active-catalog')
  }
}
