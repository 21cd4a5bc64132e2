import { closestWords, type FoundWord } from '../../../base/search_keyword.ts'
import { decodeName } from '../../../base/note_name.ts'
import { wholeCharacters } from '../../../base/utils/string_utils.ts'

/** A piece of a text that is shown; those that the keyword has found are marked. */
interface Piece {
  readonly text: string
  readonly isHit?: true
}

/** How much of a long text is shown: a window around the hit, or all from shortly before it on. */
export type Shortening = 'around' | 'from'

const AROUND = { longerThan: 40, startsWithin: 10, before: 5, after: 35 }
const FROM = { startsBehind: 50, before: 5 }

/** Finds an escaped keyword in a stored text: as it stands, else its words where they are closest together. */
export function markKeyword(stored: string, keyword: string, shortening: Shortening = 'from'): readonly Piece[] {
  const text = decodeName(stored)
  const wanted = decodeName(keyword.trim())
  const hits = wanted ? findHits(text, wanted) : []
  if (!hits[0]) return [{ text }]
  const [from, to] = shownRange(text, hits[0].index, shortening)
  // the excerpt of a note may begin with dots of its own
  const pieces: Piece[] = from === undefined || text.startsWith('...', from) ? [] : [{ text: '...' }]
  let place = from ?? 0
  for (const { index, end } of hits) {
    pieces.push({ text: text.slice(place, Math.min(index, to)) })
    pieces.push({ text: text.slice(Math.max(place, index), Math.min(end, to)), isHit: true })
    place = Math.max(place, end)
  }
  return [...pieces, { text: text.slice(place, to) }]
    .map((piece) => ({ ...piece, text: wholeCharacters(piece.text) }))
    .filter((piece) => piece.text)
}

function findHits(text: string, keyword: string): readonly FoundWord[] {
  const [whole] = closestWords(text, [keyword])
  return whole ? [whole] : closestWords(text, keyword.split(/\s+/))
}

function shownRange(text: string, index: number, shortening: Shortening): [from: number | undefined, to: number] {
  const isAround = shortening === 'around'
  if (isAround && text.length > AROUND.longerThan)
    return [index < AROUND.startsWithin ? 0 : index - AROUND.before, index + AROUND.after]
  return [!isAround && index > FROM.startsBehind ? index - FROM.before : undefined, text.length]
}
