import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import sharp from 'sharp'
import { expect, onTestFinished, test } from 'vitest'
import { removeFolder } from '../../../dev/testing/remove_folder.ts'
import { joinPngs } from './long_picture.ts'

test.each([[[60, 60, 7]], [[7]]])('strips of %j pixels lie below each other as they are', async (heights) => {
  const folder = mkdtempSync(join(tmpdir(), 'strips-'))
  onTestFinished(() => removeFolder(folder))
  const noise = { type: 'gaussian', mean: 128, sigma: 40 } as const
  const strips = await Promise.all(
    heights.map(async (height, place) => {
      const strip = join(folder, `${place}.png`)
      await sharp({ create: { width: 50, height, channels: 3, background: '#fff', noise } }).toFile(strip)
      return strip
    }),
  )
  const path = join(folder, 'whole.png')
  await joinPngs(strips, path)
  const raw = (image: string) => sharp(image).removeAlpha().raw().toBuffer()
  expect((await raw(path)).equals(Buffer.concat(await Promise.all(strips.map(raw))))).toBe(true)
})
