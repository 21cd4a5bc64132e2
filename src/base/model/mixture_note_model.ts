/** Stored names in the note's `res` by their roles. */
export type FilesByRole = Record<string, string>

/** The content of a note of pages. Fields that only the notebook reads are kept as they are. */
export interface MixtureNoteContent {
  bgMode: number
  /** "audio.opus": the recording; "audio.json": its transcript with the minutes. */
  audioSrc: FilesByRole
  noteId: number
  updateTime: number
  /** The device whose measures the pages have. */
  source: string
  editWidth: number
  version: number
  path: string
  pages: MixturePage[]
  createTime: number
  pageIndex: number
  sourceWidth: number
  noteSrc: FilesByRole
}

export interface MixturePage {
  bgMode: number
  /** Tiles of handwriting, and what was recognised on them. */
  hwSrc: FilesByRole
  /** "page.bin": the text; "thumbnail.jpeg": the page's picture. */
  src: FilesByRole
  pageState: number
  ocrState: number
  /** The place in the note's list of pages. */
  index: number
  noteId: number
  recordSignList: unknown[]
  updateTime: number
  /** Pictures by the names that the page's text gives them. */
  attachmentSrc: FilesByRole
  path: string
  nimbleInfoList: unknown[]
  createTime: number
  pwBottomEventY: number
  name: string
  /** Unique within the note. */
  id: number
  hwCount: number
}

/** Before the text of a page: who has written it, and when. */
export const PAGE_HEADER = /^---\n.*?\n---\n/s

/** How many tiles of handwriting a page has at least, one below the other. */
export const LEAST_TILES = 2

export const PAGE_STATE = { SHOWN: 0, HIDDEN: 1 } as const

/** The notebook may give two pages one id. Pages and core both find a page by it, so both renumber alike. */
export function withUniquePageIds(pages: readonly MixturePage[]): MixturePage[] {
  const seen = new Set<number>()
  let largest = Math.max(0, ...pages.map(({ id }) => id || 0))
  return pages.map((page) => {
    if (seen.has(page.id)) return { ...page, id: ++largest }
    seen.add(page.id)
    return page
  })
}
