import { stat, writeFile } from 'node:fs/promises'
import type { Protocol } from 'devtools-protocol'
import { IS_FULL_OF_PHOTOS, MEASURE_PAGE, PIN_PRINTED_SIZE, WRITE_OUTLINE_PAGES } from '#export_in_page'
import { errorMessage } from '../../base/error_message.ts'
import { LONGEST_SHEET_PX, type PageSize } from '../../base/note_export/print_jobs.ts'
import { logger } from '../../base/node/logger.ts'
import { removeLeftover } from '../../base/node/whole_file.ts'
import type { ShellWindow } from '../shell/window.ts'
import { run, whileAlive } from './hidden_page.ts'
import { resolvePaperSize } from './page_sizes.ts'
import { findAnchorPages, mergePDFs } from './pdf_files.ts'

const PIXELS_PER_INCH = 96
const POINTS_PER_INCH = 72
const MARGINS = { marginTop: 0, marginBottom: 0, marginLeft: 0, marginRight: 0 }
/** Numbers that are written into the outline could move what they count, but they settle. */
const MOST_OUTLINE_PASSES = 3
/** The browser does nothing else while it takes over what was printed: 40 photos at once hold all pages up for a second. */
const SHEETS_IN_PART = 5

/**
 * Prints what the window shows into the file. A page with a size in pixels becomes one sheet, at least as large; without
 * a size its own style sheet decides.
 */
export async function printWindowToPdf(
  window: ShellWindow,
  size: string | PageSize | undefined,
  file: string,
): Promise<void> {
  if (!size) return print(window, file, { ...MARGINS, preferCSSPageSize: true })
  const options = { ...MARGINS, preferCSSPageSize: false, ...(await buildPrintToPdfOptions(window, size)) }
  await run(window, PIN_PRINTED_SIZE, typeof size === 'string' || !size.width || !size.height ? undefined : size)
  if (typeof size === 'string' && (await run(window, IS_FULL_OF_PHOTOS))) return printInParts(window, options, file)
  await print(window, file, options)
  for (let pass = 1; pass < MOST_OUTLINE_PASSES; pass++) {
    const pages = await findAnchorPages(file)
    if (!pages || !(await run(window, WRITE_OUTLINE_PAGES, pages))) break
    await print(window, file, options)
  }
}

async function print(window: ShellWindow, file: string, options: Protocol.Page.PrintToPDFRequest): Promise<void> {
  await whileAlive(window, writeFile(file, window.printToPDF(options)))
  if (!(await stat(file)).size) throw new Error('PDF生成失败：printToPDF返回空数据')
}

async function printInParts(window: ShellWindow, options: Protocol.Page.PrintToPDFRequest, file: string) {
  const parts: string[] = []
  try {
    for (let first = 1; ; first += SHEETS_IN_PART) {
      const part = `${file}.${first}.part`
      const pageRanges = `${first}-${first + SHEETS_IN_PART - 1}`
      try {
        await print(window, part, { ...options, pageRanges })
      } catch (error) {
        await removeLeftover(part)
        if (parts.length && /page range exceeds/i.test(errorMessage(error))) break
        throw error
      }
      parts.push(part)
    }
    await mergePDFs(parts, file)
  } finally {
    await Promise.all(parts.map(removeLeftover))
  }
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
  // a very long page goes on on another sheet
  if (height > LONGEST_SHEET_PX) return { paperWidth, paperHeight: LONGEST_SHEET_PX / PIXELS_PER_INCH }
  // the sheet holds all of it, and only an empty margin could need another one
  return { paperWidth, paperHeight, pageRanges: '1' }
}
