import type { InlineRule } from '../tokens.ts'
import { applyMarkup, isWhole, TAG } from './tags.ts'

export class BoldRule implements InlineRule {
  render({ text }: { readonly text: string }): string {
    return renderPairs(text, '**', 'strong')
  }
}

export class ItalicRule implements InlineRule {
  render({ text }: { readonly text: string }): string {
    return renderPairs(text, '*', 'em')
  }
}

export class StrikeRule implements InlineRule {
  render({ text }: { readonly text: string }): string {
    return renderPairs(text, '~~', 'del')
  }
}

const UNDERLINE = '&lt;u&gt;'
const UNDERLINE_END = '&lt;/u&gt;'

/** Reads the tag as a note has it, which is text by now. */
export class UnderlineRule implements InlineRule {
  render({ text }: { readonly text: string }): string {
    return text.includes(UNDERLINE) ? applyMarkup(text, underline) : text
  }
}

function underline(text: string, plain: string): string {
  let html = ''
  let done = 0
  let open = plain.indexOf(UNDERLINE)
  while (open >= 0) {
    const start = open + UNDERLINE.length
    const end = plain.indexOf(UNDERLINE_END, start + 1)
    if (end < 0) break
    const words = text.slice(start, end)
    if (isWhole(words)) {
      html += `${text.slice(done, open)}<u>${words}</u>`
      done = end + UNDERLINE_END.length
    }
    open = plain.indexOf(UNDERLINE, end)
  }
  return html + text.slice(done)
}

function renderPairs(text: string, marker: string, name: string): string {
  if (!text.includes(marker)) return text
  return applyMarkup(text, (html, plain) => pairMarkers(html, plain, marker, name))
}

/**
 * Words between two equal markers; markers that cross other marks stay text. Of a run of marker characters those next
 * to the words count, and the rest is left for the neighbours, but for the italic markers of words within bold ones.
 */
function pairMarkers(text: string, plain: string, marker: string, name: string): string {
  let html = ''
  let done = 0
  let open: MarkerRun | undefined
  for (let at = plain.indexOf(marker); at >= 0;) {
    const run = readRun(plain, at, marker)
    let next = run.end
    if (open && run.closes && !(open.isBeforeBlank && run.isBehindBlank)) {
      const [before, behind] = marker === '**' ? countInside(plain, open, run) : [0, 0]
      const start = open.end - before
      const end = run.start + behind
      const words = text.slice(start, end)
      const isPair = hasText(plain, open.end, run.start) && isWhole(words)
      if (isPair) {
        html += `${text.slice(done, start - marker.length)}<${name}>${words}</${name}>`
        done = next = end + marker.length
      }
      open = !isPair && run.opens ? run : undefined
    } else if (run.opens) open = run
    at = plain.indexOf(marker, next)
  }
  return html + text.slice(done)
}

/** Equal marker characters side by side. */
interface MarkerRun {
  readonly start: number
  readonly end: number
  readonly isBehindBlank: boolean
  readonly isBeforeBlank: boolean
  readonly opens: boolean
  readonly closes: boolean
}

const BLANK = /\s/
const LATIN_OR_DIGIT = /[\p{Script=Latin}\d]/u

/**
 * Calculations and comments have signs that mark nothing: 5 * 3 * 2, 2*a*r. So a single star stands right beside the
 * words that it marks, and not between two Latin letters or digits. Double signs say more, and many bold words were
 * stored with the blank behind them.
 */
function readRun(plain: string, start: number, marker: string): MarkerRun {
  let end = start + 1
  while (plain[end] === plain[start]) end++
  const [before = '', after = ''] = [plain[start - 1], plain[end]]
  const isBehindBlank = BLANK.test(before)
  const isBeforeBlank = BLANK.test(after)
  const isSingle = marker === '*' && end === start + 1
  const isLoose = isBehindBlank && isBeforeBlank
  const isSign = LATIN_OR_DIGIT.test(before) && LATIN_OR_DIGIT.test(after)
  return {
    start,
    end,
    isBehindBlank,
    isBeforeBlank,
    opens: isSingle ? !isBeforeBlank && !isSign : !isLoose,
    closes: isSingle ? !isBehindBlank && !isSign : !isLoose,
  }
}

/** How many stars of the runs on both sides of bold words mark italic words at their beginning and end. */
function countInside(plain: string, open: MarkerRun, close: MarkerRun): readonly [number, number] {
  const before = open.end - open.start > 2
  const behind = close.end - close.start > 2
  let isOdd = false
  for (let index = open.end; index < close.start; index++) if (plain[index] === '*') isOdd = !isOdd
  if (!isOdd) return before && behind ? [1, 1] : [0, 0]
  if (behind) return [0, 1]
  return before ? [1, 0] : [0, 0]
}

function hasText(plain: string, start: number, end: number): boolean {
  for (let index = start; index < end; index++) if (plain[index] !== TAG) return true
  return false
}
