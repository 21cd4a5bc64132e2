import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import sharp from 'sharp'
import { expect, onTestFinished, test } from 'vitest'
import { removeFolder } from '../../../dev/testing/remove_folder.ts'
import { joinPngs } from './long_picture.ts'

test('strips lie below each other, pixel by pixel, however each was packed', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'strips-'))
  onTestFinished(() => removeFolder(folder))
  const noise = { type: 'gaussian', mean: 128, sigma: 40 } as const
  const heights = [40, 60, 7]
  const strips = await Promise.all(
    heights.map((height) =>
      sharp({ create: { width: 50, height, channels: 3, background: '#fff', noise } })
        .blur(2)
        .png({ adaptiveFiltering: true })
        .toBuffer(),
    ),
  )
  const path = join(folder, 'whole.png')
  await joinPngs(
    (async function* () {
      yield* strips
    })(),
    path,
  )
  const raw = (image: string | Buffer) => sharp(image).removeAlpha().raw().toBuffer()
  expect((await sharp(path).metadata()).height).toBe(107)
  expect((await raw(path)).equals(Buffer.concat(await Promise.all(strips.map(raw))))).toBe(true)
})
