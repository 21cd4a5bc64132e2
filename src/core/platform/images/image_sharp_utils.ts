/** The operations of `image_utils` with the picture library. Photos are taken as people see them: upright. */
import { extname } from 'node:path'
import { openImage } from './bmp.ts'
import { type Sharp, sharp } from './sharp.ts'

export interface Size {
  readonly width: number
  readonly height: number
}

/** In pixels. */
export interface Part extends Size {
  readonly left: number
  readonly top: number
}

/** A byte for each. */
export interface Pixels extends Size {
  readonly data: Uint8Array
}

const QUALITY = 90
const WHITE = { r: 255, g: 255, b: 255, alpha: 1 }

export async function getImageSize(path: string): Promise<Size> {
  const { autoOrient } = await (await openImage(path)).metadata()
  return autoOrient
}

export async function imageRotate(source: string, target: string): Promise<void> {
  const picture = await (await upright(source)).png({ compressionLevel: 0 }).toBuffer()
  await write(sharp()(picture).rotate(90), target)
}

export const imageCrop = async (source: string, target: string, part: Part): Promise<void> =>
  write((await upright(source)).extract({ ...part }), target)

export const imageOverlay = async (background: string, foreground: string, target: string): Promise<void> =>
  write(await overlay(background, foreground), target)

export const imageOverlayPngBuffer = async (background: string, foreground: string): Promise<Buffer> =>
  (await overlay(background, foreground)).png().toBuffer()

export const imageScale = async (source: string, width: number, height: number, target: string): Promise<void> =>
  write((await upright(source)).resize(width, height, { fit: 'fill' }), target)

export const png2Jpg = async (source: string, target: string): Promise<void> =>
  writeJpeg(await upright(source), target, QUALITY)

/** A JPEG of this size; `quality` is from 0 to 1. */
export const imageCompress = async (source: string, target: string, size: Size, quality: number): Promise<void> =>
  writeJpeg((await upright(source)).resize({ ...size, fit: 'fill' }), target, quality * 100)

export async function mergeWritePng(sources: readonly string[], target: string): Promise<void> {
  const sizes = await Promise.all(sources.map(getImageSize))
  const width = Math.max(...sizes.map((size) => size.width))
  let height = 0
  const layers = sizes.map((size, place) => {
    const top = height
    height += size.height
    return { input: sources[place], autoOrient: true, top, left: Math.floor((width - size.width) / 2) }
  })
  await write(sharp()({ create: { width, height, channels: 4, background: '#0000' } }).composite(layers), target)
}

export async function imagePixels(path: string, what: 'light' | 'cover'): Promise<Pixels> {
  const image = await upright(path)
  const wanted =
    what === 'light' ? image.flatten({ background: WHITE }).greyscale() : image.ensureAlpha().extractChannel('alpha')
  const { data, info } = await wanted.raw().toBuffer({ resolveWithObject: true })
  return { data, width: info.width, height: info.height }
}

const upright = async (path: string): Promise<Sharp> => (await openImage(path)).autoOrient()

async function overlay(background: string, foreground: string): Promise<Sharp> {
  const size = await getImageSize(foreground)
  const fitted = (await upright(background))
    .resize({ ...size, fit: 'contain', background: WHITE })
    .flatten({ background: WHITE })
  return fitted.composite([{ input: foreground, autoOrient: true, left: 0, top: 0 }])
}

async function writeJpeg(image: Sharp, target: string, quality: number): Promise<void> {
  await image.flatten({ background: WHITE }).jpeg({ quality }).toFile(target)
}

/** The target's extension decides the format. */
async function write(image: Sharp, target: string): Promise<void> {
  const extension = extname(target).toLowerCase()
  if (extension === '.jpg' || extension === '.jpeg') await writeJpeg(image, target, QUALITY)
  else await (extension === '.webp' ? image.webp({ quality: QUALITY }) : image.png()).toFile(target)
}
