/** Draws the program smaller where its main window would not fit on the screen. */
import { WINDOW_CONFIG } from '../../base/constants.ts'
import { logger } from '../../base/node/logger.ts'
import type { Display } from '../shell/desktop.ts'

const SCALE_ARG = '--strivo-scale='

/** The scale that the command line forces; undefined without a usable one. */
export function getScaleFromArgs(args: readonly string[]): number | undefined {
  const value = args.find((argument) => argument.startsWith(SCALE_ARG))?.slice(SCALE_ARG.length)
  const scale = value?.trim() ? Number(value) : Number.NaN
  return scale > 0 && Number.isFinite(scale) ? scale : undefined
}

/** The scale at which the smallest window fits into the work area. */
function calculateDisplayScaleFactor(
  workAreaWidth: number,
  workAreaHeight: number,
  minimumWindowWidth: number,
  minimumWindowHeight: number,
  currentScaleFactor: number,
): number {
  const fit = Math.min(1, workAreaWidth / minimumWindowWidth, workAreaHeight / minimumWindowHeight)
  return fit < 1 ? Math.floor(currentScaleFactor * fit * 1000) / 1000 : currentScaleFactor
}

/** The scale to draw with instead of the display's own; undefined when that one is right. */
export function scaleThatFits({
  scaleFactor,
  workArea,
}: Pick<Display, 'scaleFactor' | 'workArea'>): number | undefined {
  const { MIN_MAIN_WINDOW_WIDTH: minWidth, MIN_MAIN_WINDOW_HEIGHT: minHeight } = WINDOW_CONFIG
  const { width, height } = workArea
  const scale = calculateDisplayScaleFactor(width, height, minWidth, minHeight, scaleFactor)
  const thousandths = Math.round(Math.abs(scale - scaleFactor) * 1000)
  if (thousandths <= 1) return undefined
  const need = `主窗口最小 ${minWidth}x${minHeight}px`
  logger.info(`[显示缩放] 工作区不足 (${width}x${height}px，${need})，需要缩放至 ${scale.toFixed(3)}`)
  return scale
}
