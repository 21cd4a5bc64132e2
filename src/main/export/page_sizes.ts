import type { PageSize } from '../../base/note_export/print_jobs.ts'
import { logger } from '../../base/node/logger.ts'

/** Pixels for each inch of paper when a window is laid out for it. */
const PAPER_PIXELS_PER_INCH = 120
const POINTS_PER_INCH = 72
const MM_PER_INCH = 25.4
/** Larger textures fail on some graphics drivers. */
export const SAFE_TEXTURE_PX = 8000
const FALLBACK_WINDOW = { width: 340, height: 520 } as const

const PAPERS_MM: Readonly<Record<string, readonly [width: number, height: number]>> = {
  A0: [841, 1189],
  A1: [594, 841],
  A2: [420, 594],
  A3: [297, 420],
  A4: [210, 297],
  A5: [148, 210],
  A6: [105, 148],
}

export interface CaptureTarget {
  readonly name: string
  readonly pixelWidth: number
  readonly pixelHeight: number
  readonly pointWidth: number
  readonly pointHeight: number
}

/** A paper of the A series by its name, in any letter case. */
export function resolvePaperSize(paper: string): CaptureTarget | undefined {
  const name = paper.toUpperCase()
  const [width, height] = Object.hasOwn(PAPERS_MM, name) ? (PAPERS_MM[name] ?? []) : []
  if (!width || !height) return undefined
  const toPixels = (mm: number) => Math.round((mm / MM_PER_INCH) * PAPER_PIXELS_PER_INCH)
  const toPoints = (mm: number) => (mm / MM_PER_INCH) * POINTS_PER_INCH
  return {
    name,
    pixelWidth: toPixels(width),
    pixelHeight: toPixels(height),
    pointWidth: toPoints(width),
    pointHeight: toPoints(height),
  }
}

/** What captures of a page are composed to: one point for each pixel, or the points of a paper. */
export function resolveCaptureTarget(size: string | PageSize): CaptureTarget | undefined {
  if (typeof size === 'string') return resolvePaperSize(size)
  const { width, height } = size
  return { name: 'custom', pixelWidth: width, pixelHeight: height, pointWidth: width, pointHeight: height }
}

export function resolveWindowSize(size: string | PageSize): PageSize {
  if (typeof size !== 'string')
    return { width: size.width || FALLBACK_WINDOW.width, height: size.height || FALLBACK_WINDOW.height }
  const paper = resolvePaperSize(size)
  return paper ? { width: paper.pixelWidth, height: paper.pixelHeight } : FALLBACK_WINDOW
}

export const clampWindowSize = ({ width, height }: PageSize): PageSize => ({
  width: Math.min(width, SAFE_TEXTURE_PX),
  height: Math.min(height, SAFE_TEXTURE_PX),
})

/** How the window is laid out for a page that is composed of captures. */
export function screenshotViewport(size: string | PageSize): PageSize {
  const viewport = clampWindowSize(resolveWindowSize(size))
  if (typeof size !== 'string')
    logger.info(`截图窗口尺寸限制: 页面 ${size.width}x${size.height}, viewport ${viewport.width}x${viewport.height}`)
  return viewport
}

export function assertCaptureSize({ width, height }: PageSize): void {
  const isUsable = (side: number) => Number.isInteger(side) && side > 0
  if (!isUsable(width) || !isUsable(height)) throw new Error(`截图尺寸无效：${width}x${height}`)
  if (Math.max(width, height) > SAFE_TEXTURE_PX) {
    const most = `${SAFE_TEXTURE_PX}x${SAFE_TEXTURE_PX}`
    throw new Error(`截图尺寸超过安全纹理阈值：${width}x${height}，最大允许 ${most}`)
  }
}
