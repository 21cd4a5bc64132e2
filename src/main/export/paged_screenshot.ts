import { writeFile } from 'node:fs/promises'
import { setTimeout as delay } from 'node:timers/promises'
import { PDFDocument, type PDFPage } from '@cantoo/pdf-lib'
import {
  COLLECT_BREAKPOINTS,
  INJECT_CAPTURE_LAYOUT,
  MEASURE_PAGE,
  PREPARE_CAPTURE_LAYOUT,
  SCROLL_VIEWPORT,
} from '#export_in_page'
import type { PageSize } from '../../base/note_export/print_jobs.ts'
import { logger } from '../../base/node/logger.ts'
import type { ShellWindow } from '../shell/window.ts'
import { run, whileAlive } from './hidden_page.ts'
import { pickPageBreak } from './page_breaks.ts'
import { type CaptureTarget, clampWindowSize, resolveCaptureTarget } from './page_sizes.ts'

const SETTLE_MS = 100

interface Reached {
  readonly x: number
  readonly y: number
  readonly maxX: number
  readonly maxY: number
}

/** A PDF made of captures of the page, for pages that the printer draws wrongly. */
export async function captureToPdf(window: ShellWindow, size: string | PageSize, file: string): Promise<void> {
  const target = resolveCaptureTarget(size)
  if (target) return captureWindowToPagedPdf(window, target, file)
  const document = await PDFDocument.create()
  const picture = await document.embedPng(await whileAlive(window, window.capture()))
  const { width, height } = picture
  document.addPage([width, height]).drawImage(picture, { x: 0, y: 0, width, height })
  await save(document, file)
}

export async function captureWindowToPagedPdf(window: ShellWindow, target: CaptureTarget, file: string): Promise<void> {
  const atLeastOne = (value: number) => Math.max(1, value)
  const content = { width: atLeastOne(Math.ceil(target.pixelWidth)), height: atLeastOne(Math.ceil(target.pixelHeight)) }
  const paper = { width: atLeastOne(target.pointWidth), height: atLeastOne(target.pointHeight) }
  const viewport = clampWindowSize(content)
  await whileAlive(window, window.setViewport(viewport))
  await delay(SETTLE_MS)
  await run(window, INJECT_CAPTURE_LAYOUT, content.width, content.height)
  await run(window, PREPARE_CAPTURE_LAYOUT, content.height, viewport.height)
  const { scrollable } = (await run(window, MEASURE_PAGE)) as { scrollable: PageSize }
  const whole = { width: atLeastOne(scrollable.width), height: atLeastOne(scrollable.height) }
  const scale = paper.width / whole.width
  const breakpoints = ((await run(window, COLLECT_BREAKPOINTS)) ?? []) as number[]
  const sizes = `内容 ${whole.width}x${whole.height}, 页面 ${content.width}x${content.height}, viewport ${viewport.width}x${viewport.height}`
  logger.info(`截图分页(${target.name}): ${sizes}, 安全切点 ${breakpoints.length}`)

  const document = await PDFDocument.create()
  let start = 0
  while (start < whole.height) {
    const limit = Math.min(whole.height, start + paper.height / scale)
    const cut = pickPageBreak(start, limit, breakpoints, whole.height)
    if (cut <= start) throw new Error(`PDF截图失败：分页切点无效 ${start} -> ${cut}`)
    const page = document.addPage([paper.width, paper.height])
    for (let y = start; y < cut;) {
      const height = await drawRow({ window, document, page, viewport, scale, start, cut, width: whole.width }, y)
      if (!height) throw new Error('PDF截图失败：分页截图无法继续推进')
      y += height
    }
    start = cut
  }
  logger.info(`截图分页(${target.name})实际页数: ${document.getPageCount()}`)
  await save(document, file)
}

/** As the browser writes its own, so that files of both kinds can be joined. */
const save = async (document: PDFDocument, file: string): Promise<void> =>
  writeFile(file, await document.save({ useObjectStreams: false }))

interface Row {
  readonly window: ShellWindow
  readonly document: PDFDocument
  readonly page: PDFPage
  readonly viewport: PageSize
  readonly scale: number
  /** The part of the document that belongs to the sheet. */
  readonly start: number
  readonly cut: number
  readonly width: number
}

/** Captures from `y` on as much as the window shows, from left to right; gives the height of it. */
async function drawRow(
  { window, document, page, viewport, scale, start, cut, width }: Row,
  y: number,
): Promise<number> {
  let rowHeight = 0
  for (let x = 0; x < width;) {
    const reached = (await run(window, SCROLL_VIEWPORT, x, y)) as Reached
    if (y > 0 && reached.maxY <= 0) throw new Error(`PDF截图失败：页面不可滚动，目标位置 ${y}`)
    if (y <= reached.maxY && Math.abs(reached.y - Math.floor(y)) > 1)
      throw new Error(`PDF截图失败：页面滚动未到达目标位置 ${y}，实际 ${reached.y}`)
    const left = Math.max(0, Math.floor(x - reached.x))
    const top = Math.max(0, Math.floor(y - reached.y))
    const tile = {
      width: Math.min(viewport.width - left, Math.ceil(width - x)),
      height: Math.min(viewport.height - top, Math.ceil(cut - y)),
    }
    if (tile.width <= 0 || tile.height <= 0) throw new Error(`PDF截图失败：截图区域无效 ${tile.width}x${tile.height}`)
    // the browser counts from the document's corner, not from the window's
    const clip = { x: reached.x + left, y: reached.y + top, ...tile }
    const picture = await whileAlive(window, window.capture(clip))
    if (!picture.length) throw new Error('PDF截图生成失败')
    page.drawImage(await document.embedPng(picture), {
      x: x * scale,
      y: page.getHeight() - (y + tile.height - start) * scale,
      width: tile.width * scale,
      height: tile.height * scale,
    })
    rowHeight = Math.max(rowHeight, tile.height)
    x += tile.width
  }
  return rowHeight
}
