import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { LEAST_TILES } from '../../base/model/mixture_note_model.ts'
import {
  LONGEST_SHEET_PX,
  type MixturePrint,
  type PagesDrawing,
  type PageSize,
} from '../../base/note_export/print_jobs.ts'
import type { ExportedPage } from './export_task_queue.ts'
import { SAFE_TEXTURE_PX } from './page_sizes.ts'

export const MIXTURE_PDF_A4_PAGE_SIZE = { width: 794, height: 1123 } as const
export const MIXTURE_PDF_MAX_RENDER_WIDTH = 1200
export const MIXTURE_PRINT_PAGE = 'print-pdf-mixture.html'
/**
 * The browser packs the fonts anew for each document that it prints, and keeps one processor busy with it, most of all
 * with the handwriting. So the sheets are shared out, but not one by one.
 */
const [LEAST_SHEETS, MOST_SHEETS] = [2, 5]

type ExtraHtml = MixturePrint['extraHtmls'][number]

interface MixtureSource {
  readonly port: number
  /** The folder of this computer's data. */
  readonly cachePath: string
  /** How many documents are printed side by side. */
  readonly printers: number
  /** The height that a transcript needs at this width; `least` when it cannot be measured. */
  measureHeight(htmlPath: string, width: number, least: number): Promise<number>
}

/** A side of the square from which pages are built, in pixels of the print. */
export function getMixtureBasePageSize({ sourceWidth, editWidth }: Partial<MixturePrint>): PageSize {
  const source = Math.max(1, Number(sourceWidth) || Number(editWidth) || MIXTURE_PDF_A4_PAGE_SIZE.width)
  const width = Math.max(1, Math.min(source, MIXTURE_PDF_MAX_RENDER_WIDTH))
  return { width, height: Math.max(1, Math.round(width)) }
}

/** The module pages that are there, each with a size. */
export function normalizeMixtureExtraHtmls(
  { extraHtmls }: Partial<MixturePrint>,
  fallback: PageSize = MIXTURE_PDF_A4_PAGE_SIZE,
): ExtraHtml[] {
  if (!Array.isArray(extraHtmls)) return []
  return (extraHtmls as ExtraHtml[])
    .filter(({ module, htmlPath }) => module === 'audio' && typeof htmlPath === 'string' && existsSync(htmlPath))
    .map(({ htmlPath, pageSize }) => {
      const [width, height] = [Number(pageSize?.width), Number(pageSize?.height)]
      return { module: 'audio', htmlPath, pageSize: width > 0 && height > 0 ? { width, height } : fallback }
    })
}

export function normalizeMixtureModuleOrder(
  { moduleOrder }: Partial<MixturePrint>,
  pages: readonly unknown[],
  extraHtmls: readonly unknown[],
): MixturePrint['moduleOrder'] {
  const wanted = Array.isArray(moduleOrder) ? moduleOrder.filter((one) => one === 'page' || one === 'audio') : []
  if (wanted.length) return [...new Set(wanted)]
  return [...(pages.length ? ['page' as const] : []), ...(extraHtmls.length ? ['audio' as const] : [])]
}

/** What is printed of a mixture note, in the order of its modules. */
export async function mixturePages(print: MixturePrint, source: MixtureSource): Promise<ExportedPage[]> {
  const { noteId, pageIds, hwCount } = print
  const base = getMixtureBasePageSize(print)
  const { width: a4Width, height: a4Height } = MIXTURE_PDF_A4_PAGE_SIZE
  const transcript = { width: base.width, height: Math.max(1, Math.round((base.width * a4Height) / a4Width)) }
  const pages = String(print.pagesNumbers ?? '')
    .split(',')
    .filter(Boolean)
    .map(Number)
  const extraHtmls = normalizeMixtureExtraHtmls(print, transcript)

  const sheets = pages.map((pageIndex, position) => {
    const tiles = hwCount?.[position] || hwCount?.[pageIndex] || LEAST_TILES
    const id = pageIds?.[position]
    // a notebook may have written another id, which the page would not find
    return { pageIndex, pageId: id !== undefined && Number.isSafeInteger(id) ? id : '', tiles }
  })
  const drawn: ExportedPage[] = []
  const { port, cachePath, printers } = source
  const atOnce = Math.min(MOST_SHEETS, Math.max(LEAST_SHEETS, Math.ceil(sheets.length / printers)))
  for (let at = 0; at < sheets.length; at += atOnce) {
    const together = sheets.slice(at, at + atOnce)
    const list = together.map(({ pageIndex, pageId, tiles }) => `${pageIndex}.${pageId}.${tiles}`).join()
    const query = { noteId, sheets: list, port, cachePath, lang: '', pageWidth: base.width }
    drawn.push({ template: withQuery(MIXTURE_PRINT_PAGE, query), pageSize: base, hasOwnSheets: true })
  }
  const written: ExportedPage[] = []
  for (const { htmlPath, pageSize } of extraHtmls) {
    const height = await source.measureHeight(htmlPath, pageSize.width, pageSize.height)
    // it runs no script that could call it ready; it is final once it has loaded
    const size = height > LONGEST_SHEET_PX ? 'A4' : { width: pageSize.width, height }
    written.push({ template: htmlPath, pageSize: size, waitForReady: '' })
  }
  const order = normalizeMixtureModuleOrder(print, pages, extraHtmls)
  return order.flatMap((module) => (module === 'page' ? drawn : written))
}

/** Each page of the order as a picture that a graphics driver can hold. */
export function pagesToDraw(
  { noteId, orderId, pages }: PagesDrawing,
  { port, cachePath }: Pick<MixtureSource, 'port' | 'cachePath'>,
  folder: string,
): (ExportedPage & { readonly savePath: string })[] {
  return pages.map(({ id, index, tiles }) => {
    const width = Math.floor(Math.min(MIXTURE_PDF_MAX_RENDER_WIDTH, SAFE_TEXTURE_PX / Math.max(1, tiles)))
    const query = { noteId, pageIndex: index, pageId: id, port, cachePath, lang: '', pageWidth: width }
    return {
      template: withQuery(MIXTURE_PRINT_PAGE, query),
      pageSize: { width, height: width * Math.max(1, tiles) },
      savePath: join(folder, `page_${orderId}_${index}.png`),
    }
  })
}

export function withQuery(page: string, query: Readonly<Record<string, string | number>>): string {
  const pairs = Object.entries(query).map(([name, value]): [string, string] => [name, String(value)])
  return `${page}?${new URLSearchParams(pairs).toString()}`
}
