import { PenWritingBlockView, QuilletUtils } from '../../../base/handwriting_layout.ts'
import { NO_PLACE, OcrContentBean, type RectF } from './ocr_content_bean.ts'

/** What the cloud reads on one picture. Points are in the picture's measure, of which `width` is the whole. */
export interface OcrResult {
  readonly pages?: readonly { readonly width: number; readonly lines?: readonly OcrLine[] }[]
}

interface OcrLine {
  readonly coord?: readonly Point[]
  readonly words?: readonly OcrWord[]
  /** The line's single characters. */
  readonly word_units?: readonly OcrWord[]
}

interface OcrWord {
  readonly content?: string
  readonly coord?: readonly Point[]
}

interface Point {
  readonly x: number
  readonly y: number
}

/** A block of handwriting: its place on the page, and where it lies in the picture as parts of the picture's width. */
export interface StackedBlock {
  readonly index: number
  readonly top: number
  readonly height: number
}

/** The words of one block, one box for each. */
export interface FormatWords {
  readonly words: string[]
  readonly regions: RectF[]
}

const { X_COORDINATE_CARDINALITY: X, Y_COORDINATE_CARDINALITY: Y } = PenWritingBlockView.PenWritingBlockHostView
const {
  OCR_PEN_WRITING_LINEFEED_VERTICAL_BOTTOM_TOP_MIN_DISTANCE: PARAGRAPH_GAP,
  OCR_PEN_WRITING_LINEFEED_VERTICAL_TOP_TOP_MAX_DISTANCE: SAME_HEIGHT,
  OCR_PEN_WRITING_INDENT_DISTANCE: INDENT_FROM,
  OCR_PEN_WRITING_BOUNDARY_SPACING: FREE_END,
  OCR_INDENT,
} = QuilletUtils.Constants
const CHINESE = /[\u4E00-\u9FA5]/
const PRINTED_ASCII = /^[!-~]/

/**
 * Brings recognised lines into reading order. The layout of the writing tells where paragraphs begin and end; `blocks`
 * get the words that stand in them.
 */
export function reorganizeText(result: OcrResult, blocks: readonly StackedBlock[]) {
  const bean = new OcrContentBean()
  const ofBlocks = blocks.map((): FormatWords => ({ words: [], regions: [] }))
  let text = ''
  for (const { width, lines = [] } of result.pages ?? []) {
    const parts = blocks.map(({ index, top, height }, place) => ({
      index,
      place,
      top: (top * width) / Y,
      bottom: ((top + height) * width) / Y,
    }))
    const partOf = (rect: RectF) => parts.find((part) => part.bottom > middle(rect))
    const store = (content: string, rect: RectF, isSymbol = false) => {
      const part = partOf(rect)
      const target = part && ofBlocks[part.place]
      if (!target) return
      target.words.push(content)
      const [top, bottom] = [Math.max(rect.top - part.top, 0), Math.min(rect.bottom - part.top, part.bottom)]
      target.regions.push(isSymbol ? { ...NO_PLACE } : { ...rect, top, bottom })
    }
    /** Whether a line in another block begins a paragraph: something else stands between the two. */
    const isApart = (rect: RectF, former: RectF) => {
      const part = partOf(rect)
      const before = part && parts[part.place - 1]
      return !!before && before.bottom > middle(former) && before.index !== part.index - 1
    }
    let former: RectF | undefined
    for (const line of lines.toSorted((a, b) => getPenWritingRectF(a.coord).top - getPenWritingRectF(b.coord).top)) {
      if (!line.word_units) continue
      const marks = readLine(line.words ?? [], width, text, former, isApart)
      ;({ text, former } = marks)
      writeUnits(line.word_units, marks, bean, store)
    }
  }
  return { bean, ofBlocks }
}

/** What the layout adds to a line, by the place of the character before which it stands. */
interface LineMarks {
  readonly text: string
  readonly former: RectF | undefined
  readonly spaces: ReadonlySet<number>
  readonly indents: ReadonlySet<number>
  readonly linefeeds: ReadonlySet<number>
}

function readLine(
  words: readonly OcrWord[],
  width: number,
  textBefore: string,
  before: RectF | undefined,
  isApart: (rect: RectF, former: RectF) => boolean,
): LineMarks {
  const [spaces, indents, linefeeds] = [new Set<number>(), new Set<number>(), new Set<number>()]
  let [text, former, offset] = [textBefore, before, 0]
  const feed = (place: number) => {
    text += '\n'
    linefeeds.add(place)
  }
  for (const [place, { content = '', coord }] of words.entries()) {
    const rect = getPenWritingRectF(coord)
    const isLast = place === words.length - 1
    if (words.length === 1 && former && !text.endsWith('\n')) {
      const isGap = rect.top - former.bottom > (width * PARAGRAPH_GAP) / Y
      const isBeside = rect.top - former.top < (width * SAME_HEIGHT) / Y
      if (isGap || isBeside || isApart(rect, former)) feed(offset)
    }
    if (place) text += ` ${content}`
    else {
      if (rect.left * Y > INDENT_FROM * width) {
        if (text && !text.endsWith('\n')) feed(offset)
        indents.add(offset)
        text += OCR_INDENT
      }
      if (!text.endsWith(OCR_INDENT) && !text.endsWith('\n') && PRINTED_ASCII.test(content)) {
        text += ' '
        spaces.add(offset)
      }
      text += content
    }
    offset += content.length
    if (isLast) {
      if (width - rect.right * X > FREE_END * width) feed(offset)
      former = rect
    }
    spaces.add(offset)
  }
  return { text, former, spaces, indents, linefeeds }
}

function writeUnits(
  units: readonly OcrWord[],
  { spaces, indents, linefeeds }: LineMarks,
  bean: OcrContentBean,
  store: (content: string, rect: RectF, isSymbol?: boolean) => void,
): void {
  let [written, last]: [number, string] = [0, '']
  let lastRect: RectF | undefined
  const feed = (rect: RectF) => {
    bean.addSymbol('\n')
    store('\n', rect, true)
  }
  for (const [place, { content, coord }] of units.entries()) {
    if (!content) continue
    const sign = content === ',' && CHINESE.test(last) ? '，' : content
    const rect = getPenWritingRectF(coord)
    if (linefeeds.has(written)) feed(rect)
    if (indents.has(written)) bean.addSymbol(OCR_INDENT)
    if (spaces.has(place)) {
      store(' ', rect, true)
      bean.addSpace()
    }
    store(sign, rect)
    bean.addContent(sign, getRectF(coord))
    if (place === units.length - 1) store(' ', rect, true)
    written++
    ;[last, lastRect] = [sign, rect]
  }
  if (lastRect && linefeeds.has(written)) feed(lastRect)
}

/** The box around the points, as the cloud measures them. */
export function getRectF(points: readonly Point[] = []): RectF {
  if (!points.length) return { ...NO_PLACE }
  const [xs, ys] = [points.map((point) => point.x), points.map((point) => point.y)]
  return { left: Math.min(...xs), top: Math.min(...ys), right: Math.max(...xs), bottom: Math.max(...ys) }
}

/** The same box as the notebook's files of words have it. */
export function getPenWritingRectF(points?: readonly Point[]): RectF {
  const { left, top, right, bottom } = getRectF(points)
  return { left: round(left / X), top: round(top / Y), right: round(right / X), bottom: round(bottom / Y) }
}

const middle = ({ top, bottom }: RectF): number => (top + bottom) / 2
const round = (value: number): number => Number(value.toFixed(6))
