/** The operations of `image_utils` on OpenHarmony, for which the picture library has no build. */
import { mkdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { imageSizeFromFile } from 'image-size/fromFile'
import type { ISize } from 'image-size/types/interface'
import { v1 as timeUuid } from 'uuid'
import { fileArgument, runHarmonyFfmpeg } from '../../../base/node/harmony_ffmpeg.ts'
import { removeLeftover } from '../../../base/node/whole_file.ts'
import type { Part, Pixels, Size } from './image_sharp_utils.ts'

/** Otherwise ffmpeg halves the resolution of colours, refuses odd sizes, and loses the transparency of palettes. */
const COLOURS = 'format=rgba'
const laidOver = (left = 0, top = 0): string => `overlay=${left}:${top}:format=rgb`
/** The white is a copy of the picture, which keeps its colour profile. */
const ON_WHITE = `split[copy][picture];[copy]lutrgb=maxval:maxval:maxval:maxval[white];[white][picture]${laidOver()}`
/** On the way to half the resolution of colours, or the last column of an odd width fades. */
const JPEG_COLOURS = 'format=yuvj444p'
const JPEG = ['-c:v', 'mjpeg', '-q:v', '2', '-pix_fmt', 'yuvj420p']
const isJpeg = (path: string): boolean => /\.jpe?g$/i.test(path)

/** As people see the picture: ffmpeg turns photos upright. */
export async function getImageSize(path: string): Promise<Size> {
  const found: Partial<ISize> = await imageSizeFromFile(path).catch(() => ({}))
  const { width, height, orientation = 1, type } = found
  if (!width || !height) throw new Error(`无法获取图片尺寸: ${path}`)
  return type === 'jpg' && orientation > 4 ? { width: height, height: width } : { width, height }
}

export const imageRotate = (source: string, target: string): Promise<void> =>
  draw('imageRotate', source, ['transpose=1'], target)

export const imageCrop = (source: string, target: string, { width, height, left, top }: Part): Promise<void> =>
  draw('imageCrop', source, [`crop=${width}:${height}:${left}:${top}`], target)

export const imageScale = (source: string, width: number, height: number, target: string): Promise<void> =>
  draw('imageScale', source, [`scale=${width}:${height}`], target)

export const png2Jpg = (source: string, target: string): Promise<void> => draw('png2Jpg', source, [], target, true)

/** A JPEG of this size. */
export const imageCompress = (source: string, target: string, { width, height }: Size): Promise<void> =>
  draw('imageCompress', source, [`scale=${width}:${height}`], target, true)

export async function imageOverlay(background: string, foreground: string, target: string): Promise<void> {
  const { width, height } = await getImageSize(foreground)
  const scale = `min(${width}/iw,${height}/ih)`
  const chain = [
    `[0:v]${COLOURS},scale='max(1,round(iw*${scale}))':'max(1,round(ih*${scale}))',${ON_WHITE}[back_scaled]`,
    `[back_scaled]pad=${width}:${height}:(ow-iw)/2:(oh-ih)/2:white[back_canvas]`,
    `[back_canvas][1:v]${laidOver()}${isJpeg(target) ? `,${JPEG_COLOURS}` : ''}[out]`,
  ]
  await compose('imageOverlay', [background, foreground].flatMap(input), chain, target)
}

/** The bytes of a PNG, which ffmpeg writes into `folder`. */
export async function imageOverlayPngBuffer(background: string, foreground: string, folder: string): Promise<Buffer> {
  if (!folder) throw new Error('OpenHarmony 图片叠加缺少临时目录')
  await mkdir(folder, { recursive: true, mode: 0o700 })
  const file = join(folder, `image-overlay-${timeUuid()}.png`)
  return contentOf(file, imageOverlay(background, foreground, file))
}

export async function imagePixels(path: string, what: 'light' | 'cover', folder: string): Promise<Pixels> {
  const size = await getImageSize(path)
  const file = join(folder, `${timeUuid()}.raw`)
  const chain = [COLOURS, what === 'light' ? ON_WHITE : 'alphaextract', 'format=gray']
  const args = ['-y', ...input(path), '-vf', chain.join(','), '-frames:v', '1', '-f', 'rawvideo', fileArgument(file)]
  return { ...size, data: await contentOf(file, runHarmonyFfmpeg(args, 'imagePixels')) }
}

/** Of a file that is only on its way. */
async function contentOf(file: string, writing: Promise<void>): Promise<Buffer> {
  try {
    await writing
    return await readFile(file)
  } finally {
    await removeLeftover(file)
  }
}

export async function mergeWritePng(sources: readonly string[], target: string): Promise<void> {
  const sizes = await Promise.all(sources.map(getImageSize))
  const width = Math.max(...sizes.map((size) => size.width))
  let height = 0
  const chain = sizes.map((size, place) => {
    const top = height
    height += size.height
    const [below, result] = [place ? `tmp${place}` : '0:v', place + 1 < sizes.length ? `tmp${place + 1}` : 'out']
    return `[${below}][${place + 1}:v]${laidOver(Math.floor((width - size.width) / 2), top)}[${result}]`
  })
  const canvas = ['-f', 'lavfi', '-i', `color=c=black@0.0:s=${width}x${height},${COLOURS}`]
  const inputs = [...canvas, ...sources.flatMap(input)]
  if (!isJpeg(target)) return compose('mergeWritePng', inputs, chain, target)
  const png = `${target}.temp.png`
  try {
    await compose('mergeWritePng', inputs, chain, png)
    await png2Jpg(png, target)
  } finally {
    await removeLeftover(png)
  }
}

function draw(label: string, source: string, filters: string[], target: string, toJpeg = isJpeg(target)) {
  const chain = [COLOURS, ...filters, ...(toJpeg ? [ON_WHITE, JPEG_COLOURS] : [])]
  return run(label, [...input(source), '-vf', chain.join(',')], target, toJpeg)
}

const compose = (label: string, inputs: readonly string[], chain: readonly string[], target: string) =>
  run(label, [...inputs, '-filter_complex', chain.join(';'), '-map', '[out]'], target)

function run(label: string, args: readonly string[], target: string, toJpeg = isJpeg(target)): Promise<void> {
  const encoding = toJpeg ? JPEG : /\.webp$/i.test(target) ? ['-c:v', 'libwebp', '-q:v', '90'] : ['-c:v', 'png']
  // a "%" in the name is no pattern for the names of many
  const output = ['-f', 'image2', '-update', '1', fileArgument(target)]
  return runHarmonyFfmpeg(['-y', ...args, '-frames:v', '1', ...encoding, ...output], label)
}

/** Its content tells the format, and here too a "%" is no pattern. */
const input = (path: string): string[] => ['-f', 'image2pipe', '-i', fileArgument(path)]
