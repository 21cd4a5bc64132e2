import { Quote } from '../../../base/utils/string_utils.ts'
import { rangesOf, textsIn } from '../../shared/text_ranges.ts'
import { noteTextOf } from '../workspace/note_workspace.ts'

const SEARCHED =
  '.message-user-rich, .message-reference-chip, .message-row > .answer, .assistant-execution-panel > .answer'
const SKIPPED = '.note-item, .file-md-item'

/** The hits in reading order; they never overlap, and may run across bold words and links. A note is one, on its card. */
export function collectChatSearchMatches(root: Element, keyword: string): Range[] {
  if (!keyword) return []
  const pattern = new RegExp(Quote(keyword), 'gi')
  return [...root.querySelectorAll(SEARCHED)].flatMap((field) => {
    const texts = textsIn(field).filter(({ parentElement }) => !parentElement?.closest(SKIPPED))
    const cards = [...field.querySelectorAll('.note-item')].filter((card) => noteTextOf(card).search(pattern) >= 0)
    return [...rangesOf(texts, keyword), ...cards.map(titleOf)].toSorted((a, b) =>
      a.compareBoundaryPoints(Range.START_TO_START, b),
    )
  })
}

function titleOf(card: Element): Range {
  const range = new Range()
  range.selectNodeContents(card.querySelector('.note-item-title') ?? card)
  return range
}

export function applyChatSearchHighlights(hits: readonly Range[], current: number): void {
  const [others, chosen] = [new Highlight(), new Highlight()]
  for (const [place, hit] of hits.entries()) (place === current ? chosen : others).add(hit)
  CSS.highlights.set('mentra-chat-search-hit', others)
  CSS.highlights.set('mentra-chat-search-hit-current', chosen)
}

export function scrollSearchHitIntoView(scroller: Element, hit: Range | undefined): void {
  if (!hit) return
  const middleOf = ({ top, height }: DOMRect) => top + height / 2
  const top = middleOf(hit.getBoundingClientRect()) - middleOf(scroller.getBoundingClientRect())
  scroller.scrollBy({ top, behavior: 'smooth' })
}
