/**
 * The notebook of mirror.ts: 30 pictures a second, as large as a full page of handwriting. Black squares at the top tell
 * a picture's number within its round. At the end it prints when each one has left, as JSON.
 */
import sharp from 'sharp'
import { delay } from '../../src/base/async.ts'
import { frame, Notebook } from '../notebook/notebook.ts'
import { NOTEBOOK_ADDRESS } from '../notebook/network.ts'
import { BITS, ROUND, SQUARE_PX } from './cast_numbers.ts'

const [, , seconds = '60'] = process.argv
const FRAMES_A_SECOND = 30
const NOISE_HEIGHT = 280 // makes some 200 KB

const noise = await sharp({
  create: {
    width: 1404,
    height: NOISE_HEIGHT,
    channels: 3,
    background: '#fff',
    noise: { type: 'gaussian', mean: 200, sigma: 25 },
  },
})
  .png()
  .toBuffer()
const black = { create: { width: SQUARE_PX, height: SQUARE_PX, channels: 3, background: '#000' } } as const
const pictures = await Promise.all(
  Array.from({ length: ROUND }, (_none, number) => {
    const squares = BITS.filter((bit) => number & (1 << bit))
    return sharp({ create: { width: 1404, height: 1872, channels: 3, background: '#fff' } })
      .composite([
        { input: noise, left: 0, top: 1000 },
        ...squares.map((bit) => ({ input: black, left: bit * SQUARE_PX, top: 0 })),
      ])
      .jpeg({ quality: 85 })
      .toBuffer()
  }),
)

const notebook = await Notebook.start(NOTEBOOK_ADDRESS, '255.255.255.255')
const { data } = await notebook.find(2)
await notebook.ask('startcast', { clientVersion: 2 })
const connection = await notebook.openFrames(String(data?.['ip']))
const sent: number[] = []
const start = Date.now()
const count = Number(seconds) * FRAMES_A_SECOND
while (sent.length < count) {
  const wait = start + (sent.length * 1000) / FRAMES_A_SECOND - Date.now()
  if (wait > 0) await delay(wait)
  if (sent.length % FRAMES_A_SECOND === 0) notebook.send({ req: 'keepalive' })
  const picture = pictures[sent.length % ROUND] ?? Buffer.alloc(0)
  sent.push(Date.now())
  connection.write(frame(2, picture))
}
await delay(1000)
const bytes = pictures.reduce((sum, picture) => sum + picture.length, 0) / ROUND
console.log(JSON.stringify({ sent, bytes }))
notebook.close()
