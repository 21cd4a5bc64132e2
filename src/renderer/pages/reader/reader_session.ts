/** The book of this window: opens it where the user stopped, keeps the style, and tells the shelf how far they read. */
import { reactive } from 'vue'
import type { ReadingPlace } from '../../../base/model/book_model.ts'
import { fileAddress } from '../../../base/utils/path_text.ts'
import { ChapterRenderer } from '../../reading/chapter_renderer.ts'
import { CatalogPanel } from '../../reading/overlays/catalog_panel.ts'
import { Pagination } from '../../reading/overlays/pagination.ts'
import { SettingsSidebar } from '../../reading/overlays/settings_sidebar.ts'
import { toStyleValues } from '../../reading/style_values.ts'
import type { BookFiles, ReaderStyle, RendererOptions } from '../../reading/types.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { readFonts } from './fonts.ts'
import { forgetStyle, modeFor, readStyle, saveStyle } from './reader_style.ts'
import { readStoreText } from './store_text.ts'

/** What the shelf sends with the request for this window. */
export interface ReaderOpenParams extends Partial<ReadingPlace> {
  readonly fileName?: string
  readonly type?: string
  readonly file: string
  readonly localId: string
  readonly bookId?: string
  readonly bookSource?: number
  readonly cloudId?: string
}

const REPORT_MS = 5000
const STYLE_FIELDS = [
  'fontFamily',
  'fontSize',
  'fontSpace',
  'paragraphSpace',
  'pageSpace',
  'pagination',
  'footer',
] as const

export const readerView = reactive({
  name: '',
  isLoading: true,
  isFailed: false,
  isCatalogShown: false,
  areSettingsShown: false,
})

const fontFamilys = readFonts()

let book: ReaderOpenParams | undefined
let isTextBook = false
let options: Partial<RendererOptions> = {}
let renderer: ChapterRenderer | undefined
let catalog: CatalogPanel | undefined
let sidebar: SettingsSidebar | undefined
let timer: ReturnType<typeof setInterval> | undefined

/** A place of the book is on the screen. */
let isShown = false
/** Where the book was opened, or what was reported last. */
let known: ReadingPlace | undefined

export async function openBook(params: ReaderOpenParams): Promise<void> {
  book = params
  const type = (params.type ?? '').toLowerCase()
  const isText = type === 'txt'
  const { fileName = '', index = 0, readProgress = 0, unlisted } = params
  known = { index, readProgress, unlisted }
  readerView.name = fileName.toLowerCase().endsWith(`.${type}`) ? fileName.slice(0, -type.length - 1) : fileName
  if (fileName) document.title = `${readerView.name}-墨笺笔记`
  applyThemeMark(readStyle(isText))
  const content = await readContent(params, isText)
  if (!content) return fail('the book has no content')
  options = {
    ...content,
    index,
    percent: readProgress,
    unlisted,
    fontFamilys,
    isMobiBook: type === 'mobi' || type === 'azw3',
    progress_by_word_count: true,
    use_auto_page_size: false,
    notes: [],
  }
  isTextBook = isText
  start()
}

async function readContent(book: ReaderOpenParams, isText: boolean): Promise<Partial<RendererOptions> | undefined> {
  const { file, bookSource, bookId } = book
  if (isText && bookSource === 1 && bookId)
    try {
      return await readStoreText(bookId)
    } catch (error) {
      shell.logger.error('[reader] the store gives no text', error)
      return undefined
    }
  if (isText) return { plugins: ['txt'], obj: { root_path: file, files: textFile(file) } }
  const root = await shell.getZipCache(file)
  return root ? { plugins: ['epub'], obj: { root_path: root, files: folderFiles(root) } } : undefined
}

const textFile = (path: string): BookFiles => ({ read: () => fetchFile(path), address: () => fileAddress(path) })

const folderFiles = (root: string): BookFiles => ({
  read: (path) => fetchFile(`${root}/${path}`),
  address: (path) => fileAddress(`${root}/${path}`),
})

const fetchFile = async (path: string): Promise<ArrayBuffer> => (await fetch(fileAddress(path))).arrayBuffer()

