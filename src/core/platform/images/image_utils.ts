import { stat } from 'node:fs/promises'
import { imageSizeFromFile } from 'image-size/fromFile'
import { isHar } from '../../../base/env.ts'
import { LOG_ERR, LOG_WRN } from '../logging/core_log.ts'
import type { Part, Pixels, Size } from './image_sharp_utils.ts'

/** Percentages of the picture's width and height. */
export interface CropRectangle {
  readonly translateX: number
  readonly translateY: number
  readonly widthPercent: number
  readonly heightPercent: number
}

/** A picture that is larger is stored smaller: pixels, bytes, and the JPEG quality from 0 to 1. */
export const IMAGE_COMPRESS_CONFIG = { maxWidth: 1620, maxHeight: 2000, maxFileSize: 1_048_576, quality: 0.85 } as const

const operations = () => (isHar ? import('./image_ffmpeg_utils.ts') : import('./image_sharp_utils.ts'))
type Operations = Awaited<ReturnType<typeof operations>>

/** Writes the picture, as people see it, turned by 90 degrees clockwise. */
export const imageRotate = (source: string, target: string): Promise<0> =>
  job('imageRotate', (by) => by.imageRotate(source, target))

export const imageCrop = (source: string, target: string, crop: CropRectangle): Promise<0> =>
  job('imageCrop', async (by) => by.imageCrop(source, target, pixels(crop, await by.getImageSize(source))))

/** Draws the foreground over the background, which is fitted into the foreground's size on white. */
export const imageOverlay = (background: string, foreground: string, target: string): Promise<0> =>
  job('imageOverlay', (by) => by.imageOverlay(background, foreground, target))

/** The same picture as the bytes of a PNG. `temporary` is a folder for the time of this. */
export const imageOverlayPngBuffer = async (
  background: string,
  foreground: string,
  temporary: string,
): Promise<Buffer> => (await operations()).imageOverlayPngBuffer(background, foreground, temporary)

/** Stretches the picture to exactly this size. */
export const imageScale = (source: string, width: number, height: number, target: string): Promise<0> =>
  job('imageScale', (by) => by.imageScale(source, width, height, target))

/** Writes the picture as JPEG on white. */
export const png2Jpg = (source: string, target: string): Promise<0> =>
  job('png2Jpg', (by) => by.png2Jpg(source, target))

/** Stacks the pictures from top to bottom, narrower ones in the middle: on white for JPEG, else on nothing. */
export const mergeWritePng = (sources: readonly string[], target: string): Promise<0> =>
  job('mergeWritePng', async (by) => {
    if (!sources.length) throw new Error('mergeWritePng srcPath is empty')
    await by.mergeWritePng(sources, target)
  })

/** Writes a smaller copy of a picture that is too large. Otherwise, and when that fails, the source is the result. */
export async function imageCompress(source: string, target: string): Promise<{ compressed: boolean; outPath: string }> {
  const { maxWidth, maxHeight, maxFileSize, quality } = IMAGE_COMPRESS_CONFIG
  const kept = { compressed: false, outPath: source }
  try {
    const [{ size }, { width, height }] = await Promise.all([stat(source), imageSize(source)])
    const scale = Math.min(1, maxWidth / width, maxHeight / height)
    if (scale === 1 && size <= maxFileSize) return kept
    const scaled = (length: number) => Math.max(1, Math.round(length * scale))
    const smaller = { width: scaled(width), height: scaled(height) }
    await job('imageCompress', (by) => by.imageCompress(source, target, smaller, quality))
    return { compressed: true, outPath: target }
  } catch (error) {
    LOG_WRN('图片压缩失败，使用原图', error)
    return kept
  }
}

/**
 * Writes a photo that the camera has stored on its side as an upright one; false for any other picture. Chromium prints
 * such a file as bare pixels, which take ten times the room.
 */
export async function uprightPhoto(source: string, target: string): Promise<boolean> {
  const { type, orientation = 1 } = await imageSizeFromFile(source)
  if (type !== 'jpg' || orientation === 1) return false
  await png2Jpg(source, target)
  return true
}

/** In pixels, as people see the picture. */
export const imageSize = async (path: string): Promise<Size> => (await operations()).getImageSize(path)

export const imageWidth = async (path: string): Promise<number> => (await imageSize(path)).width

/** How light each pixel is on white, or how much it covers. `temporary` is a folder for the time of this. */
export const imagePixels = async (path: string, what: 'light' | 'cover', temporary: string): Promise<Pixels> =>
  (await operations()).imagePixels(path, what, temporary)

/** Pictures share a handful of threads with all file work, and must leave it some. */
const PICTURES_AT_ONCE = 2
const waiting: (() => void)[] = []
let running = 0

async function job(name: string, work: (by: Operations) => Promise<void>): Promise<0> {
  if (running < PICTURES_AT_ONCE) running++
  else await new Promise<void>((begin) => waiting.push(begin))
  try {
    await work(await operations())
    return 0
  } catch (error) {
    LOG_ERR(`${name} error`, error)
    throw error
  } finally {
    const next = waiting.shift()
    if (next) next()
    else running--
  }
}

function pixels(crop: CropRectangle, size: Size): Part {
  if (!size.width || !size.height) throw new Error('无法获取图片尺寸')
  const part = (percent: number, whole: number) => Math.round((Number(percent) / 100) * whole)
  const left = Math.min(Math.max(part(crop.translateX, size.width), 0), size.width)
  const top = Math.min(Math.max(part(crop.translateY, size.height), 0), size.height)
  const width = Math.min(part(crop.widthPercent, size.width), size.width - left)
  const height = Math.min(part(crop.heightPercent, size.height), size.height - top)
  if (!(width > 0 && height > 0)) throw new Error('裁剪区域无效，宽高必须大于 0')
  return { left, top, width, height }
}
