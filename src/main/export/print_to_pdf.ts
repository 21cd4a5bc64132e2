import { writeFile } from 'node:fs/promises'
import { PDFArray, PDFDict, PDFDocument, PDFName, PDFRef } from '@cantoo/pdf-lib'
import type { Protocol } from 'devtools-protocol'
import { MEASURE_PAGE, PIN_PRINTED_SIZE, WRITE_OUTLINE_PAGES } from '#export_in_page'
import type { PageSize } from '../../base/note_export/print_jobs.ts'
import { logger } from '../../base/node/logger.ts'
import type { ShellWindow } from '../shell/window.ts'
import { run, whileAlive } from './hidden_page.ts'
import { resolvePaperSize } from './page_sizes.ts'

const PIXELS_PER_INCH = 96
const POINTS_PER_INCH = 72
/** The browser prints no longer sheets. */
const MOST_SHEET_INCHES = 900
const MARGINS = { marginTop: 0, marginBottom: 0, marginLeft: 0, marginRight: 0 }
/** Numbers that are written into the outline could move what they count, but they settle. */
const MOST_OUTLINE_PASSES = 3

/** Prints what the window shows into the file. A page with a size in pixels becomes one sheet, at least as large. */
export async function printWindowToPdf(window: ShellWindow, size: string | PageSize, file: string): Promise<void> {
  const options = { ...MARGINS, preferCSSPageSize: false, ...(await buildPrintToPdfOptions(window, size)) }
  await run(window, PIN_PRINTED_SIZE, typeof size === 'string' || !size.width || !size.height ? undefined : size)
  let bytes = await print(window, options)
  for (let pass = 1; pass < MOST_OUTLINE_PASSES; pass++) {
    const pages = await findAnchorPages(bytes)
    if (!pages || !(await run(window, WRITE_OUTLINE_PAGES, pages))) break
    bytes = await print(window, options)
  }
  await writeFile(file, bytes)
}

async function print(window: ShellWindow, options: Protocol.Page.PrintToPDFRequest): Promise<Buffer> {
  const bytes = await whileAlive(window, window.printToPDF(options))
  if (!bytes.length) throw new Error('PDF生成失败：printToPDF返回空数据')
  return bytes
}

async function buildPrintToPdfOptions(
  window: ShellWindow,
  size: string | PageSize,
): Promise<Protocol.Page.PrintToPDFRequest> {
  if (typeof size === 'string') {
    const paper = resolvePaperSize(size) ?? resolvePaperSize('A4')
    const toInches = (points = 0) => points / POINTS_PER_INCH
    return { paperWidth: toInches(paper?.pointWidth), paperHeight: toInches(paper?.pointHeight) }
  }
  const { rendered } = (await run(window, MEASURE_PAGE)) as { rendered: PageSize }
  const [width, height] = [Math.max(size.width, rendered.width), Math.max(size.height, rendered.height)]
  logger.info(`页面尺寸转换: ${size.width}x${size.height}px -> ${width}x${height}px`)
  const [paperWidth, paperHeight] = [width / PIXELS_PER_INCH, height / PIXELS_PER_INCH]
  // what a long meeting said goes on on another sheet
  if (paperHeight > MOST_SHEET_INCHES) return { paperWidth, paperHeight: MOST_SHEET_INCHES }
  // the sheet holds all of it, and only an empty margin could need another one
  return { paperWidth, paperHeight, pageRanges: '1' }
}

/** On which page each target of a link inside the document lies, counted from 1; undefined when there is none. */
async function findAnchorPages(bytes: Buffer): Promise<Record<string, number> | undefined> {
  // the browser names the targets in plain text; most documents have none, and need no second look
  if (!bytes.includes('/Dests')) return undefined
  const document = await PDFDocument.load(bytes, { updateMetadata: false })
  const targets = document.catalog.lookupMaybe(PDFName.of('Dests'), PDFDict)
  if (!targets) return undefined
  const pages = document.getPages().map(({ ref }) => ref)
  const found: Record<string, number> = {}
  for (const [name, place] of targets.entries()) {
    const target = document.context.lookup(place)
    const page = target instanceof PDFArray ? target.get(0) : undefined
    if (page instanceof PDFRef) found[name.decodeText()] = pages.indexOf(page) + 1
  }
  return found
}
