import { expect, test } from 'vitest'
import { drawImageJob } from './draw_image_job.ts'

/** A picture whose left half is red and whose right half is blue. */
function picture(width: number, height: number): string {
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  const context = canvas.getContext('2d')
  if (!context) throw new Error('no canvas')
  for (const [i, colour] of ['red', 'blue'].entries()) {
    context.fillStyle = colour
    context.fillRect((i * width) / 2, 0, width / 2, height)
  }
  return canvas.toDataURL('image/png')
}

/** Format and size of the result, and the colours at these places of it, each a fraction of a side. */
async function look(result: string, ...places: [x: number, y: number][]) {
  const image = new Image()
  image.src = result
  await image.decode()
  const { naturalWidth: width, naturalHeight: height } = image
  const context = Object.assign(document.createElement('canvas'), { width, height }).getContext('2d')
  context?.drawImage(image, 0, 0)
  const colours = places.map(([x, y]) => {
    const [red = 0, green = 0, blue = 0] = context?.getImageData(x * width, y * height, 1, 1).data ?? []
    if (red > 200 && green > 200) return 'white'
    return red > 200 ? 'red' : blue > 200 ? 'blue' : 'black'
  })
  return [/^data:image\/(\w+)/.exec(result)?.[1], width, height, ...colours]
}

const LIMITS = { maxWidth: 1620, maxHeight: 2000, maxFileSize: 1_048_576, quality: 0.85 }

test('a picture is compressed only when it is too large', async () => {
  const compress = (width: number, height: number, fileSize: number) =>
    drawImageJob({
      eventId: '1',
      what: 'compressImage',
      data: { imagePath: picture(width, height), fileSize, ...LIMITS },
    })
  expect(await compress(1620, 2000, 1_048_576)).toBe('')
  expect(await look(await compress(3240, 2000, 1))).toEqual(['jpeg', 1620, 1000])
  expect(await look(await compress(40, 20, 1_048_577))).toEqual(['jpeg', 40, 20])
})

test.each([
  [
    'imageRotate',
    { imagePath: picture(100, 50), width: 100, height: 50, extname: '.PNG' },
    ['png', 50, 100, 'red', 'blue'],
  ],
  ['png2Jpg', { srcPath: picture(100, 50), width: 100, height: 100 }, ['jpeg', 100, 100, 'red', 'white']],
  [
    'mergePngImage',
    { srcPath: [picture(100, 50), picture(20, 50)], width: 100, height: 100 },
    ['jpeg', 100, 100, 'red', 'red'],
  ],
  ['imageScale', { inputImage: picture(100, 50), w: 960, h: 1080 }, ['jpeg', 1920, 1080, 'black', 'black']],
  [
    'imageOverlay',
    { backImage: picture(100, 50), foreImage: picture(10, 10), width: 300, height: 100 },
    ['jpeg', 300, 100, 'red', 'black'],
  ],
])('%s', async (what, data, expected) => {
  expect(await look(await drawImageJob({ eventId: '1', what, data }), [0.01, 0.05], [0.01, 0.95])).toEqual(expected)
})

test('an unknown job, and a picture that is missing among several, fail', async () => {
  await expect(drawImageJob({ eventId: '1', what: 'constructor', data: {} })).rejects.toThrow('no such job')
  const data = { srcPath: [picture(10, 10), 'data:image/png;base64,x'], width: 10, height: 10 }
  await expect(drawImageJob({ eventId: '1', what: 'mergePngImage', data })).rejects.toThrow('at index 1')
})