function start(): void {
  const readerStyle = readStyle(isTextBook)
  applyThemeMark(readerStyle)
  const current = (renderer = new ChapterRenderer())
  follow(current)
  const container = document.getElementById('container')
  current.init('container', { ...options, readerStyle, ...(container && { scroll_container: container }) })
  applyStyleValues(current, readerStyle)
  const pagination = new Pagination(current)
  catalog = new CatalogPanel(current)
  sidebar = new SettingsSidebar(current, pagination)
  catalog.onToggle = (isShown) => (readerView.isCatalogShown = isShown)
  sidebar.onToggle = (isShown) => (readerView.areSettingsShown = isShown)
  timer = setInterval(reportPlace, REPORT_MS)
}

function applyStyleValues(current: ChapterRenderer, style: ReaderStyle): void {
  const values = toStyleValues(style.fontSize || '16', style)
  current.setFontSpace(values.fontSpace ?? '')
  current.setFontSize(values.fontSize ?? '')
  current.setParagraphSpace(values.paragraphSpace ?? '')
  current.setPageSpace(values.pageSpace ?? '')
}

function follow(current: ChapterRenderer): void {
  current.on('loadingstart', cover)
  current.on('winresize', cover)
  current.on('loadingfinish', () => {
    isShown = true
    readerView.isLoading = false
    // keys scroll the text at once, also when an entry of the catalogue was clicked
    if (document.activeElement === document.body) document.getElementById('container')?.focus({ preventScroll: true })
  })
  current.on('bookfailed', (error) => fail('the book cannot be read', error))
  current.on('chapterfailed', (error) => {
    shell.logger.error('[reader] a chapter cannot be had', book?.localId, error)
    readerView.isLoading = false // the catalogue leads on
    DoneMessage.error('章节加载失败，请稍后重试')
  })
  current.on('initPage', () => {
    const coverPath = current.getCover()
    if (coverPath && book) tellShelf('get_book_cover', { file: book.file, coverPath })
  })
  current.on('pageMode', (choice) => {
    const pageMode = modeFor(isTextBook, choice)
    if (pageMode === current.options.readerStyle.pageMode) return
    saveStyle({ pageMode })
    restart()
  })
  // each setting is stored with the page mode: after one in a text, which always scrolls, e-books scroll as well
  const save = (change: ReaderStyle) => saveStyle({ pageMode: current.options.readerStyle.pageMode, ...change })
  current.on('theme', (theme) => {
    save({ theme })
    applyThemeMark({ theme })
  })
  for (const field of STYLE_FIELDS) current.on(field, (value) => save({ [field]: value }))
  current.on('reRenderer', () => {
    forgetStyle()
    restart()
  })
  current.on('overChapter', () => DoneMessage.info('暂不支持阅读已购章节，请至墨屏本阅读'))
}

function cover(): void {
  isShown = false
  readerView.isLoading = true
}

/** Goes on at the place that is shown. */
function restart(): void {
  reportPlace()
  clearInterval(timer)
  cover()
  Object.assign(readerView, { isCatalogShown: false, areSettingsShown: false })
  renderer?.resetRenderer(start)
  renderer = undefined
}

/** Before the book is shown, the saved place holds. */
export function reportPlace(): void {
  if (!renderer || !book || !isShown) return
  const { index, percent, progress, unlisted } = renderer.getReaderChapter()
  const { hasMoved } = renderer
  renderer.hasMoved = false
  options = { ...options, index, percent, unlisted }
  const place = { index, readProgress: percent, unlisted }
  const { file, localId } = book
  tellShelf('update_reader_info', { file, localId, ...place, progress, moved: hasMoved, known })
  if (hasMoved) known = place
}

/** Another device has read on. While the book is being opened anew, it opens there. */
export function readOn(place: ReadingPlace): void {
  known = place
  const { index, readProgress = 0, unlisted } = place
  const opened = { index, percent: readProgress, unlisted }
  options = { ...options, ...opened }
  if (!renderer) return
  Object.assign(renderer.options, opened)
  void renderer.openPlace(opened)
}

const tellShelf = (event: 'update_reader_info' | 'get_book_cover', data: object): void =>
  shell.send('notify_main', { event, data })

function fail(reason: string, error?: unknown): void {
  shell.logger.error('reader页面解析书籍出错:', book?.localId, reason, error)
  readerView.isFailed = true
}

/** The window's own parts follow the book's background. */
function applyThemeMark({ theme }: ReaderStyle): void {
  document.documentElement.dataset['readerTheme'] = theme === 'dark' ? 'dark' : 'light'
}

export const toggleCatalog = (): void => catalog?.toggle()
export const toggleSettings = (): void => sidebar?.toggle()
