import { extname } from 'node:path'
import sharp, { type Sharp } from 'sharp'
import { LOG_ERR } from '../logging/core_log.ts'

/** Percentages of the picture's width and height. */
export interface CropRectangle {
  readonly translateX: number
  readonly translateY: number
  readonly widthPercent: number
  readonly heightPercent: number
}

const QUALITY = 90

/** Writes the picture, as people see it, turned by 90 degrees clockwise. */
export async function imageRotate(source: string, target: string): Promise<0> {
  try {
    return await write(sharp(await sharp(source).autoOrient().toBuffer()).rotate(90), target)
  } catch (error) {
    LOG_ERR('imageRotate error', error)
    throw error
  }
}

export async function imageCrop(source: string, target: string, crop: CropRectangle): Promise<0> {
  try {
    const image = sharp(source).autoOrient()
    const { autoOrient } = await image.metadata()
    return await write(image.extract(pixels(crop, autoOrient)), target)
  } catch (error) {
    LOG_ERR('imageCrop error', error)
    throw error
  }
}

/** Draws the foreground over the background, which is fitted into the foreground's size on white. */
export async function imageOverlay(background: string, foreground: string, target: string): Promise<0> {
  try {
    const { width, height } = await sharp(foreground).metadata()
    const white = { r: 255, g: 255, b: 255, alpha: 1 }
    const fitted = sharp(background)
      .resize({ width, height, fit: 'contain', background: white })
      .flatten({ background: white })
    return await write(fitted.composite([{ input: foreground, left: 0, top: 0 }]), target)
  } catch (error) {
    LOG_ERR('imageOverlay error', error)
    throw error
  }
}

/** In pixels, as the file stores it. */
export const imageWidth = async (path: string): Promise<number> => (await sharp(path).metadata()).width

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
