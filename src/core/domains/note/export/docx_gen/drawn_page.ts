import type { FilesByRole } from '../../../../../base/model/mixture_note_model.ts'
import { imagePixels } from '../../../../platform/images/image_utils.ts'
import { LARGEST_PICTURE, type Pictures, WHOLE } from './pictures.ts'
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
  const { data, width, height } = await imagePixels(file, 'light', pictures.tempDirectory)
  const inkOf = (row: number) => {
    let ink = 0
    for (let at = row * width; at < (row + 1) * width; at++) if ((data[at] ?? 255) < PAPER) ink++
    return ink
  }
  const rows = Array.from({ length: Math.min(height, Math.ceil((end + MARGIN) * width)) }, (_none, row) => inkOf(row))
  const most = Math.floor((width * LARGEST_PICTURE.height) / LARGEST_PICTURE.width)
  const nodes: ImageNode[] = []
  for (const sheet of end ? sheetsOf(rows, most) : []) {
    const part = { translateY: (sheet.top / height) * 100, heightPercent: (sheet.height / height) * 100 }
    nodes.push(await pictures.convert(file, 'png', { ...WHOLE, ...part }))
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
    const { data, width, height } = await imagePixels(path, 'cover', pictures.tempDirectory)
    let at = data.length - 1
    while (at >= 0 && !data[at]) at--
    if (at >= 0) return number + (at + 1) / width / height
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
