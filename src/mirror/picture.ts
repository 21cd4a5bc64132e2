export interface PictureReader {
  read(bytes: Buffer): void
}

/** As much as three bytes of length can say. */
export const MAX_PICTURE_BYTES = 16_777_215

const LEAST_BYTES = 3000
const SAMPLES = { first: 1000, step: 100, margin: 1100 }
/** A screen that is all black consists of nothing else. */
const BLANK = new Set([0x02, 0x8a, 0x28, 0xa0])

export const hasJpegEnds = (picture: Buffer): boolean =>
  picture.length >= 4 && picture.readUInt16BE(0) === 0xff_d8 && picture.readUInt16BE(picture.length - 2) === 0xff_d9

/** Whether the picture is worth showing: whole, and not the black screen of a notebook that is just waking up. */
export function isShown(picture: Buffer): boolean {
  return picture.length >= LEAST_BYTES && hasJpegEnds(picture) && !isBlank(picture)
}

function isBlank(picture: Buffer): boolean {
  for (let place = SAMPLES.first; place < picture.length - SAMPLES.margin; place += SAMPLES.step)
    if (!BLANK.has(picture[place] ?? 0)) return false
  return true
}
