import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import sharp from 'sharp'
import { expect, onTestFinished, test, vi } from 'vitest'
import { removeFolder } from '../../../dev/testing/remove_folder.ts'
import { locateHelperProgram } from '../../core/platform/media/helper_program.ts'
import * as byFfmpeg from './by_ffmpeg.ts'
import * as byLibrary from './by_library.ts'

vi.stubEnv('STRIVO_HARMONY_FFMPEG', locateHelperProgram('ffmpeg'))

const raw = (image: string) => sharp(image).removeAlpha().raw().toBuffer()

function makeFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), 'pictures-'))
  onTestFinished(() => removeFolder(folder))
  return folder
}

test.each([
  ['the library', byLibrary, [60, 60, 7]],
  ['the library', byLibrary, [7]],
  ['ffmpeg', byFfmpeg, [60, 60, 7]],
  ['ffmpeg', byFfmpeg, [7]],
])('by %s strips lie below each other as they are', async (_name, { joinPngs }, heights) => {
  const folder = makeFolder()
  const noise = { type: 'gaussian', mean: 128, sigma: 40 } as const
  const strips = await Promise.all(
    heights.map(async (height, place) => {
      const strip = join(folder, `${place}.png`)
      await sharp({ create: { width: 50, height, channels: 3, background: '#fff', noise } }).toFile(strip)
      return strip
    }),
  )
  const path = join(folder, 'whole.png.part')
  await joinPngs(strips, path)
  expect((await raw(path)).equals(Buffer.concat(await Promise.all(strips.map(raw))))).toBe(true)
})

test.each([
  ['the library', byLibrary],
  ['ffmpeg', byFfmpeg],
])('by %s a photo becomes a PNG, as large as it is or squeezed into a square', async (_name, { toPng }) => {
  const photo = join(makeFolder(), '100%d *.png') // notes name photos so, too
  await sharp({ create: { width: 90, height: 40, channels: 3, background: '#47a' } })
    .jpeg()
    .toFile(photo)
  for (const [pixels, size] of [
    [undefined, { width: 90, height: 40 }],
    [20, { width: 20, height: 20 }],
  ] as const)
    expect(await sharp(await toPng(photo, pixels)).metadata()).toMatchObject({ format: 'png', ...size })
})
