/** The document that the page's address names, with the notebook's notes drawn into it. */
import { AnnotationMode, PasswordException, type PDFDocumentProxy } from 'pdfjs-dist'
import { EventBus, LinkTarget, PDFLinkService, type PDFPageView, PDFViewer } from 'pdfjs-dist/web/pdf_viewer.mjs'
import { computed, shallowReactive } from 'vue'
import { fileAddress } from '../../base/utils/path_text.ts'
import { openPdf } from './document.ts'
import { drawMarks } from './note_marks.ts'
import { type BookNoteView, withoutImage } from './note_views.ts'
import { currentEntry, type OutlineEntry, type PageBookmark, readBookmarks, readOutline } from './outline.ts'
import type { ViewerEvents } from './page_globals.ts'

/** Fits the width, but no larger than is good to read. */
const FITTING = 'auto'
const FINISH_ZOOM_MS = 300
const AIR_ABOVE_HEADING = 14
/** The library keeps what it has read for each page that was drawn, until it is told to let go. */
const PAGES_KEPT = 50

export const pdfView = shallowReactive({
  isLoading: true,
  /** Why the document does not open. */
  failure: '',
  page: 1,
  /** What stands at the upper edge of the window: a page, and the height on it. */
  place: { page: 1, top: Infinity },
  pagesCount: 0,
  /** 1 is the size on paper. */
  scale: 1,
  /** Undefined until it has been read. */
  outline: undefined as readonly OutlineEntry[] | undefined,
  bookmarks: [] as readonly PageBookmark[],
  notes: [] as readonly BookNoteView[],
})

export const currentOutlineIndex = computed(() =>
  currentEntry(pdfView.outline ?? [], pdfView.place.page, pdfView.place.top),
)

const eventBus = new EventBus()
const linkService = new PDFLinkService({ eventBus, externalLinkTarget: LinkTarget.BLANK, ignoreDestinationZoom: true })
let viewer: PDFViewer | undefined

const on = <K extends keyof ViewerEvents>(event: K, listener: (data: ViewerEvents[K]) => void): void =>
  eventBus.on(event, listener)
export const tellPage = <K extends keyof ViewerEvents>(event: K, data: ViewerEvents[K]): void =>
  eventBus.dispatch(event, data)

/** Opens the document in `container`, which holds one empty element for the pages, and shows it with its notes. */
export async function showDocument(container: HTMLDivElement, notes: Promise<void>): Promise<void> {
  const address = new URLSearchParams(location.search)
  const startPage = Number(address.get('readpage')) || 1
  const current = new PDFViewer({
    container,
    eventBus,
    linkService,
    annotationMode: AnnotationMode.ENABLE,
    enableAutoLinking: false,
  })
  viewer = current
  linkService.setViewer(current)
  followNotes(container)
  keepPlaceOfJumps()
  eventBus.on('pagechanging', ({ pageNumber }: { pageNumber: number }) => (pdfView.page = pageNumber))
  eventBus.on('scalechanging', ({ scale }: { scale: number }) => (pdfView.scale = scale))
  eventBus.on(
    'updateviewarea',
    ({ location: { pageNumber, top } }: { location: { pageNumber: number; top: number } }) => {
      pdfView.place = { page: pageNumber, top }
    },
  )
  eventBus.on('pagesinit', () => {
    pdfView.pagesCount = current.pagesCount
    current.currentScaleValue = FITTING
    current.currentPageNumber = Math.min(startPage, current.pagesCount)
    pdfView.page = current.currentPageNumber
  })
  const isShown = new Promise<void>((resolve) => {
    eventBus.on('pagerendered', ({ pageNumber }: { pageNumber: number }) => {
      if (pageNumber === current.currentPageNumber) resolve()
    })
  })
  try {
    const [pdf] = await Promise.all([openPdf(fileAddress(address.get('file') ?? '')), notes])
    pdfView.notes = globalThis.noteData ?? []
    pdfView.bookmarks = readBookmarks(globalThis.bookMarks ?? [])
    container.lang = await languageOf(pdf)
    linkService.setDocument(pdf)
    current.setDocument(pdf)
    await isShown
    letGoOfPages(pdf)
    pdfView.isLoading = false
    globalThis.initStrivoEvent?.(current)
    pdfView.outline = await readOutline(pdf)
  } catch (error) {
    const isLocked = error instanceof PasswordException
    pdfView.failure = isLocked ? '这本书设有打开密码，这里读不了。' : '这本书打不开，文件可能已经损坏。'
    throw error
  }
}

