/** The operations of `image_utils` on OpenHarmony, for which the picture library has no build. */
import { mkdir, readFile, rm } from 'node:fs/promises'
import { extname, join } from 'node:path'
import type { ISize } from 'image-size/types/interface'
import { imageSizeFromFile } from 'image-size/fromFile'
import { v1 as timeUuid } from 'uuid'
import { fileArgument, runHarmonyFfmpeg } from '../media/harmony_ffmpeg.ts'
import type { Part, Size } from './image_sharp_utils.ts'

/** Otherwise ffmpeg halves the resolution of colours, refuses odd sizes, and loses the transparency of palettes. */
const COLOURS = 'format=rgba'
const laidOver = (left: number | string, top: number | string): string => `overlay=${left}:${top}:format=rgb`

/** As people see the picture: ffmpeg turns photos upright. */
export async function getImageSize(path: string): Promise<Size> {
  const found: Partial<ISize> = await imageSizeFromFile(path).catch(() => ({}))
  const { width, height, orientation = 1, type } = found
  if (!width || !height) throw new Error(`无法获取图片尺寸: ${path}`)
  return type === 'jpg' && orientation > 4 ? { width: height, height: width } : { width, height }
}

export const imageRotate = (source: string, target: string): Promise<void> =>
  draw('imageRotate', source, 'transpose=1', target)

export const imageCrop = (source: string, target: string, { width, height, left, top }: Part): Promise<void> =>
  draw('imageCrop', source, `crop=${width}:${height}:${left}:${top}`, target)

export const imageScale = (source: string, width: number, height: number, target: string): Promise<void> =>
  draw('imageScale', source, `scale=${width}:${height}`, target)

export async function imageOverlay(background: string, foreground: string, target: string): Promise<void> {
  const { width, height } = await getImageSize(foreground)
  const scale = `min(${width}/iw,${height}/ih)`
  const chain = [
    `[0:v]${COLOURS},scale='max(1,round(iw*${scale}))':'max(1,round(ih*${scale}))'[back_scaled]`,
    `color=white:s=${width}x${height}[white]`,
    `[white][back_scaled]${laidOver('(W-w)/2', '(H-h)/2')}[back_canvas]`,
    `[back_canvas][1:v]${laidOver(0, 0)}[out]`,
  ]
  await compose('imageOverlay', [background, foreground].flatMap(input), chain, [
    ...encoding(target),
    ...output(target),
  ])
}

/** The bytes of a PNG, which ffmpeg writes into `folder`. */
export async function imageOverlayPngBuffer(background: string, foreground: string, folder: string): Promise<Buffer> {
  if (!folder) throw new Error('OpenHarmony 图片叠加缺少临时目录')
  await mkdir(folder, { recursive: true, mode: 0o700 })
  const file = join(folder, `image-overlay-${timeUuid()}.png`)
  try {
    await imageOverlay(background, foreground, file)
    return await readFile(file)
  } finally {
    await rm(file, { force: true })
  }
}

export const png2Jpg = (source: string, target: string): Promise<void> => onWhite('png2Jpg', source, COLOURS, target)

/** A JPEG of this size. */
export const imageCompress = (source: string, target: string, { width, height }: Size): Promise<void> =>
  onWhite('imageCompress', source, `${COLOURS},scale=${width}:${height}`, target)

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
  const isJpeg = /\.jpe?g$/i.test(target)
  const png = isJpeg ? `${target}.temp.png` : target
  try {
    await compose('mergeWritePng', [...canvas, ...sources.flatMap(input)], chain, ['-c:v', 'png', ...output(png)])
    if (isJpeg) await png2Jpg(png, target)
  } finally {
    if (isJpeg) await rm(png, { force: true })
  }
}

const draw = (label: string, source: string, filter: string, target: string): Promise<void> =>
  runHarmonyFfmpeg(
    ['-y', ...input(source), '-vf', `${COLOURS},${filter}`, '-frames:v', '1', ...encoding(target), ...output(target)],
    label,
  )

const onWhite = (label: string, source: string, filter: string, target: string): Promise<void> =>
  compose(
    label,
    ['-f', 'lavfi', '-i', 'color=c=white', ...input(source)],
    [
      `[1:v]${filter}[picture]`,
      '[0:v][picture]scale2ref[bg][fg]',
      `[bg][fg]${laidOver(0, 0)}:shortest=1,format=yuvj420p[out]`,
    ],
    ['-q:v', '2', ...output(target)],
  )

const compose = (label: string, inputs: readonly string[], chain: readonly string[], rest: readonly string[]) =>
  runHarmonyFfmpeg(
    ['-y', ...inputs, '-filter_complex', chain.join(';'), '-map', '[out]', '-frames:v', '1', ...rest],
    label,
  )

/** Its content tells the format, and a "%" in its name is no pattern for the names of many. */
const input = (path: string): string[] => ['-f', 'image2pipe', '-i', fileArgument(path)]
const output = (path: string): string[] => ['-f', 'image2', '-update', '1', fileArgument(path)]

/** The target's extension decides the format. */
function encoding(target: string): string[] {
  const extension = extname(target).toLowerCase()
  if (extension === '.jpg' || extension === '.jpeg') return ['-q:v', '2', '-pix_fmt', 'yuvj420p']
  return extension === '.webp' ? ['-c:v', 'libwebp', '-q:v', '90'] : ['-c:v', 'png']
}
