/** A picture of a whole page, however long: no window draws it at once, and nobody holds it in memory. */
import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { renameWhenFree } from '../../base/node/whole_file.ts'
import type { Bounds } from '../shell/desktop.ts'
import type { ShellWindow } from '../shell/window.ts'

/** In pixels of the page. Each piece crosses the pipe that all page calls use. */
const STRIP_PX = 200
/** Photos become hardly smaller with more effort. */
const EFFORT = 3

/** Writes the part of the page as a PNG with `scale` pixels for each of the page's. The file is whole or not there. */
export async function captureToFile(window: ShellWindow, part: Bounds, scale: number, path: string): Promise<void> {
  const beside = `${path}.${process.pid}-${Date.now()}.part`
  const folder = await mkdtemp(join(tmpdir(), 'strivo-strips-'))
  try {
    const strips: string[] = []
    for (let top = 0; top < part.height; top += STRIP_PX) {
      const clip = { ...part, y: part.y + top, height: Math.min(STRIP_PX, part.height - top) }
      const strip = join(folder, `${top}.png`)
      await writeFile(strip, await window.capture(clip, scale))
      strips.push(strip)
    }
    await joinPngs(strips, beside)
    await renameWhenFree(beside, path)
  } finally {
    await Promise.all([folder, beside].map((one) => rm(one, { recursive: true, force: true })))
  }
}

/** One picture of strips from top to bottom, of which only the last one may be lower than the others. */
export async function joinPngs(strips: string[], path: string): Promise<void> {
  // a large library, which would hold up every start
  const { default: sharp } = await import('sharp')
  const [first = '', last] = [strips[0], strips.at(-1)]
  const [{ height: top }, { width, height }] = await Promise.all([sharp(first).metadata(), sharp(last).metadata()])
  const whole = strips.length > 1 ? sharp(strips, { join: { across: 1 } }) : sharp(first)
  await whole
    .extract({ left: 0, top: 0, width, height: top * (strips.length - 1) + height })
    .png({ compressionLevel: EFFORT })
    .toFile(path)
}
