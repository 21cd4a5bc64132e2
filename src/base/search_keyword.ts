/** Signs of a keyword that stand for themselves. A dot, "^", "$", "|" and a count in braces keep their meaning. */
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
  const fixed = word.replaceAll(/\{(?!(\d+)\})/g, String.raw`\{`).replaceAll('&lt;', '(?:&lt;|<)')
  const isLarge = [...fixed.matchAll(/\{(\d+)\}/g)].some(([, count]) => Number(count) > LARGEST_COUNT)
  try {
    if (!isLarge) return new RegExp(`(?:${fixed})`, 'gim')
  } catch {
    // No pattern: the signs are meant as they stand.
  }
  return plainPattern(word)
}

/** Finds an escaped word letter by letter. */
export const plainPattern = (word: string): RegExp =>
  new RegExp(word.replaceAll(/\\(.)/g, '$1').replaceAll(/[\\^$.*+?()[\]{}|-]/g, String.raw`\$&`), 'gim')
