import { open } from 'node:fs/promises'
import { type Sharp, sharp } from './sharp.ts'

const BLUE_FIRST: [[number, number, number], [number, number, number], [number, number, number]] = [
  [0, 0, 1],
  [0, 1, 0],
  [1, 0, 0],
]

/** Opens a picture of any format that notes take, whatever its name says; the picture library does not know BMP. */
export async function openImage(path: string): Promise<Sharp> {
  const file = await open(path)
  try {
    const { buffer } = await file.read(Buffer.alloc(2), 0, 2, 0)
    return buffer.toString('latin1') === 'BM' ? bitmap(await file.readFile()) : sharp()(path)
  } finally {
    await file.close()
  }
}

/** Uncompressed true colour, which is what programs write. Rows begin at a multiple of four bytes. */
function bitmap(file: Buffer): Sharp {
  const [start, width, rows] = [file.readUInt32LE(10), file.readInt32LE(18), file.readInt32LE(22)]
  const [bits, compression] = [file.readUInt16LE(28), file.readUInt32LE(30)]
  const height = Math.abs(rows)
  const stride = Math.ceil((width * bits) / 32) * 4
  const isKnown = (bits === 24 && compression === 0) || (bits === 32 && (compression === 0 || compression === 3))
  if (!isKnown || width <= 0 || start + stride * height > file.length) throw new Error('unknown kind of BMP')
  const channels = bits === 32 ? 4 : 3
  const pixels = Buffer.allocUnsafe(width * height * channels)
  for (let row = 0; row < height; row++) {
    const from = start + (rows > 0 ? height - 1 - row : row) * stride
    file.copy(pixels, row * width * channels, from, from + width * channels)
  }
  const image = sharp()(pixels, { raw: { width, height, channels } })
  return (channels === 4 ? image.removeAlpha() : image).recomb(BLUE_FIRST)
}
