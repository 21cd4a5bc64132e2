import { mkdtemp, readdir, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import sharp from 'sharp'
import { afterAll, expect, test, vi } from 'vitest'
import { removeFolder } from '../../../../dev/testing/remove_folder.ts'
import { locateHelperProgram } from '../media/helper_program.ts'
import * as byFfmpeg from './image_ffmpeg_utils.ts'
import * as bySharp from './image_sharp_utils.ts'
import { imageOverlayPngBuffer, imageRotate } from './image_utils.ts'

vi.hoisted(() => (process.env.STRIVO_FLAGS = 'isHar=1'))
vi.stubEnv('STRIVO_HARMONY_FFMPEG', locateHelperProgram('ffmpeg'))

const folder = await mkdtemp(join(tmpdir(), 'ffmpeg-'))
afterAll(() => removeFolder(folder))
const at = (name: string) => join(folder, name)

const drawing = (width: number, height: number, ground: string) =>
  sharp(
    Buffer.from(`<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">
      <rect width="100%" height="100%" fill="${ground}"/><circle cx="25%" cy="30%" r="20%" fill="#d42"/>
      <path d="M0 ${height} L ${width} ${height / 2}" stroke="#000" stroke-width="3"/></svg>`),
  )
const [photo, ink, small] = [at('100%d *.jpg'), at('ink%03d.png'), at('small.png')]
const [wide, dot] = [at('wide.png'), at('dot.png')]
await drawing(301, 201, '#7ad').withMetadata({ orientation: 6 }).jpeg({ quality: 98 }).toFile(photo)
await drawing(401, 301, 'none').png({ palette: true }).toFile(ink)
await drawing(99, 51, 'none').toFile(small)
await sharp({ create: { width: 3000, height: 2, channels: 3, background: 'blue' } }).toFile(wide)
await sharp({ create: { width: 1, height: 1, channels: 3, background: 'red' } }).toFile(dot)

const PART = { left: 33, top: 55, width: 101, height: 77 }

/** Of each pixel how much it covers, and the colours that are seen of it. */
async function pixelsOf(image: string | Buffer) {
  const { data, info } = await sharp(image).ensureAlpha().raw().toBuffer({ resolveWithObject: true })
  const seen = data.map((value, place) => (place % 4 === 3 ? value : (value * (data[place | 3] ?? 0)) / 255))
  const { format } = await sharp(image).metadata()
  return { seen, kind: [format, info.width, info.height] }
}

/** The root mean square, from 0 to 255. */
async function difference(image: string | Buffer, other: string | Buffer): Promise<number> {
  const [one, two] = [await pixelsOf(image), await pixelsOf(other)]
  expect(one.kind).toEqual(two.kind)
  const squares = one.seen.reduce((sum, value, place) => sum + (value - (two.seen[place] ?? 0)) ** 2, 0)
  return Math.sqrt(squares / one.seen.length)
}

test.each<[string, string, (by: typeof byFfmpeg | typeof bySharp, target: string) => Promise<void>]>([
  ['a photo turned', '.jpg', (by, target) => by.imageRotate(photo, target)],
  ['handwriting turned', '.jpg', (by, target) => by.imageRotate(ink, target)],
  ['handwriting turned', '.webp', (by, target) => by.imageRotate(ink, target)],
  ['a part of a photo', '.jpg', (by, target) => by.imageCrop(photo, target, PART)],
  ['handwriting stretched', '.png', (by, target) => by.imageScale(ink, 333, 555, target)],
  ['a photo made smaller', '.jpg', (by, target) => by.imageCompress(photo, target, { width: 101, height: 151 }, 0.85)],
  ['handwriting on a photo', '.png', (by, target) => by.imageOverlay(photo, ink, target)],
  ['handwriting on something transparent', '.jpg', (by, target) => by.imageOverlay(small, ink, target)],
  ['a dot as JPEG', '.png', (by, target) => by.png2Jpg(dot, target)],
  ['handwriting on a line', '.png', (by, target) => by.imageOverlay(wide, ink, target)],
  ['stacked handwriting', '.png', (by, target) => by.mergeWritePng([small, ink, small], target)],
  ['stacked handwriting', '.jpg', (by, target) => by.mergeWritePng([ink, small], target)],
])('%s, as %s, looks the same with both programs', async (name, extension, draw) => {
  const [own, other] = [at(`${name}%d${extension}`), at(`${name} by library${extension}`)]
  await Promise.all([draw(byFfmpeg, own), draw(bySharp, other)])
  expect(await difference(own, other)).toBeLessThan(7)
})

test.each(['light', 'cover'] as const)('each pixel has as much %s with both programs', async (what) => {
  const [own, other] = await Promise.all([byFfmpeg.imagePixels(ink, what, folder), bySharp.imagePixels(ink, what)])
  expect([own.width, own.height, own.data.length]).toEqual([other.width, other.height, other.data.length])
  expect(own.data.filter((value, place) => Math.abs(value - (other.data[place] ?? 0)) > 20)).toHaveLength(0)
})

test('a damaged picture is a failure, not an empty one', async () => {
  const noise = { type: 'gaussian', mean: 128, sigma: 30 } as const
  const whole = await sharp({ create: { width: 200, height: 100, channels: 3, background: 'red', noise } })
    .png()
    .toBuffer()
  await writeFile(at('half.png'), whole.subarray(0, whole.length / 2))
  await expect(byFfmpeg.png2Jpg(at('half.png'), at('never.jpg'))).rejects.toThrow(/^png2Jpg failed, code=1, stderr=\S/)
  await writeFile(at('text.png'), 'x')
  await expect(byFfmpeg.getImageSize(at('text.png'))).rejects.toThrow(`无法获取图片尺寸: ${at('text.png')}`)
})

test('on OpenHarmony the core leaves pictures to ffmpeg, of which nothing remains but the result', async () => {
  const overlaid = await imageOverlayPngBuffer(photo, ink, at('temporary'))
  expect(await difference(overlaid, await bySharp.imageOverlayPngBuffer(photo, ink))).toBeLessThan(7)
  expect((await readdir(folder, { recursive: true })).filter((name) => /\.temp|image-overlay/.test(name))).toEqual([])
  vi.stubEnv('STRIVO_HARMONY_FFMPEG', at('none'))
  await expect(imageRotate(photo, at('never.png'))).rejects.toThrow(`Harmony ffmpeg not found: ${at('none')}`)
})