/** The library measures words in it. In the page's own they would have another font, and selections miss their words. */
async function languageOf(pdf: PDFDocumentProxy): Promise<string> {
  // a damaged entry costs only the exact selection
  const metadata = await pdf.getMetadata().catch(() => undefined)
  const language: unknown = metadata && Reflect.get(metadata.info, 'Language')
  return typeof language === 'string' ? language : ''
}

/**
 * Once the text of a page that was jumped to is there, the library focuses it, and the browser scrolls away from the
 * heading to show more of the page. What can't be focused stays in place.
 */
function keepPlaceOfJumps(): void {
  eventBus.on('pagerendered', ({ source }: { source: PDFPageView }) => {
    source.textLayer?.div.removeAttribute('tabindex')
  })
}

function letGoOfPages(pdf: PDFDocumentProxy): void {
  let drawn = 0
  eventBus.on('pagerendered', () => {
    if ((drawn += 1) < PAGES_KEPT) return
    // refused while another page is being drawn; the next one asks again
    pdf.cleanup(true).then(
      () => (drawn = 0),
      () => undefined,
    )
  })
}

function followNotes(container: HTMLElement): void {
  const draw = (pageNumber: number) => {
    const page = container.querySelector<HTMLElement>(`.page[data-page-number="${pageNumber}"]`)
    const notes = pdfView.notes.filter(({ readPage }) => readPage === pageNumber)
    if (page?.querySelector('.canvasWrapper')) drawMarks(page, notes)
  }
  eventBus.on('pagerendered', ({ pageNumber }: { pageNumber: number }) => draw(pageNumber))
  on('repagerendered', ({ pageNumber }) => draw(pageNumber))
  on('resetNoteView', (notes) => {
    pdfView.notes = notes
    for (const page of container.querySelectorAll<HTMLElement>('.page[data-loaded]')) {
      draw(Number(page.dataset['pageNumber']))
    }
  })
  on('removeNoteImg', ({ id, objectName }) => {
    pdfView.notes = pdfView.notes.map((note) => (note.id === id ? withoutImage(note, objectName) : note))
  })
}

export function goToPage(page: number): void {
  if (viewer && page >= 1 && page <= viewer.pagesCount) viewer.currentPageNumber = Math.floor(page)
}

export async function goToEntry({ dest, page }: OutlineEntry): Promise<void> {
  if (!page) return
  viewer?.container.focus({ preventScroll: true }) // for the arrow keys
  await linkService.goToDestination(dest as string)
  const pageTop: number | undefined = viewer?.getPageView(page - 1)?.div.offsetTop
  if (!viewer || pageTop === undefined) return
  // many documents name the heading's own line, which the window would cut in half
  const { container, currentScale } = viewer
  const above = Math.max(pageTop, container.scrollTop - AIR_ABOVE_HEADING * currentScale)
  container.scrollTop = Math.min(container.scrollTop, above)
}

/** A share of the paper's size, or how the page is to fit. */
export function setScale(value: string): void {
  if (viewer?.pagesCount) viewer.currentScaleValue = value
}

/** Keeps the point under the pointer in its place, if there is one. */
export function zoom(steps: number, pointer?: MouseEvent): void {
  if (!viewer?.pagesCount) return
  const { left, top } = viewer.container.getBoundingClientRect()
  const origin = pointer && [pointer.clientX - left, pointer.clientY - top]
  viewer.updateScale({ steps, ...(origin && { drawingDelay: FINISH_ZOOM_MS, origin }) })
}

/** The window or the panels beside the pages have changed. */
export function fitAgain(): void {
  if (viewer && Number.isNaN(Number(viewer.currentScaleValue))) setScale(viewer.currentScaleValue)
}
