import { stat } from 'node:fs/promises'
import { extname } from 'node:path'
import { LOG_ERR, LOG_WRN } from '../logging/core_log.ts'
import { openImage } from './bmp.ts'
import { type Sharp, sharp } from './sharp.ts'

/** Percentages of the picture's width and height. */
export interface CropRectangle {
  readonly translateX: number
  readonly translateY: number
  readonly widthPercent: number
  readonly heightPercent: number
}

/** A picture that is larger is stored smaller: pixels, bytes, and the JPEG quality from 0 to 1. */
export const IMAGE_COMPRESS_CONFIG = { maxWidth: 1620, maxHeight: 2000, maxFileSize: 1_048_576, quality: 0.85 } as const

const QUALITY = 90
const WHITE = { r: 255, g: 255, b: 255, alpha: 1 }
const NOTHING = { r: 0, g: 0, b: 0, alpha: 0 }

/** Writes the picture, as people see it, turned by 90 degrees clockwise. */
export const imageRotate = (source: string, target: string): Promise<0> =>
  job('imageRotate', async () => {
    const upright = await (await openImage(source)).autoOrient().png({ compressionLevel: 0 }).toBuffer()
    return write(sharp()(upright).rotate(90), target)
  })

export const imageCrop = (source: string, target: string, crop: CropRectangle): Promise<0> =>
  job('imageCrop', async () => {
    const image = (await openImage(source)).autoOrient()
    const { autoOrient } = await image.metadata()
    return write(image.extract(pixels(crop, autoOrient)), target)
  })

/** Draws the foreground over the background, which is fitted into the foreground's size on white. */
export const imageOverlay = (background: string, foreground: string, target: string): Promise<0> =>
  job('imageOverlay', async () => write(await overlay(background, foreground), target))

/** The same picture as the bytes of a PNG. */
export const imageOverlayPngBuffer = async (background: string, foreground: string): Promise<Buffer> =>
  (await overlay(background, foreground)).png().toBuffer()

/** Stretches the picture to exactly this size. */
export const imageScale = (source: string, width: number, height: number, target: string): Promise<0> =>
  job('imageScale', async () =>
    write((await openImage(source)).autoOrient().resize(width, height, { fit: 'fill' }), target),
  )

/** Writes the picture as JPEG on white. */
export const png2Jpg = (source: string, target: string): Promise<0> =>
  job('png2Jpg', async (): Promise<0> => {
    await sharp()(source).flatten({ background: WHITE }).jpeg({ quality: QUALITY }).toFile(target)
    return 0
  })

/** Stacks the pictures from top to bottom, narrower ones in the middle: on white for JPEG, else on nothing. */
export const mergeWritePng = (sources: readonly string[], target: string): Promise<0> =>
  job('mergeWritePng', async () => {
    if (!sources.length) throw new Error('mergeWritePng srcPath is empty')
    const sizes = await Promise.all(sources.map(imageSize))
    const width = Math.max(...sizes.map((size) => size.width))
    let height = 0
    const layers = sizes.map((size, place) => {
      const top = height
      height += size.height
      return { input: sources[place], top, left: Math.floor((width - size.width) / 2) }
    })
    const background = /\.jpe?g$/i.test(target) ? WHITE : NOTHING
    return write(sharp()({ create: { width, height, channels: 4, background } }).composite(layers), target)
  })

/** Writes a smaller copy of a picture that is too large. Otherwise, and when that fails, the source is the result. */
export async function imageCompress(source: string, target: string): Promise<{ compressed: boolean; outPath: string }> {
  const { maxWidth, maxHeight, maxFileSize, quality } = IMAGE_COMPRESS_CONFIG
  const kept = { compressed: false, outPath: source }
  try {
    const image = await openImage(source)
    const [{ size }, { autoOrient }] = await Promise.all([stat(source), image.metadata()])
    if (autoOrient.width <= maxWidth && autoOrient.height <= maxHeight && size <= maxFileSize) return kept
    const smaller = image
      .autoOrient()
      .resize({ width: maxWidth, height: maxHeight, fit: 'inside', withoutEnlargement: true })
      .flatten({ background: WHITE })
      .jpeg({ quality: quality * 100 })
    await job('imageCompress', () => smaller.toFile(target))
    return { compressed: true, outPath: target }
  } catch (error) {
    LOG_WRN('图片压缩失败，使用原图', error)
    return kept
  }
}

/**
 * A photo that the camera has stored on its side, set upright; undefined for any other picture. Chromium prints such a
 * file as bare pixels, which take ten times the room.
 */
export async function uprightPhoto(path: string): Promise<Buffer | undefined> {
  const image = sharp()(path)
  const { format, orientation = 1 } = await image.metadata()
  return format === 'jpeg' && orientation !== 1 ? image.autoOrient().jpeg({ quality: QUALITY }).toBuffer() : undefined
}

/** In pixels, as the file stores it. */
export async function imageSize(path: string): Promise<{ width: number; height: number }> {
  const { width, height } = await sharp()(path).metadata()
  return { width, height }
}

export const imageWidth = async (path: string): Promise<number> => (await imageSize(path)).width

async function overlay(background: string, foreground: string): Promise<Sharp> {
  const size = await imageSize(foreground)
  const fitted = sharp()(background)
    .resize({ ...size, fit: 'contain', background: WHITE })
    .flatten({ background: WHITE })
  return fitted.composite([{ input: foreground, left: 0, top: 0 }])
}

/** Pictures share a handful of threads with all file work, and must leave it some. */
const PICTURES_AT_ONCE = 2
const waiting: (() => void)[] = []
let running = 0

async function job<T>(name: string, work: () => Promise<T>): Promise<T> {
  if (running < PICTURES_AT_ONCE) running++
  else await new Promise<void>((begin) => waiting.push(begin))
  try {
    return await work()
  } catch (error) {
    LOG_ERR(`${name} error`, error)
    throw error
  } finally {
    const next = waiting.shift()
    if (next) next()
    else running--
  }
}

function pixels(crop: CropRectangle, size: { width: number; height: number }) {
  if (!size.width || !size.height) throw new Error('无法获取图片尺寸')
  const part = (percent: number, whole: number) => Math.round((Number(percent) / 100) * whole)
  const left = Math.min(Math.max(part(crop.translateX, size.width), 0), size.width)
  const top = Math.min(Math.max(part(crop.translateY, size.height), 0), size.height)
  const width = Math.min(part(crop.widthPercent, size.width), size.width - left)
  const height = Math.min(part(crop.heightPercent, size.height), size.height - top)
  if (!(width > 0 && height > 0)) throw new Error('裁剪区域无效，宽高必须大于 0')
  return { left, top, width, height }
}

/** The target's extension decides the format. */
async function write(image: Sharp, target: string): Promise<0> {
  const extension = extname(target).toLowerCase()
  const encoded =
    extension === '.jpg' || extension === '.jpeg'
      ? image.jpeg({ quality: QUALITY })
      : extension === '.webp'
        ? image.webp({ quality: QUALITY })
        : image.png()
  await encoded.toFile(target)
  return 0
}
