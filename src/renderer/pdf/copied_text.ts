/** Text copied out of a PDF, which knows only printed lines: those of one paragraph become one. */
import { normalizeUnicode } from 'pdfjs-dist'

/** Places are those of the whole line, in pixels of the window. */
export interface PrintedLine {
  /** What is selected of it. */
  readonly text: string
  readonly whole: string
  readonly left: number
  readonly right: number
  readonly top: number
  readonly bottom: number
  /** Where it begins, and goes on after a gap: the names and the texts of a list in two columns share their lines. */
  readonly starts: readonly number[]
  /** How far the lines of its column reach. */
  readonly edge: number
}

/** In heights of a line. Verse and tables have shorter ones, and stay as they are. */
const SHORTEST_IN_PARAGRAPH = 14
/** The first line of a paragraph begins no further in than this; the text beside a name in a list does. */
const DEEPEST_INDENT = 3

const CHINESE = '[\\p{Script=Han}\u3001-\u30FF\uFF01-\uFF9F“”‘’…—]'
const FIRST_WORD = new RegExp(`^(?:${CHINESE}[，。、；：？！”’）》]*|(?:(?!${CHINESE})\\S)+)`, 'u')
const [STARTS_CHINESE, ENDS_CHINESE] = [new RegExp(`^${CHINESE}`, 'u'), new RegExp(`${CHINESE}$`, 'u')]
/** One that has a hyphen already, or a single letter before it, is written with it. */
const DIVIDED_WORD = /(?<![\p{L}\p{N}-])[\p{Ll}\p{Lu}]{2,}[-\u00AD\u2010]$/u

export function copiedText(range: Range): string {
  return normalizeUnicode(joinLines(linesIn(range))).replaceAll('\0', '')
}

export function joinLines(lines: readonly PrintedLine[]): string {
  return lines.reduce((joined, { text }, i) => {
    const [line, next] = [lines[i - 1], lines[i]]
    if (!line || !next) return text
    if (!goesOn(line, next)) return `${joined}\n${text}`
    const [before, after] = [joined.trimEnd(), text.trimStart()]
    if (DIVIDED_WORD.test(before) && /^\p{Ll}/u.test(after)) return before.slice(0, -1) + after
    const isClose = ENDS_CHINESE.test(before) || STARTS_CHINESE.test(after) || before.endsWith('-')
    return `${before}${isClose ? '' : ' '}${after}`
  }, '')
}

/** Whether the line ended only because the next word had no room in it. */
function goesOn(line: PrintedLine, next: PrintedLine): boolean {
  const height = line.bottom - line.top
  if (line.right - line.left < SHORTEST_IN_PARAGRAPH * height) return false
  const isBelow = next.top > line.top // else it is in the next column, or on the next page
  if (isBelow && (next.top - line.bottom > height || !isInColumn(line, next, height))) return false
  const whole = next.whole.trim()
  const [word = ''] = FIRST_WORD.exec(whole) ?? []
  const letters = STARTS_CHINESE.test(word) ? word.length : word.length + 1 // the space before it
  return line.right + (letters / whole.length) * (next.right - next.left) > line.edge
}

function isInColumn({ left, starts }: PrintedLine, next: PrintedLine, height: number): boolean {
  const isStart = (place: number) => starts.some((start) => Math.abs(place - start) < height / 2)
  if (next.starts.slice(1).some(isStart)) return false // it has a name of its own
  if (next.left < left) return left - next.left < DEEPEST_INDENT * height
  return next.left - left <= height || isStart(next.left)
}

function linesIn(range: Range): PrintedLine[] {
  const lines: PrintedLine[] = []
  for (const layer of document.querySelectorAll('.textLayer')) {
    if (!range.intersectsNode(layer)) continue
    const pieces = [...layer.querySelectorAll('br, span:not(:has(*))')]
    const rects = pieces.map((piece) => piece.getBoundingClientRect())
    let line: Omit<PrintedLine, 'edge'> | undefined
    const close = () => {
      if (!line) return
      const { left, right } = line
      const column = rects.filter((rect) => rect.width && rect.left < right && rect.right > left)
      if (line.text) lines.push({ ...line, edge: Math.max(...column.map((rect) => rect.right)) })
      line = undefined
    }
    for (const [i, piece] of pieces.entries()) {
      const rect = rects[i]
      if (piece.localName === 'br') close()
      else if (rect) line = extended(line, rect, piece.textContent, selectedIn(piece, range))
    }
    close()
  }
  return lines
}

function extended(
  line: Omit<PrintedLine, 'edge'> | undefined,
  { left, right, top, bottom }: DOMRect,
  whole: string,
  text: string,
): Omit<PrintedLine, 'edge'> {
  if (!line) return { whole, text, left, right, top, bottom, starts: [left] }
  const isBlank = !whole.trim()
  const isAfterGap = !isBlank && left - line.right > bottom - top
  return {
    whole: line.whole + whole,
    text: line.text + text,
    left: Math.min(line.left, left),
    right: isBlank ? line.right : Math.max(line.right, right),
    top: Math.min(line.top, top),
    bottom: Math.max(line.bottom, bottom),
    starts: isAfterGap ? [...line.starts, left] : line.starts,
  }
}

function selectedIn(piece: Element, range: Range): string {
  if (!range.intersectsNode(piece)) return ''
  const part = document.createRange()
  part.selectNodeContents(piece)
  if (part.compareBoundaryPoints(Range.START_TO_START, range) < 0)
    part.setStart(range.startContainer, range.startOffset)
  if (part.compareBoundaryPoints(Range.END_TO_END, range) > 0) part.setEnd(range.endContainer, range.endOffset)
  return part.toString()
}
