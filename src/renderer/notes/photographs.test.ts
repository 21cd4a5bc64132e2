import { expect, test } from 'vitest'
import { findPhotographs } from './photographs.ts'

/** A white page with what is drawn on it. */
function pageWith(...drawn: { left: number; top: number; right: number; bottom: number; colour: number }[]) {
  const [width, height] = [160, 200]
  const data = new Uint8ClampedArray(width * height * 4).fill(255)
  for (const { left, top, right, bottom, colour } of drawn)
    for (let y = top; y < bottom; y++) data.fill(colour, (y * width + left) * 4, (y * width + right) * 4)
  return { data, width, height, colorSpace: 'srgb' } as ImageData
}

test('finds photographs to the pixel, whatever is white in them, and takes no writing for one', () => {
  const photograph = { left: 13, top: 50, right: 147, bottom: 121 }
  const strokes = Array.from({ length: 12 }, (_, at) => ({
    left: 10,
    top: 130 + at * 5,
    right: 150,
    bottom: 133 + at * 5,
    colour: 20,
  }))
  const title = { left: 10, top: 10, right: 150, bottom: 22, colour: 0 }
  const page = pageWith(
    title,
    ...strokes,
    { ...photograph, colour: 120 },
    { ...photograph, left: 60, right: 90, top: 70, bottom: 100, colour: 255 },
  )
  expect(findPhotographs(page)).toEqual([photograph])
})
