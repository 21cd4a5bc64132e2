/** Recognised handwriting: each word, sign or blank has its box on the page at the same place of `regions`. */
export interface WordsFile {
  readonly regions: readonly Box[]
  readonly words: readonly string[]
}

interface Box {
  readonly top: number
  readonly left: number
  readonly right: number
  readonly bottom: number
}

/** Where a full line begins and ends on the page. */
export interface Margins {
  readonly left: number
  readonly right: number
}

export const USUAL_MARGINS: Margins = { left: 11, right: 125 }
const OTHER_MARGINS: Margins = { left: 10, right: 70 }
const USUAL_WIDTH = 1404

export const marginsOf = (pictureWidth: number): Margins =>
  pictureWidth === USUAL_WIDTH ? USUAL_MARGINS : OTHER_MARGINS

const NO_BOX: Box = { top: 0, left: 0, right: 0, bottom: 0 }
/** Boxes whose tops differ by more are on different lines. */
const SAME_LINE = 5

/**
 * The notebook joins written lines with blanks. Where the next line is indented or this one ends early, a new
 * paragraph begins.
 */
export function formParagraphs({ regions, words }: WordsFile, margins: Margins): WordsFile {
  const formed: [string, Box][] = []
  const isIndented = (box: Box | undefined) => box !== undefined && box.left > margins.left
  if (isIndented(regions[0])) formed.push(['\t', NO_BOX])
  for (const [place, word] of words.entries()) {
    const [before, box = NO_BOX, after] = [regions[place - 1], regions[place], regions[place + 1]]
    const joinsLines = word === ' ' && before && after && Math.abs(before.top - after.top) > SAME_LINE
    const endsEarly = joinsLines && before.right < margins.right && before.right > margins.left
    const begins = joinsLines && isIndented(after)
    formed.push([begins || endsEarly ? '\n' : word, box])
    if (begins) formed.push(['\t', NO_BOX])
  }
  return { regions: formed.map(([, box]) => box), words: formed.map(([word]) => word) }
}

/** What the notebook sent, from a file that has its paragraphs: they may have been found for other margins. */
export function joinLines({ regions, words }: WordsFile): WordsFile {
  const kept = words.flatMap((word, place): [string, Box][] => {
    const box = regions[place] ?? NO_BOX
    const isIndent = word === '\t' && !box.top && !box.left && !box.right && !box.bottom
    return isIndent ? [] : [[word === '\n' ? ' ' : word, box]]
  })
  return { regions: kept.map(([, box]) => box), words: kept.map(([word]) => word) }
}
