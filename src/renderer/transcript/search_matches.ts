import { Quote } from '../../base/utils/string_utils.ts'
import type { ShownBlock } from './block_view.ts'
import { findRoleNameText, hasCounterpart, isRoleBlock, textNodeOf } from './span_helpers.ts'

export interface Query {
  readonly keyword: string
  readonly isCaseSensitive: boolean
  readonly isWholeWord: boolean
  readonly inSpeaker: boolean
}

/** `start` and `end` count in the whole text of a paragraph, or in a speaker's name. */
export interface Match {
  readonly element: Element
  readonly start: number
  readonly end: number
}

export function findMatches(shown: readonly ShownBlock[], query: Query): Match[] {
  const literal = Quote(query.keyword)
  const word = query.isWholeWord ? `\\b${literal}\\b` : literal
  // In a name, overlapping occurrences all count.
  const pattern = new RegExp(query.inSpeaker ? `(?=${word})` : word, query.isCaseSensitive ? 'g' : 'gi')
  return shown.flatMap(({ element, block }) => {
    if (block.kind === 'gap' || (block.kind === 'speaker') !== query.inSpeaker) return []
    const text = block.kind === 'speaker' ? block.text : block.words.map((one) => one.text).join('')
    return [...text.matchAll(pattern)].map(({ index }) => ({
      element,
      start: index,
      end: index + query.keyword.length,
    }))
  })
}

/** Static: thousands of live ranges would slow down every key. */
export function rangeOf({ element, start, end }: Match): StaticRange {
  const [startContainer, startOffset] = positionAt(element, start, true)
  const [endContainer, endOffset] = positionAt(element, end, false)
  return new StaticRange({ startContainer, startOffset, endContainer, endOffset })
}

/** The new text belongs to the first word of the match, and has its times. */
export function rewriteMatch(match: Match, replacement: string): void {
  const [first, from] = positionAt(match.element, match.start, true)
  const [last, to] = positionAt(match.element, match.end, false)
  if (!(first instanceof Text && last instanceof Text)) return
  if (first === last) return first.replaceData(from, to - from, replacement)

  first.replaceData(from, first.length, replacement)
  last.deleteData(0, to)
  let span = first.parentElement?.nextElementSibling
  while (span && !span.contains(last)) {
    const next = span.nextElementSibling
    if (hasCounterpart(span)) textNodeOf(span).data = ''
    else span.remove()
    span = next
  }
}

/** Between two words, a start lies in the later word and an end in the earlier one. */
function positionAt(element: Element, offset: number, isStart: boolean): [Node, number] {
  if (isRoleBlock(element)) return [findRoleNameText(element) ?? element, offset]
  let rest = offset
  for (let child = element.firstChild; child; child = child.nextSibling) {
    const length = child.textContent?.length ?? 0
    if (rest < length || (!isStart && rest === length)) return [child.firstChild ?? child, rest]
    rest -= length
  }
  return [element, element.childNodes.length]
}
