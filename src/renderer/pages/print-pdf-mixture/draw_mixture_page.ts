import { fieldsOf, isRecord } from '../../../base/is_record.ts'
import { type MixturePage, withUniquePageIds } from '../../../base/model/mixture_note_model.ts'
import { fileAddress } from '../../../base/utils/path_text.ts'
import { FusionNoteRenderer } from '../../fusion/fusion_note_renderer.ts'
import { EMPTY_TEXT_FILE, type LocalDataRequest } from '../../fusion/host_api.ts'
import type { FusionNoteInfo } from '../../fusion/types.ts'
import { fetchNoteFile, readNoteText } from '../../notes/note_files.ts'
import { coreApi } from '../../shared/clients/core_api.ts'

/** The width of a picture of fixed size. */
const FIXED_WIDTH = 794
const [LEAST_SCALE, MOST_SCALE] = [0.1, 4]

export interface PrintedPage {
  /** The element that the page fills. */
  readonly id: string
  readonly noteId: string
  readonly pageIndex: number
  /** Where pages may have been added or removed meanwhile. */
  readonly pageId: number | undefined
  readonly language: string
  /** In pixels; NaN or 0 when the exporter names none. */
  readonly pageWidth: number
  readonly isFixed: boolean
}

/** Fulfilled when text and pictures of the page are on screen; fails when its text cannot be read. */
export async function drawMixturePage(wanted: PrintedPage): Promise<void> {
  const { id, noteId, pageId, language, pageWidth, isFixed } = wanted
  const answer = await coreApi.getNoteDetail(noteId)
  const note = readNote(fieldsOf(answer.data))
  const pageIndex = pageId === undefined ? wanted.pageIndex : (note?.pages.findIndex((one) => one.id === pageId) ?? -1)
  const page = note?.pages[pageIndex]
  if (!note || !page) throw new Error('笔记解析失败-1')
  const drawn = Promise.withResolvers<void>()
  const renderer = new FusionNoteRenderer({
    id: `#${id}`,
    noteInfo: note,
    config: {
      pageNumHeight: 0,
      readonly: true,
      renderType: 'PCRender',
      pageMode: 'single',
      fullscreen: true,
      defaultScaleVal: scaleFor(note.sourceWidth, pageWidth || (isFixed ? FIXED_WIDTH : 0)),
      language,
      directionality: language === 'ar' ? 'rtl' : 'ltr',
      showPageNum: false,
      disableDarkMode: true,
    },
    api: { getLocalData: (request) => getLocalData(noteId, request) },
  })
  renderer.on('pageRendered', () => drawn.resolve())
  renderer.on('pageTextMissing', () => drawn.reject(new Error('页面文本读取失败')))
  renderer.render(pageIndex)
  await drawn.promise
  await settle(id, isFixed)
}

function scaleFor(sourceWidth: number, targetWidth: number): number {
  if (!(sourceWidth > 0) || !(targetWidth > 0)) return 1
  return Math.min(MOST_SCALE, Math.max(LEAST_SCALE, targetWidth / sourceWidth))
}

function readNote(data: Record<string, unknown>): FusionNoteInfo | undefined {
  const { content: stored } = fieldsOf(data['note'])
  const content = typeof stored === 'string' ? fieldsOf(JSON.parse(stored)) : fieldsOf(stored)
  const { source, editWidth, sourceWidth, pages } = content
  if (!Array.isArray(pages)) return undefined
  const numbered = pages.filter(isRecord).map((page, index) => ({ ...page, index }) as unknown as MixturePage)
  return {
    source: typeof source === 'string' ? source : '',
    editWidth: Number(editWidth) || 0,
    sourceWidth: Number(sourceWidth) || 0,
    pages: withUniquePageIds(numbered),
  }
}

async function getLocalData(noteId: string, { type, objectName }: LocalDataRequest): Promise<string> {
  if (type === 'image') {
    const path = await fetchNoteFile(noteId, 'image', objectName)
    if (path) return encodeURIComponent(fileAddress(path))
    window.missingPictures = (window.missingPictures ?? 0) + 1
    return ''
  }
  const text = await readNoteText(noteId, objectName)
  return text === undefined ? '' : encodeURIComponent(text.toWellFormed()) || EMPTY_TEXT_FILE
}

/** Pictures and letters arrive after the page has been laid out. A missing picture stays blank. */
async function settle(id: string, isPictured: boolean): Promise<void> {
  const pictures = [...document.querySelectorAll<HTMLImageElement>(`#${id} img[src]`)]
  // the printer unpacks them itself
  await Promise.all(pictures.map((one) => (isPictured ? one.decode().catch(() => undefined) : loaded(one))))
  await document.fonts.ready
}

async function loaded(picture: HTMLImageElement): Promise<void> {
  if (picture.complete) return
  await new Promise((resolve) => {
    picture.addEventListener('load', resolve, { once: true })
    picture.addEventListener('error', resolve, { once: true })
  })
}
