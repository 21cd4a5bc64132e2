/** A picture of a whole page, however long: no window draws it at once, and nobody holds it in memory. */
import { mkdtemp, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { removeLeftover, renameWhenFree } from '../../base/node/whole_file.ts'
import { pictures } from '../pictures/index.ts'
import type { Bounds } from '../shell/desktop.ts'
import type { ShellWindow } from '../shell/window.ts'

/** In pixels of the page. Each piece crosses the pipe that all page calls use. */
const STRIP_PX = 200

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
    await (await pictures()).joinPngs(strips, beside)
    await renameWhenFree(beside, path)
  } finally {
    await Promise.all([folder, beside].map(removeLeftover))
  }
}
