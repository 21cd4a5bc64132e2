import { wordPattern } from '../../base/search_keyword.ts'

/** "s" as well as the two signs: stored keywords of the notebook put them before a word. */
const BEFORE_FIRST_WORD = /[.|s]/i
const LINE_END = /[\n\r\u2028\u2029]/g

/**
 * Finds the words of a keyword in texts: the first one begins the hit, the others follow on the same line in any order.
 * Every search through a text takes time in proportion to its length, whatever the keyword.
 */
export class KeywordPattern {
  readonly words: readonly string[]
  private readonly first: RegExp
  private readonly others: readonly RegExp[]

  constructor(words: readonly string[]) {
    this.words = words
    const [first = '', ...others] = words
    this.first = wordPattern(first)
    this.others = others.map(wordPattern)
  }

  /** Where the hit begins, and where that of its words stands which ends last. */
  search(
    text: string,
  ): { readonly start: number; readonly lastWord: readonly [start: number, end: number] } | undefined {
    let from = 0
    let others: readonly number[] = []
    for (;;) {
      const start = next(this.first, text, from)
      if (start < 0) return undefined
      let hit = start
      while (hit > from && BEFORE_FIRST_WORD.test(text[hit - 1] ?? '')) hit--
      const end = lineEnd(text, start)
      // The first hit of a line has the most of the line behind it, so a later one cannot do better.
      // A word that was found further down is not looked for again from every line above it.
      others = this.others.map((word, index) => {
        const known = others[index] ?? -1
        return known >= hit ? known : next(word, text, hit)
      })
      if (others.every((place) => place >= 0 && place < end)) {
        const words = [
          [start, this.first.lastIndex] as const,
          ...others.map((place, index) => [place, this.others[index]?.lastIndex ?? place] as const),
        ]
        return { start: hit, lastWord: words.reduce((last, word) => (word[1] > last[1] ? word : last)) }
      }
      if (others.includes(-1) || end >= text.length) return undefined
      from = end + 1
    }
  }

  matches = (text: string): boolean => !!this.search(text)
}

function next(pattern: RegExp, text: string, from: number): number {
  pattern.lastIndex = from
  return pattern.exec(text)?.index ?? -1
}

function lineEnd(text: string, from: number): number {
  const end = next(LINE_END, text, from)
  return end < 0 ? text.length : end
}
