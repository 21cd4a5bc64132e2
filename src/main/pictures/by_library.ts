import { readFile } from 'node:fs/promises'
import sharp from 'sharp'

/** Photos become hardly smaller with more. */
const EFFORT = 3

export async function toPng(path: string, pixels?: number): Promise<Uint8Array> {
  const picture = sharp(await readFile(path))
  return (pixels ? picture.resize(pixels, pixels, { fit: 'fill' }) : picture).png().toBuffer()
}

export async function joinPngs(strips: readonly string[], path: string): Promise<void> {
  const [first = '', last] = [strips[0], strips.at(-1)]
  const [{ height: top }, { width, height }] = await Promise.all([sharp(first).metadata(), sharp(last).metadata()])
  const whole = strips.length > 1 ? sharp([...strips], { join: { across: 1 } }) : sharp(first)
  await whole
    .extract({ left: 0, top: 0, width, height: top * (strips.length - 1) + height })
    .png({ compressionLevel: EFFORT })
    .toFile(path)
}
