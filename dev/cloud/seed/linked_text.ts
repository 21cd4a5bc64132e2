import { asset, type Boxes, handwriting } from './assets.ts'

/** A block of handwriting on a page of a note. */
export interface WrittenBlock {
  readonly pageName: string
  readonly blockName: string
  /** Its picture, by the name of the asset. */
  readonly image: string
}

type Box = Boxes[number]
const WIDTH_AT = 16 // in the head of a PNG file

/** Handwriting as the notebook turns it into a text note: each sentence knows the lines where it was written. */
export function textOfHandwriting(blocks: readonly WrittenBlock[]) {
  const ocrInfo: Record<string, unknown> = { version: 1 }
  const paragraphs: string[] = []
  let [contentText, count] = ['', 0]
  for (const { pageName, blockName, image } of blocks) {
    const width = asset(image).readUInt32BE(WIDTH_AT)
    for (const paragraph of paragraphsOf(handwriting()[image] ?? [])) {
      const spans = sentencesOf(paragraph).map((sentence) => {
        const id = `ocr_sentence_${count++}`
        const text = sentence.map(([character]) => character).join('')
        contentText += text
        ocrInfo[id] = linesOf(sentence).map((line) => ({ pageName, blockName, rectF: around(line, width) }))
        return `<span data-ocr-id="${id}">${text}</span>`
      })
      paragraphs.push(`<p>${spans.join('')}</p>`)
    }
  }
  return { html: paragraphs.join(''), contentText, ocrInfo }
}

const isBelow = ([, , top]: Box, [, , , , bottom]: Box) => top > bottom
const height = ([, , top, , bottom]: Box) => bottom - top

/** An empty line separates them. */
const paragraphsOf = (boxes: Boxes) => split(boxes, (box, last) => box[2] - last[4] > height(last))
const linesOf = (boxes: readonly Box[]) => split(boxes, isBelow)
const sentencesOf = (boxes: readonly Box[]) => split(boxes, (_box, [character]) => /[。！？：；]/.test(character))

function split(boxes: readonly Box[], isNext: (box: Box, last: Box) => boolean): Box[][] {
  const parts: Box[][] = []
  for (const box of boxes) {
    const last = parts.at(-1)?.at(-1)
    if (last && !isNext(box, last)) parts.at(-1)?.push(box)
    else parts.push([box])
  }
  return parts
}

/** In parts of the picture's width. */
const around = (line: readonly Box[], width: number) => ({
  left: Math.min(...line.map((box) => box[1])) / width,
  top: Math.min(...line.map((box) => box[2])) / width,
  right: Math.max(...line.map((box) => box[3])) / width,
  bottom: Math.max(...line.map((box) => box[4])) / width,
})
