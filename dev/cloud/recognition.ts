/*
 * Answers a request for handwriting recognition by finding the sent picture among the sample pages
 * and returning that page's known characters. Each picture is reduced to a small grey grid and its
 * proportions; the nearest page with nearly the same proportions wins if it is close enough. Its
 * boxes are then scaled to the sent picture and grouped into lines, words and single characters.
 */
import { textField, Refusal, type Routes } from './call.ts'
import { asset, handwriting, type Boxes } from './seed/assets.ts'

/** Pictures are compared by a few hundred grey points. */
const GRID = 24
/**
 * The largest mean difference per point, between 0 and 255, at which two pictures still count as
 * the same page.
 */
const SAME = 14

interface KnownPage {
  readonly points: Buffer
  readonly width: number
  readonly shape: number
  readonly boxes: Boxes
}

/**
 * Filled by the first request. The promise itself is kept, so requests that come in while the
 * pages are being read wait for the same reading.
 */
let knownPages: Promise<KnownPage[]> | undefined

/** Reads the handwriting of the sample notes: it knows their pages by sight, and finds no words on any other picture. */
export const recognitionRoutes: Routes = {
  '/tavik-api/common/thrid/getOcrResult': async (call) => {
    // The picture may come as a data URL; everything up to its comma has to go before decoding.
    const picture = Buffer.from(textField(call, 'imageBase64').replace(/^data:[^,]*,/, ''), 'base64')
    const seen = await look(picture).catch(() => {
      throw new Refusal(500, '图片无法识别')
    })
    knownPages ??= Promise.all(
      Object.entries(handwriting()).map(async ([file, boxes]) => ({ ...(await look(asset(file))), boxes })),
    )
    const match = (await knownPages)
      .filter(({ shape }) => Math.abs(shape / seen.shape - 1) < 0.03)
      .map((page) => ({ page, difference: difference(page.points, seen.points) }))
      .toSorted((a, b) => a.difference - b.difference)[0]
    // An unknown picture is no error: the answer has one page without lines.
    if (!match || match.difference > SAME) return { pages: [{ width: seen.width, lines: [] }] }
    // The boxes are in pixels of the sample page. A picture 500 wide of a page 1000 wide gets
    // scale 0.5.
    return { pages: [{ width: seen.width, lines: lines(match.page.boxes, seen.width / match.page.width) }] }
  },
}

async function look(picture: Buffer): Promise<Omit<KnownPage, 'boxes'>> {
  const { default: sharp } = await import('sharp')
  const { width, height } = await sharp(picture).metadata()
  // Transparent parts become white and the contrast is stretched, so that paler copies compare
  // alike. Filling the square grid distorts the picture, which is why its shape is returned
  // separately.
  const grey = sharp(picture)
    .flatten({ background: '#fff' })
    .greyscale()
    .resize(GRID, GRID, { fit: 'fill' })
    .normalise()
  return { points: await grey.raw().toBuffer(), width, shape: width / height }
}

const difference = (a: Buffer, b: Buffer) =>
  a.reduce((sum, value, i) => sum + Math.abs(value - (b[i] ?? 0)), 0) / a.length

function lines(boxes: Boxes, scale: number): object[] {
  const rows: Boxes[number][][] = []
  for (const box of boxes) {
    const row = rows.at(-1)
    // A box belongs to the row if its top lies above the middle of the row's first box. With a
    // first box from 100 to 140, a top of 118 joins and 125 starts a new row.
    const isSameRow = row?.[0] && box[2] < (row[0][2] + row[0][4]) / 2
    if (isSameRow) row.push(box)
    else rows.push([box])
  }
  const corners = (row: readonly Boxes[number][]) => {
    const [left, top, right, bottom] = [
      Math.min(...row.map((box) => box[1])),
      Math.min(...row.map((box) => box[2])),
      Math.max(...row.map((box) => box[3])),
      Math.max(...row.map((box) => box[4])),
    ].map((value) => Math.round(value * scale))
    return [
      { x: left, y: top },
      { x: right, y: top },
      { x: right, y: bottom },
      { x: left, y: bottom },
    ]
  }
  return rows.map((row) => {
    // Blanks are left out of the single characters, but the row keeps them, as wordsOf needs them
    // to split.
    const written = row.filter((box) => box[0] !== ' ')
    return {
      coord: corners(row),
      words: wordsOf(row).map((word) => ({ content: word.map((box) => box[0]).join(''), coord: corners(word) })),
      word_units: written.map((box) => ({ content: box[0], coord: corners([box]) })),
    }
  })
}

/** What stands between blanks. */
function wordsOf(row: readonly Boxes[number][]): Boxes[number][][] {
  const words: Boxes[number][][] = [[]]
  for (const box of row)
    if (box[0] === ' ') words.push([])
    else words.at(-1)?.push(box)
  // Blanks at either end or next to each other leave empty words behind, which are dropped here.
  return words.filter((word) => word.length > 0)
}
