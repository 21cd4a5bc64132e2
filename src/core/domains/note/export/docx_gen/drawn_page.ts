import type { FilesByRole } from '../../../../../base/model/mixture_note_model.ts'
import { sharp } from '../../../../platform/images/sharp.ts'
import { LARGEST_PICTURE, pngPicture, type Pictures } from './pictures.ts'
import type { ImageNode } from './word_json.ts'

/** Below what is written, as a part of the page's width. */
const MARGIN = 0.02
/** The part of a sheet in which the gap between two lines is looked for. */
const CUT_WITHIN = 0.3
const PAPER = 240

/** A drawn page down to the last stroke on it, in as many pictures as it needs sheets. */
export async function drawnPagePictures(
  file: string,
  tiles: FilesByRole,
  pictures: Pictures,
): Promise<readonly ImageNode[]> {
  const end = await lastStroke(tiles, pictures)
  const { data, info } = await sharp()(file)
    .flatten({ background: '#fff' })
    .greyscale()
    .raw()
    .toBuffer({ resolveWithObject: true })
  const { width } = info
  const inkOf = (row: number) => {
    let ink = 0
    for (let at = row * width; at < (row + 1) * width; at++) if ((data[at] ?? 255) < PAPER) ink++
    return ink
  }
  const rows = Array.from({ length: Math.min(info.height, Math.ceil((end + MARGIN) * width)) }, (_none, row) =>
    inkOf(row),
  )
  const most = Math.floor((width * LARGEST_PICTURE.height) / LARGEST_PICTURE.width)
  const nodes: ImageNode[] = []
  for (const { top, height } of end ? sheetsOf(rows, most) : []) {
    const sheet = sharp()(file).extract({ left: 0, top, width, height }).flatten({ background: '#fff' })
    nodes.push(await pngPicture(await sheet.png().toBuffer()))
  }
  return nodes
}

/** Where the handwriting ends, in widths of the page, whose tiles are squares; 0 when there is none. */
async function lastStroke(tiles: FilesByRole, pictures: Pictures): Promise<number> {
  const numbers = Object.keys(tiles)
    .filter((role) => role.endsWith('_hw.png'))
    .map((role) => Number.parseInt(role, 10))
  for (const number of numbers.toSorted((a, b) => b - a)) {
    const path = pictures.pathOf(tiles[`${number}_hw.png`])
    if (!path) continue
    const { data, info } = await sharp()(path)
      .ensureAlpha()
      .extractChannel('alpha')
      .raw()
      .toBuffer({ resolveWithObject: true })
    let at = data.length - 1
    while (at >= 0 && !data[at]) at--
    if (at >= 0) return number + (at + 1) / info.width / info.height
  }
  return 0
}

/** Cuts where the least is drawn. `rows` holds how much that is in each row of pixels. */
function sheetsOf(rows: readonly number[], most: number): { top: number; height: number }[] {
  const sheets: { top: number; height: number }[] = []
  for (let top = 0; top < rows.length;) {
    let cut = Math.min(rows.length, top + most)
    if (cut < rows.length) {
      const first = Math.ceil(cut - most * CUT_WITHIN)
      const near = rows.slice(first, cut)
      cut = first + near.lastIndexOf(Math.min(...near))
    }
    sheets.push({ top, height: cut - top })
    top = cut
  }
  return sheets
}
