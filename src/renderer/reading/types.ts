export const ReaderPageMode = {
  SCROLL: 0,
  SINGLE: 1,
  DOUBLE: 2,
  HTML_SCROLL: 3,
  HTML_SINGLE: 4,
  HTML_DOUBLE: 5,
} as const
export type ReaderPageMode = (typeof ReaderPageMode)[keyof typeof ReaderPageMode]

export type ReaderTheme = 'light' | 'paper' | 'dark'

/** What the reader has chosen, as the settings write it: numbers as text, switches as "1" and "0". */
export interface ReaderStyle {
  fontFamily?: string
  pageMode?: number
  theme?: string
  fontSize?: string
  /** Parts of the font size, "0" to "1". */
  fontSpace?: string
  paragraphSpace?: string
  /** "0" narrow, "1" middle, "2" wide. */
  pageSpace?: string
  pagination?: string
  footer?: string
  /** The page mode cannot be chosen. */
  hideMode?: boolean
}

export interface Chapter {
  readonly index: number
  readonly title: string
  /** Plain lines, or the HTML of a body. */
  readonly content: string
  /** The chapter document's own style sheets; they name nothing outside the book. */
  readonly styles?: readonly string[]
}

export interface TocEntry {
  /** The chapter's index. */
  readonly index: number
  readonly title: string
  readonly href: string
  /** How deep it lies in the catalogue, from 0. */
  readonly level?: number
  readonly isLock?: boolean
}

/** A bookmark or a marked passage. */
export interface ReaderNote {
  readonly id: string
  readonly index: number
  readonly type: string
  readonly content: string
  /** Where the passage begins in the chapter's text without white space. */
  readonly offset: number
}

export interface ReaderPosition {
  /** The catalogue position in books whose catalogue leads into chapters, else the chapter's index. */
  readonly index: number
  /** Percent of the catalogue entry or chapter. */
  readonly percent: number
  /** Percent of the whole book. */
  readonly progress: number
  /** The place within the chapter, where no catalogue entry of that chapter comes before it. */
  readonly unlisted?: UnlistedPlace
}

export interface UnlistedPlace {
  readonly index: number
  readonly percent: number
}

export interface PagerIndex {
  readonly index: number
  readonly total: number
  /** The page within the chapter; where the chapter scrolls, its part read from 0 to 1. */
  readonly pageIndex: number
  readonly pageCount?: number
  readonly wordCount: number
  readonly catalogIndex: number
  readonly catalogTotal: number
}

/** The book as a whole, from its plugin. Fractions go from 0 to 1 and count words. */
export interface BookObject {
  getUseSubChapter(): boolean
  getProgressIndex(fraction: number): number
  getIndexProgress(index: number): number
}

/** Where a plugin finds the book's files, by their paths within it; a text book has the one file "". */
export interface BookFiles {
  /** Fails when there is no such file. */
  read(path: string): Promise<ArrayBuffer>
  /** The address under which the page may show the file. */
  address(path: string): string
}

export interface RendererOptions {
  index: number
  total: number
  percent?: number | undefined
  /** In place of `index` and `percent`. */
  unlisted?: UnlistedPlace | undefined
  font_size: number
  readerStyle: ReaderStyle
  fontFamilys: readonly string[]
  plugins?: readonly string[]
  obj?: { readonly root_path: string; readonly files: BookFiles; object?: BookObject }
  scroll_container?: HTMLElement
  isMobiBook?: boolean
  notes?: readonly ReaderNote[]
  progress_by_word_count?: boolean
  use_auto_page_size?: boolean
  getChapter?: (index: number) => Promise<Chapter | undefined>
  getToc?: () => readonly TocEntry[]
  /** `catalogIndex` is -1 where the table of contents has no entry for it. */
  getChapterHrefIndex?: (target: string) => { index: number; catalogIndex: number }
  getWordCount?: (index: number) => number
  getCover?: () => string
  getTotalSize?: (index?: number) => number
  getChapterSize?: () => number
  getChapterPageSize?: (index: number) => number
  setChapterPageSize?: (index: number, pages: number) => void
}

/** What the renderer announces. Events of its container come under their own names (`RELAYED_EVENTS`). */
export interface RendererEvents extends Record<string, unknown[]> {
  loadingstart: ['']
  initPage: [true]
  loadingfinish: [index: number, chapter?: HTMLElement]
  aftergotochapter: [index: number]
  pagechange: [{ curIndex: number; totalSize: number }]
  curProgress: [ReaderPosition]
  winresize: ['']
  pagestart: ['']
  pageend: ['']
  overChapter: [true]
  showcatalog: []
  hidecatalog: []
  showsidebar: []
  hidesidebar: []
  pageMode: [0 | 1 | 2]
  theme: [ReaderTheme]
  fontFamily: [string]
  fontSize: [string]
  fontSpace: [string]
  paragraphSpace: [string]
  pageSpace: [string]
  pagination: [string]
  footer: [string]
  reRenderer: ['']
  /** The book cannot be read. */
  bookfailed: [error: unknown]
  /** A chapter that the reader wants cannot be had; what is shown stays. */
  chapterfailed: [error: unknown]
  resize: [Event]
  scroll: [Event]
}
