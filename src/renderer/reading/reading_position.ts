/** From the place shown to the percent of the whole book, and back. */
import type { PagerIndex, RendererOptions } from './types.ts'

/** A computed percent must not fall just short of a page's border. */
const NUDGE = 0.00001

export interface BookPlace {
  readonly index: number
  readonly page?: number
  readonly percent?: number
}

/** Percent of the book that is read. */
export function bookProgress(place: PagerIndex, options: RendererOptions): number {
  const { index, pageIndex, pageCount } = place
  const isScroll = pageCount === undefined
  // none on the first page, all on the last
  const pagesRead = pageIndex <= 0 ? 0 : pageIndex + 1
  // also where the last chapter is a single page
  const isEnd = index === options.total - 1 && pageIndex + 1 === pageCount
  const part = isScroll ? pageIndex : isEnd ? 1 : pageCount ? pagesRead / pageCount : 0
  if (options.progress_by_word_count) {
    const book = options.obj?.object
    if (!book) return 0
    const start = book.getIndexProgress(index)
    return 100 * (start + part * (book.getIndexProgress(index + 1) - start))
  }
  const total = isScroll ? (options.getTotalSize?.() ?? 0) : options.total
  return total ? Math.min(100, (100 * (index + part)) / total) : 0
}

/** Where a percent of the book lies; undefined in a book that cannot say. */
export function placeAtProgress(percent: number, options: RendererOptions): BookPlace | undefined {
  if (options.progress_by_word_count) return placeByWords(percent, options)
  if (options.use_auto_page_size && options.getTotalSize) return placeByPages(percent, options)
  const { total } = options
  const index = Math.min(total - 1, Math.floor((total * percent) / 100))
  if (!(index >= 0)) return undefined
  return { index, percent: percent * total - 100 * index + NUDGE }
}

function placeByWords(percent: number, { obj }: RendererOptions): BookPlace | undefined {
  const book = obj?.object
  const index = book?.getProgressIndex(percent / 100)
  if (!book || index === undefined || Number.isNaN(index)) return undefined
  if (percent >= 100) return { index, percent: 100 }
  if (percent <= 0) return { index, page: 0 }
  const start = book.getIndexProgress(index)
  return { index, percent: (percent - 100 * start) / (book.getIndexProgress(index + 1) - start) + NUDGE }
}

function placeByPages(percent: number, options: RendererOptions): BookPlace | undefined {
  const target = Math.ceil(((options.getTotalSize?.() ?? Number.NaN) * percent) / 100)
  let sum = 0
  for (let index = 0; index < (options.getChapterSize?.() ?? 0); index++) {
    const pages = options.getChapterPageSize?.(index) ?? 0
    sum += pages
    if (sum >= target) return { index, page: Math.max(0, pages - (sum - target) - 1) }
  }
  return undefined
}
