/**
 * A Markdown file as the editor shows it, line by line. An edit is carried over into the lines that it concerns; every
 * other byte of the file stays as it is.
 */
export interface FileLine {
  /** As the editor gives it back: its dialect has other marks, and blanks of its own. */
  readonly shown: string
  /** Blank lines before it that the editor does not have. */
  readonly lead: string
  readonly text: string
  /** Of the last line, everything up to the end of the file. */
  readonly ending: string
}

type LineKind = 'blank' | 'heading' | 'bullet' | 'task' | 'number' | 'rule' | 'table' | 'text'

interface LineParts {
  readonly kind: LineKind
  readonly indent: string
  /** With the blanks that follow it. */
  readonly mark: string
  readonly text: string
}

const MARKED = /^([ \t]*)((?:#{1,6}|(?:[-*+]|\d{1,9}[.)])(?:[ \t]*\[[ xX]\](?=[ \t]|$))?)(?:[ \t]+|$))(.*)$/s
const RULE = /^[ \t]*([-*_])(?:[ \t]*\1){2,}[ \t]*$/
const FENCE = /^[ \t]*(`{3,}|~{3,})(.*)$/s
/** The line below the head of a table. */
export const TABLE_RULE = /^\s*\|(?:\s*:?-+:?\s*(?:\||$))+\s*$/
const BLANK = /[\s\u200B]/

export function partsOf(line: string): LineParts {
  const [, indent = '', mark = '', rest] = MARKED.exec(line) ?? []
  if (RULE.test(line)) return { kind: 'rule', indent: '', mark: '', text: line }
  if (rest !== undefined) return { kind: kindOfMark(mark), indent, mark, text: rest }
  const text = line.trimStart()
  const kind = !text ? 'blank' : text.startsWith('|') ? 'table' : 'text'
  return { kind, indent: line.slice(0, line.length - text.length), mark: '', text }
}

function kindOfMark(mark: string): LineKind {
  if (mark.startsWith('#')) return 'heading'
  if (mark.includes('[')) return 'task'
  return /^\d/.test(mark) ? 'number' : 'bullet'
}

const isBlank = (line: string): boolean => partsOf(line).kind === 'blank'
const withoutBlanks = (text: string): string => text.replace(/[\s\u200B]+/g, '')
const isDone = (mark: string): boolean => /x/i.test(mark)

/** Whether `shown` says the same as the line of the file, in whatever marks and blanks. */
export function isSameLine(line: string, shown: string): boolean {
  const [a, b] = [partsOf(line), partsOf(shown)]
  if (a.kind !== b.kind || isDone(a.mark) !== isDone(b.mark)) return false
  if (a.kind === 'rule' || (a.kind === 'table' && TABLE_RULE.test(a.text) && TABLE_RULE.test(b.text))) return true
  // a row may lack its last cells and borders
  const signsOf = ({ kind, text }: LineParts) => withoutBlanks(kind === 'table' ? text.replace(/[|\s]+$/, '') : text)
  return signsOf(a) === signsOf(b)
}

/** Without the blank lines at the end, which the editor does not keep. */
export const shownLines = (markdown: string): string[] =>
  // the dialect writes the first sign of a number of a sign as such a number
  markdown.replaceAll('\u00A0', ' ').replaceAll('&#38;#', '&#').trimEnd().split('\n')

export function fileLines(body: string): Omit<FileLine, 'shown'>[] {
  const end = body.trimEnd().length
  const parts = body.slice(0, end).split(/(\r\n|\r|\n)/)
  return parts.flatMap((text, i) => (i % 2 ? [] : [{ lead: '', text, ending: parts[i + 1] ?? body.slice(end) }]))
}

export const textOfLines = (lines: readonly FileLine[]): string =>
  lines.map(({ lead, text, ending }) => lead + text + ending).join('')

/** The fence of the code block that is open after this line; empty when none is. */
export function fenceAfter(open: string, line: string): string {
  const [, fence = '', info = ''] = FENCE.exec(line) ?? []
  if (open) return fence.startsWith(open) && !info.trim() ? '' : open
  return fence.startsWith('`') && info.includes('`') ? '' : fence
}

/** The lines after an edit, of which the editor now shows `markdown`. */
export function followEdit(lines: readonly FileLine[], markdown: string): readonly FileLine[] {
  const shown = shownLines(markdown)
  if (shown.length === lines.length && shown.every((line, i) => line === lines[i]?.shown)) return lines
  const tail = lines.at(-1)?.ending ?? ''
  const eol = /\r\n|\r|\n/.exec(lines.map(({ ending }) => ending).join(' '))?.[0] ?? '\n'
  const formerIndexes = matchLines(
    lines.map((line) => line.shown),
    shown,
  )
  const result: FileLine[] = []
  let fence = ''
  shown.forEach((line, i) => {
    const index = formerIndexes[i]
    const former = index === undefined ? undefined : lines[index]
    const isOld = former !== undefined && partsOf(former.shown).kind === partsOf(line).kind
    const text = fence ? (former ? patchText(former.text, former.shown, line) : line) : writeLine(line, former, result)
    const before = result.at(-1)
    const above = lines[formerIndexes[i - 1] ?? -1]
    const isFilled = above !== undefined && isBlank(above.shown) && !isBlank(before?.text ?? '')
    // a blank line in which somebody has written does not part its neighbours any more
    const wasBeside = isOld && !isFilled && i > 0 && formerIndexes[i - 1] === (index ?? 0) - 1
    const isGap = before && !fence && !wasBeside && needsGap(before.text, text, isOld && !isFilled)
    const lead = before && isBlank(before.text) ? '' : former?.lead || (isGap ? eol : '')
    const ending = former && former !== lines.at(-1) ? former.ending : eol
    result.push({ shown: line, lead, text, ending })
    fence = fenceAfter(fence, text)
  })
  return result.map((line, i) => (i < result.length - 1 ? line : { ...line, ending: tail }))
}

/** For each line of `now` the one of `before` that it was, changed or not. */
function matchLines(before: readonly string[], now: readonly string[]): (number | undefined)[] {
  let start = 0
  while (start < before.length && start < now.length && before[start] === now[start]) start += 1
  let end = 0
  const most = Math.min(before.length, now.length) - start
  while (end < most && before.at(-1 - end) === now.at(-1 - end)) end += 1
  const changed = pairChanged(before.slice(start, before.length - end), now.slice(start, now.length - end))
  return now.map((_line, i) => {
    if (i < start) return i
    if (i >= now.length - end) return i + before.length - now.length
    const pair = changed[i - start]
    return pair === undefined ? undefined : pair + start
  })
}

/** In their order: the next line that is the same, else one that has most of its text in common. */
function pairChanged(before: readonly string[], now: readonly string[]): (number | undefined)[] {
  if (before.length === now.length) return now.map((_line, i) => i)
  let next = 0
  return now.map((line, i) => {
    const rest = before.slice(next)
    const same = line.trim() ? rest.indexOf(line) : -1
    const found = same >= 0 ? same : rest.findIndex((one) => isMostlySame(one, line) && !now.includes(one, i + 1))
    if (found < 0) return undefined
    next += found + 1
    return next - 1
  })
}

function isMostlySame(a: string, b: string): boolean {
  const { start, end } = commonEnds(a, b)
  const shorter = Math.min(a.trim().length, b.trim().length)
  return shorter > 0 && start + end >= shorter / 2
}

function commonEnds(a: string, b: string): { start: number; end: number } {
  const most = Math.min(a.length, b.length)
  let start = 0
  while (start < most && a[start] === b[start]) start += 1
  let end = 0
  while (end < most - start && a.at(-1 - end) === b.at(-1 - end)) end += 1
  return { start, end }
}

/** A line as it goes into the file. `above` are the lines before it: marks and indentation follow theirs. */
function writeLine(shown: string, former: FileLine | undefined, above: readonly FileLine[]): string {
  if (former?.shown === shown) return former.text
  const now = partsOf(shown)
  const was = former && partsOf(former.shown)
  const own = former && partsOf(former.text)
  const isRule = now.kind === 'rule' || was?.kind === 'rule' || TABLE_RULE.test(shown)
  if (!was || !own || isRule) return newMark(now, above) + now.text
  const text = patchText(own.text, was.text, now.text)
  if (now.kind !== was.kind || now.indent !== was.indent) return newMark(now, above) + text
  return own.indent + (now.mark === was.mark ? own.mark : changeMark(own.mark, now)) + text
}

/** The same kind of mark with another number, level or tick. */
function changeMark(mark: string, { kind, mark: now }: LineParts): string {
  if (kind === 'task') return mark.replace(/\[.\]/, isDone(now) ? '[x]' : '[ ]')
  if (kind === 'number') return mark.replace(/\d+/, /\d+/.exec(now)?.[0] ?? '1')
  return now
}

function newMark({ kind, indent, mark }: LineParts, above: readonly FileLine[]): string {
  if (kind === 'heading') return `${mark.trim()} `
  if (kind !== 'bullet' && kind !== 'task' && kind !== 'number') return kind === 'text' ? indent : ''
  const place = placeInList(indent, above)
  const bullet = place.bullet || '-'
  if (kind === 'number') return `${place.indent}${/\d+/.exec(mark)?.[0]}. `
  return `${place.indent}${bullet} ${kind === 'task' ? (isDone(mark) ? '[x] ' : '[ ] ') : ''}`
}

/** Beside the last item of the same level, or below the text of the one that holds it. */
function placeInList(indent: string, above: readonly FileLine[]): { indent: string; bullet: string } {
  for (const line of above.toReversed()) {
    const shown = partsOf(line.shown)
    if (!shown.mark || shown.kind === 'heading') break
    const own = partsOf(line.text)
    const bullet = /^[-*+]/.exec(own.mark)?.[0] ?? ''
    if (shown.indent.length === indent.length) return { indent: own.indent, bullet }
    const width = own.mark.replace(/\[.\][ \t]*$/, '').length
    if (shown.indent.length < indent.length) return { indent: own.indent + ' '.repeat(width), bullet }
  }
  return { indent: '', bullet: '' }
}

/** Carries a change of the shown text over into the file's, which differs from it only in blanks. */
function patchText(own: string, was: string, now: string): string {
  const { start, end } = commonEnds(was, now)
  const from = placeIn(own, was, start)
  const to = Math.max(from, placeIn(own, was, was.length - end))
  return own.slice(0, from) + now.slice(start, now.length - end) + own.slice(to)
}

function placeIn(own: string, shown: string, index: number): number {
  let letters = withoutBlanks(shown.slice(0, index)).length
  let place = 0
  while (letters > 0 && place < own.length) {
    if (!BLANK.test(own[place] ?? '')) letters -= 1
    place += 1
  }
  // a cell's text stands apart from its border
  let blanks = shown[index - 1] === '|' ? Infinity : index - shown.slice(0, index).trimEnd().length
  while (blanks > 0 && BLANK.test(own[place] ?? '')) {
    blanks -= 1
    place += 1
  }
  return place
}

/** Without a blank line between them, other readers would join the two, or take the first for a heading. */
function needsGap(before: string, text: string, isOld: boolean): boolean {
  const [a, b] = [partsOf(before), partsOf(text)]
  if (a.kind === 'blank' || b.kind === 'blank') return false
  if (b.kind === 'rule') return a.kind === 'text'
  if (b.kind === 'table') return a.kind !== 'table'
  if (b.kind === 'number') return a.kind === 'text'
  if (b.kind !== 'text' || /^(?:[<>]|```|~~~)/.test(b.text)) return false
  if (a.kind === 'text') return !isOld && !/^(?:<|```|~~~)/.test(a.text)
  return a.kind !== 'heading' && a.kind !== 'rule'
}
