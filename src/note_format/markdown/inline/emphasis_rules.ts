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
  let open = plain.indexOf(marker)
  while (open >= 0) {
    const run = runLength(plain, open)
    const close = plain.indexOf(marker, open + run)
    if (close < 0) break
    const [before, behind] = marker === '**' ? countInside(plain, open, run, close) : [0, 0]
    const start = open + run - before
    const end = close + behind
    const words = text.slice(start, end)
    if (!hasText(plain, open + run, close) || !isWhole(words)) {
      open = close
      continue
    }
    html += `${text.slice(done, start - marker.length)}<${name}>${words}</${name}>`
    done = end + marker.length
    open = plain.indexOf(marker, done)
  }
  return html + text.slice(done)
}

/** How many stars of the runs on both sides of bold words mark italic words at their beginning and end. */
function countInside(plain: string, open: number, run: number, close: number): readonly [number, number] {
  const before = run > 2
  const behind = runLength(plain, close) > 2
  let isOdd = false
  for (let index = open + run; index < close; index++) if (plain[index] === '*') isOdd = !isOdd
  if (!isOdd) return before && behind ? [1, 1] : [0, 0]
  if (behind) return [0, 1]
  return before ? [1, 0] : [0, 0]
}

function runLength(text: string, start: number): number {
  let end = start + 1
  while (text[end] === text[start]) end++
  return end - start
}

function hasText(plain: string, start: number, end: number): boolean {
  for (let index = start; index < end; index++) if (plain[index] !== TAG) return true
  return false
}
