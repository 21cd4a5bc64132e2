import { type RecognisedWord, type RectF, ValidWord } from './ocr_content_bean.ts'

export interface LineRectF {
  readonly blockName: string
  readonly pageName: string
  readonly rectF: RectF
}

export interface OcrSentence {
  readonly id: string
  readonly content: string
  readonly html: string
  readonly lineRectFList: readonly LineRectF[]
}

const INDENT = '&#12288;'

/** One sentence for the page, which finds its lines in the handwriting by the sentence's id. */
export function createSentence(records: readonly Partial<RecognisedWord>[], index: number): OcrSentence {
  const words = records.map((record) => new ValidWord(record))
  const id = `ocr_sentence_${index}`
  const text = words.map((word) => word.content).join('')
  const content = withBreaks(text)
  const html = `<span data-ocr-id="${id}">${withBreaks(escapeText(text))}</span>`
  return { id, content, html, lineRectFList: linesOf(words).map(lineRect) }
}

export const createParagraph = (text: string): string => `<p>${text}</p>`

/** The recognised words of a note as paragraphs of sentences, with the places of each sentence's lines. */
export function wordsToHtml(records: readonly Partial<RecognisedWord>[]) {
  const ocrInfo: Record<string, number | readonly LineRectF[]> = { version: 1 }
  let [html, contentText, sentences, blanks] = ['', '', 0, 0]
  let sentence: ValidWord[] = []
  const close = () => {
    const { id, html: span, content, lineRectFList } = createSentence(sentence, sentences++)
    ocrInfo[id] = lineRectFList
    html += span
    contentText += content.replaceAll(INDENT, '').replaceAll('<br>', '')
    sentence = []
  }
  for (const word of records.map((record) => new ValidWord(record))) {
    if (word.content === '\t') {
      html += INDENT
      continue
    }
    sentence.push(word)
    blanks = word.isSpace() ? blanks + 1 : word.isEnd() ? blanks : 0
    if (word.isEnd() || (word.isSpace() && blanks > 1)) close()
  }
  if (sentence.length) close()
  const paragraphs = html.replaceAll('<br></span>', '</span></p><p>')
  return { html: createParagraph(createParagraph(paragraphs)), ocrInfo, contentText }
}

const withBreaks = (text: string): string => text.replaceAll('\n', '<br>').replaceAll('\t', INDENT)

const escapeText = (text: string): string =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;')

/** A line ends where the next word is lower, further left or in another block. Words without a place stand in none. */
function linesOf(words: readonly ValidWord[]): ValidWord[][] {
  const lines: ValidWord[][] = []
  let last: ValidWord | undefined
  for (const word of words) {
    const { left, top, right, bottom } = word.rectF
    if (left > right || top > bottom || right <= 0 || bottom <= 0) continue
    const goesOn = last && last.rectF.bottom >= top && last.rectF.left <= left && last.blockName === word.blockName
    if (goesOn) lines.at(-1)?.push(word)
    else lines.push([word])
    last = word
  }
  return lines
}

const lineRect = (line: readonly ValidWord[]): LineRectF => ({
  blockName: line.find((word) => word.blockName)?.blockName ?? '',
  pageName: line.find((word) => word.pageName)?.pageName ?? '',
  rectF: {
    left: Math.min(...line.map((word) => word.rectF.left)),
    top: Math.min(...line.map((word) => word.rectF.top)),
    right: Math.max(...line.map((word) => word.rectF.right)),
    bottom: Math.max(...line.map((word) => word.rectF.bottom)),
  },
})
