import { plainPattern, wordPattern } from '../../../base/search_keyword.ts'
import { decodeName } from '../../shared/note_names.ts'

/** A text around the first place where it holds the keyword; without one all of it stands in `before`. */
interface MarkedText {
  readonly before: string
  readonly hit: string
  readonly after: string
}

/** How much of a long text is shown: a window around the hit, or all from shortly before it on. */
export type Shortening = 'around' | 'from'

const AROUND = { longerThan: 40, startsWithin: 10, before: 5, after: 35 }
const FROM = { startsBehind: 50, before: 5 }

/** Finds an escaped keyword in a stored text. */
export function markKeyword(stored: string, keyword: string, shortening: Shortening = 'from'): MarkedText {
  const text = decodeName(stored)
  const found = keyword.trim() ? findWord(text, decodeName(keyword.trim())) : undefined
  if (!found) return { before: text, hit: '', after: '' }
  const { index } = found
  const end = index + found[0].length
  const [from, to] = shownRange(text, index, shortening)
  // the excerpt of a note may begin with dots of its own
  const dots = from === undefined || text.startsWith('...', from) ? '' : '...'
  return {
    before: dots + text.slice(from, index),
    hit: text.slice(index, Math.min(end, to)),
    after: text.slice(end, to),
  }
}

function shownRange(text: string, index: number, shortening: Shortening): [from: number | undefined, to: number] {
  const isAround = shortening === 'around'
  if (isAround && text.length > AROUND.longerThan)
    return [index < AROUND.startsWithin ? 0 : index - AROUND.before, index + AROUND.after]
  return [!isAround && index > FROM.startsBehind ? index - FROM.before : undefined, text.length]
}

function findWord(text: string, word: string): RegExpExecArray | null {
  const pattern = wordPattern(word)
  // one that also fits nothing at all, such as "a|", would mark nothing
  const isUseful = !pattern.test('')
  pattern.lastIndex = 0
  return (isUseful ? pattern : plainPattern(word)).exec(text)
}
