import { Quote } from './utils/string_utils.ts'

/** Signs of a keyword that stand for themselves. A dot, "^", a "$" at the end, "|" and a count in braces keep their meaning. */
const PLAIN_SIGNS = /[-*+()?[\\]/g
const LARGEST_COUNT = 100

/** A keyword as the answers of a search carry it. */
export const escapeKeyword = (keyword: string): string =>
  keyword.replaceAll('<', '&lt;').replace(PLAIN_SIGNS, String.raw`\$&`)

/** An escaped keyword as it was typed. */
export const typedKeyword = (word: string): string => word.replaceAll(/\\(.)/g, '$1').replaceAll('&lt;', '<')

/** What finds an escaped word in texts. One that is no pattern is meant as it stands. */
export function wordPattern(word: string): RegExp {
  // A repetition without a fixed count could take longer than any text is worth.
  const fixed = word.replaceAll(/\{(?!(\d+)\})|\$(?!$)/g, String.raw`\$&`).replaceAll('&lt;', '(?:&lt;|<)')
  const isLarge = [...fixed.matchAll(/\{(\d+)\}/g)].some(([, count]) => Number(count) > LARGEST_COUNT)
  try {
    if (!isLarge) return new RegExp(`(?:${fixed})`, 'gim')
  } catch {
    // No pattern: the signs are meant as they stand.
  }
  return plainPattern(word)
}

/** Finds an escaped word letter by letter. */
export const plainPattern = (word: string): RegExp => new RegExp(Quote(word.replaceAll(/\\(.)/g, '$1')), 'gim')

export interface FoundWord {
  readonly index: number
  readonly end: number
}

/** Where the escaped words stand closest together in a text, in the order of the text. Words that it lacks are left out. */
export function closestWords(text: string, words: readonly string[]): readonly FoundWord[] {
  const places = words.flatMap((word, of) => {
    const found = [...text.matchAll(usefulPattern(word))]
    return found.map(({ 0: { length }, index }) => ({ of, index, end: index + length }))
  })
  places.sort((one, other) => one.index - other.index)
  const wanted = new Set(places.map(({ of }) => of)).size
  const last = new Map<number, FoundWord>()
  let best: readonly FoundWord[] = []
  for (const place of places) {
    // the map keeps the order of the text: its first entry is the one that was passed longest ago
    last.delete(place.of)
    last.set(place.of, place)
    const [first] = last.values()
    if (last.size < wanted || !first) continue
    if (!best[0] || place.index - first.index < (best.at(-1)?.index ?? 0) - best[0].index) best = [...last.values()]
  }
  return best
}

/** One that also fits nothing at all, such as "a|", would find every place. */
function usefulPattern(word: string): RegExp {
  const pattern = wordPattern(word)
  return ''.search(pattern) < 0 ? pattern : plainPattern(word)
}
