import storag, { READER_STYLES } from '../../../base/utils/storage_utils.ts'
import { ReaderPageMode, type ReaderStyle } from '../../reading/types.ts'
import { DEFAULT_FONT } from '../../shared/font_options.ts'
import { keepOnDisk } from '../../shared/keep_on_disk.ts'

const DEFAULT_STYLE = {
  fontFamily: DEFAULT_FONT,
  pageMode: ReaderPageMode.DOUBLE,
  theme: 'light',
  fontSize: '16',
  fontSpace: '0',
  paragraphSpace: '0',
  pageSpace: '0',
  pagination: '1',
  footer: '1',
} as const satisfies ReaderStyle

/** What the user has chosen, for all books. A text always scrolls. */
export function readStyle(isText: boolean): ReaderStyle {
  const style: ReaderStyle = { ...DEFAULT_STYLE, ...storag.getRendererStorage(storag.getUserId()) }
  return { ...style, pageMode: modeFor(isText, style.pageMode ?? ReaderPageMode.DOUBLE), hideMode: isText }
}

export function saveStyle(change: ReaderStyle): void {
  store({ ...storag.getRendererStorage(storag.getUserId()), ...change })
}

export const forgetStyle = (): void => store({})

function store(style: object): void {
  const userId = storag.getUserId()
  if (!userId) return
  storag.setRendererStorage(userId, style)
  keepOnDisk(READER_STYLES, JSON.stringify(style))
}

/** The mode that shows a chosen one: 0 scrolling, 1 one page, 2 two pages. */
export const modeFor = (isText: boolean, mode: number): number =>
  isText ? ReaderPageMode.SCROLL : mode < ReaderPageMode.HTML_SCROLL ? mode + ReaderPageMode.HTML_SCROLL : mode
