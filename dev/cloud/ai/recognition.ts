/*
 * Recognises a picture by comparing horizontal strips of it with known sample pages, then returns
 * that page's stored character boxes scaled to the picture. It works from the top down: each match
 * moves the search below the page found, and the first strip that matches nothing ends it. Known
 * pages are measured once, on the first request, and shared by later ones. No character is read
 * from the pixels; they decide only which page it is.
 */
import { textField, Refusal, type Routes } from '../server/call.ts'
import { asset, handwriting, type Boxes } from '../seed/assets.ts'

/** Pictures are compared by a few hundred grey points. */
const GRID = 24
/**
 * The largest average difference per point, on a grey scale from 0 to 255, at which two pictures
 * still count as the same page.
 */
const SAME = 14

interface KnownPage {
  readonly points: Buffer
  readonly width: number
  readonly height: number
  readonly boxes: Boxes
}

/**
 * Holds the promise and not its result, so requests arriving together share one preparation.
 */
let knownPages: Promise<KnownPage[]> | undefined

/**
 * Reads the handwriting of the sample notes, also where several pages of it are stacked: it knows them by sight, and
 * finds no words on any other picture.
 */
export const recognitionRoutes: Routes = {
  '/tavik-api/common/thrid/getOcrResult': async (call) =>
    readPicture(Buffer.from(textField(call, 'imageBase64').replace(/^data:[^,]*,/, ''), 'base64')),
}

export async function readPicture(picture: Buffer): Promise<{ pages: { width: number; lines: Line[] }[] }> {
  const { width, height } = await sizeOf(picture).catch(() => {
    throw new Refusal(500, '图片无法识别')
  })
  knownPages ??= Promise.all(
    Object.entries(handwriting()).map(async ([file, boxes]) => {
      const size = await sizeOf(asset(file))
      return { ...size, boxes, points: await look(asset(file), { left: 0, top: 0, ...size }) }
    }),
  )
  const found: Line[] = []
  // A sample page of 1000 by 1400 in a picture 500 wide has scale 0.5, so the next page is looked
  // for at 700. Lines found before an unmatched strip are kept.
  for (let top = 0; top < height;) {
    const page = await pageAt(picture, top, { width, height })
    if (!page) break
    const scale = width / page.width
    found.push(...lines(page.boxes, scale, top))
    top += Math.round(page.height * scale)
  }
  return { pages: [{ width, lines: found }] }
}

/**
 * Names just the part callers rely on; the lines built below also carry coordinates and single
 * characters.
 */
interface Line {
  readonly words: readonly { readonly content: string }[]
}

/** The known page that stands at this height of the picture. */
async function pageAt(picture: Buffer, top: number, { width, height }: { width: number; height: number }) {
  const known = (await knownPages) ?? []
  const candidates = known.flatMap((page) => {
    const part = { left: 0, top, width, height: Math.round((page.height * width) / page.width) }
    // Rounded heights can add up to slightly more than the picture, so a strip may overshoot by 2
    // pixels. The crop below is shortened to fit, as sharp rejects an area outside the image.
    return part.top + part.height <= height + 2 ? [{ page, part }] : []
  })
  const compared = await Promise.all(
    candidates.map(async ({ page, part }) => {
      const seen = await look(picture, { ...part, height: Math.min(part.height, height - top) })
      return { page, difference: difference(page.points, seen) }
    }),
  )
  const best = compared.toSorted((one, other) => one.difference - other.difference)[0]
  // The nearest page is not enough: it must also be near, or unknown pictures would be given some
  // page's words.
  return best && best.difference <= SAME ? best.page : undefined
}

async function sizeOf(picture: Buffer): Promise<{ width: number; height: number }> {
  const { default: sharp } = await import('sharp')
  const { width, height } = await sharp(picture).metadata()
  return { width, height }
}

/**
 * Reduces a strip to a small grey grid, ignoring its proportions, so pictures of different sizes
 * can be compared point by point. Transparent areas become white, and normalising evens out
 * differences in contrast.
 */
async function look(
  picture: Buffer,
  part: { left: number; top: number; width: number; height: number },
): Promise<Buffer> {
  const { default: sharp } = await import('sharp')
  const cut = await sharp(picture).extract(part).flatten({ background: '#fff' }).greyscale().png().toBuffer()
  return sharp(cut).resize(GRID, GRID, { fit: 'fill' }).normalise().raw().toBuffer()
}

const difference = (a: Buffer, b: Buffer) =>
  a.reduce((sum, value, i) => sum + Math.abs(value - (b[i] ?? 0)), 0) / a.length

/**
 * Takes boxes as character, left, top, right, bottom. They must come in reading order, because a
 * box is compared with the latest row only.
 */
function lines(boxes: Boxes, scale: number, from: number): Line[] {
  const rows: Boxes[number][][] = []
  for (const box of boxes) {
    const row = rows.at(-1)
    // A box joins the row if its top lies above the middle of the row's first box. With that box
    // from 100 to 140 the middle is 120, so a top of 110 joins and one of 150 opens a new row.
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
    // Clockwise from the top left. The page's offset is added after scaling: at scale 0.5 on a
    // page starting at 700, a top of 100 becomes 750.
    const at = (x = 0, y = 0) => ({ x, y: from + y })
    return [at(left, top), at(right, top), at(right, bottom), at(left, bottom)]
  }
  return rows.map((row) => {
    // Blanks count towards the row's outline but are not listed as characters.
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
  // Blanks in a row, or at either end, leave empty words behind, which are dropped: "ab", two
  // blanks and "c" give two words.
  return words.filter((word) => word.length > 0)
}
