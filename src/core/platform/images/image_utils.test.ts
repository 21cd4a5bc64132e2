import { mkdtemp, readdir, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import sharp from 'sharp'
import { afterAll, expect, test } from 'vitest'
import { imageCompress, imageCrop, imageRotate, mergeWritePng, png2Jpg } from './image_utils.ts'
import { removeFolder } from '../../../../dev/testing/remove_folder.ts'

const folder = await mkdtemp(join(tmpdir(), 'images-'))
afterAll(() => removeFolder(folder))
const at = (name: string) => join(folder, name)

async function draw(name: string, width: number, height: number, background: string | object): Promise<string> {
  await sharp({ create: { width, height, channels: 4, background } }).toFile(at(name))
  return at(name)
}
async function pixel(path: string, left: number, top: number): Promise<number[]> {
  const image = sharp(path).ensureAlpha().extract({ left, top, width: 1, height: 1 })
  return [...(await image.raw().toBuffer())]
}
const sizeOf = async (path: string) => {
  const { width, height, format } = await sharp(path).metadata()
  return [width, height, format]
}

test('handwriting is stacked in the middle of the widest picture, on white for JPEG', async () => {
  const sources = [await draw('wide.png', 400, 100, 'red'), await draw('narrow.png', 200, 50, 'blue')]
  await mergeWritePng(sources, at('page.png'))
  expect(await sizeOf(at('page.png'))).toEqual([400, 150, 'png'])
  expect(await pixel(at('page.png'), 99, 120)).toEqual([0, 0, 0, 0])
  expect(await pixel(at('page.png'), 100, 100)).toEqual([0, 0, 255, 255])
  await mergeWritePng(sources, at('page.jpg'))
  expect(Math.min(...(await pixel(at('page.jpg'), 20, 140)))).toBeGreaterThan(250)
  expect((await readdir(folder)).filter((name) => name.includes('temp'))).toEqual([])
  await png2Jpg(await draw('clear.png', 9, 9, { r: 0, g: 0, b: 0, alpha: 0 }), at('one.jpg'))
  expect(await pixel(at('one.jpg'), 4, 4)).toEqual([255, 255, 255, 255])
})

test('a picture of true colour without compression is read, turned, cut and made smaller like any other', async () => {
  // Two columns, red and blue; a row takes 2 x 3 bytes and two to fill up.
  const [width, height] = [2, 2100]
  const head = Buffer.alloc(54)
  head.write('BM')
  head.writeUInt32LE(54, 10)
  head.writeInt32LE(width, 18)
  head.writeInt32LE(height, 22)
  head.writeUInt16LE(24, 28)
  const rows = Buffer.alloc(8 * height, Buffer.from([0, 0, 255, 255, 0, 0, 0, 0]))
  rows.fill(0, 0, 8) // the last row is black
  await writeFile(at('two.png'), Buffer.concat([head, rows])) // notes give every picture such a name
  await imageRotate(at('two.png'), at('turned.png'))
  expect(await sizeOf(at('turned.png'))).toEqual([height, width, 'png'])
  expect(await pixel(at('turned.png'), 2000, 0)).toEqual([255, 0, 0, 255])
  expect(await pixel(at('turned.png'), 2000, 1)).toEqual([0, 0, 255, 255])
  expect(await pixel(at('turned.png'), 0, 0)).toEqual([0, 0, 0, 255])
  const half = { translateX: 50, translateY: 0, widthPercent: 50, heightPercent: 50 }
  await imageCrop(at('two.png'), at('cut.png'), half)
  expect([await sizeOf(at('cut.png')), await pixel(at('cut.png'), 0, 0)]).toEqual([
    [1, 1050, 'png'],
    [0, 0, 255, 255],
  ])
  expect(await imageCompress(at('two.png'), at('small.jpg'))).toEqual({ compressed: true, outPath: at('small.jpg') })
  expect(await sizeOf(at('small.jpg'))).toEqual([2, 2000, 'jpeg'])
})

test('a picture that is small, broken or missing stays as it is', async () => {
  await writeFile(at('broken.png'), 'x')
  for (const source of [await draw('small.png', 1620, 2000, 'red'), at('broken.png'), at('none.png')])
    expect(await imageCompress(source, at('never.jpg'))).toEqual({ compressed: false, outPath: source })
})
