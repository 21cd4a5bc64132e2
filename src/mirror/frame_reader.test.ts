import sharp from 'sharp'
import { expect, test } from 'vitest'
import { Random } from '../../dev/bench/random.ts'
import { frame, type FrameFormat, textHeader } from '../../dev/notebook/notebook.ts'
import { FrameReader } from './frame_reader.ts'

/** Noise, so that every byte value occurs, with a small picture inside each large one. */
const thumbnail = await sharp({ create: { width: 90, height: 90, channels: 3, background: '#abc' } })
  .jpeg()
  .toBuffer()
const pictures = await Promise.all(
  [120, 90, 200].map(async (width) => {
    const noise = { type: 'gaussian', mean: 128, sigma: 60 } as const
    const picture = await sharp({ create: { width, height: 140, channels: 3, noise, background: '#fff' } })
      .jpeg({ quality: 95, progressive: width === 90 })
      .toBuffer()
    const segment = Buffer.concat([Buffer.from([0xff, 0xe1, 0, 0]), thumbnail])
    segment.writeUInt16BE(thumbnail.length + 2, 2)
    return Buffer.concat([picture.subarray(0, 2), segment, picture.subarray(2)])
  }),
)

/** The pictures that the reader finds, by their number here; -1 for any other. */
function read(format: number, stream: Buffer, sizeOfChunk: () => number): { found: number[]; answers: string[] } {
  const found: number[] = []
  const answers: string[] = []
  const reader = new FrameReader({
    format: () => format,
    onPicture: (picture) => found.push(pictures.findIndex((one) => one.equals(picture))),
    answer: (text) => answers.push(text),
  })
  for (let place = 0; place < stream.length;) {
    const end = place + Math.max(1, Math.floor(sizeOfChunk()))
    reader.read(stream.subarray(place, end))
    place = end
  }
  return { found, answers }
}

const seed = Number(process.env['VITE_FRESH_SEED'] ?? 1)
const random = new Random(seed)
const CUTS = {
  'all at once': () => Infinity,
  'byte by byte': () => 1,
  [`at random, seed ${seed}`]: () => 1 + random.next() ** 4 * 30_000,
  'as the network does': () => 1448,
}
const FORMATS: readonly FrameFormat[] = [0, 1, 2]
const KEEPALIVE = textHeader({ req: 'keepalive', id: 7 })

test.each(FORMATS.flatMap((format) => Object.entries(CUTS).map(([cut, size]) => [format, cut, size] as const)))(
  'form %i, cut %s: every picture arrives as it was sent',
  (format, _cut, size) => {
    const order = [0, 1, 2, 1, 0]
    const stream = order.flatMap((which) => [
      ...(format === 1 ? [KEEPALIVE] : []),
      ...(format === 2 ? [frame(2, Buffer.alloc(0))] : []),
      frame(format, pictures[which] ?? Buffer.alloc(0)),
    ])
    const { found, answers } = read(format, Buffer.concat(stream), size)
    expect(found).toEqual(order)
    expect(answers).toEqual(format === 1 ? order.map(() => '{"id":7,"rsp":"keepalive"}') : [])
  },
)

const [first = Buffer.alloc(0), second = Buffer.alloc(0)] = pictures
const LONG_HEADER = textHeader({ req: 'datalength', note: 'x'.repeat(1000), data: { dataLength: 10 } })

test.each([
  ['a picture that was cut short', 0, [first.subarray(0, 4000), second, first]],
  ['a picture that was cut short', 1, [frame(1, first).subarray(0, 4000), frame(1, second), frame(1, first)]],
  ['a picture that was cut short', 2, [frame(2, first).subarray(0, 4000), frame(2, second), frame(2, first)]],
  ['bytes of no use', 0, [Buffer.from('noise'), second, Buffer.from([0xff]), first]],
  ['a header that never ends', 1, [LONG_HEADER, frame(1, second), Buffer.from('===?==='), frame(1, first)]],
  [
    'a length that nobody can mean',
    1,
    [textHeader({ req: 'datalength', data: { dataLength: 2e9 } }), frame(1, second), frame(1, first)],
  ],
  ['bytes of no use', 2, [Buffer.from('noise'), frame(2, second), frame(2, Buffer.from('none')), frame(2, first)]],
])('after %s in form %i the next pictures show', (_case, format, parts) => {
  for (const size of Object.values(CUTS)) expect(read(format, Buffer.concat(parts), size).found).toEqual([1, 0])
})

test('a form that is not known shows nothing', () => {
  expect(read(3, first, () => Infinity).found).toEqual([])
})
