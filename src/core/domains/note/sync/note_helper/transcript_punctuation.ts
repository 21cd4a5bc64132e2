const SIGNS = '。？！，；：,.?!;:'

interface Segment {
  readonly content: string
}

/**
 * Speech recognition puts a sentence's final punctuation at the start of the next segment; this moves it back. Segments
 * may be single words, so the blanks around them belong to the text.
 */
export function movePunctuation<T extends Segment>(segments: readonly T[]): T[] {
  const moved: T[] = []
  for (const segment of segments) {
    const content = segment.content.trimStart()
    const previous = moved.at(-1)
    const sign = previous && content && SIGNS.includes(content.charAt(0)) ? content.charAt(0) : ''
    if (previous && sign) moved[moved.length - 1] = { ...previous, content: previous.content.trimEnd() + sign }
    moved.push(sign ? { ...segment, content: content.slice(1) } : segment)
  }
  return moved
}

/** A letter of a script that has blanks between its words. */
const [ENDS, BEGINS] = [
  /[\p{L}--[\p{sc=Han}\p{sc=Hiragana}\p{sc=Katakana}\p{sc=Thai}]]$/v,
  /^[\p{L}--[\p{sc=Han}\p{sc=Hiragana}\p{sc=Katakana}\p{sc=Thai}]]/v,
]

/** Earlier versions stored transcripts without the blanks between their words. */
export const lacksBlanks = (segments: readonly Segment[]): boolean =>
  segments.every(({ content }) => content === content.trim()) &&
  segments.some(({ content }, place) => BEGINS.test(content) && ENDS.test(segments[place - 1]?.content ?? ''))

export const hasSameWords = (some: readonly Segment[], others: readonly Segment[]): boolean => {
  const words = (segments: readonly Segment[]) => segments.map(({ content }) => content.replace(/\s/g, '')).join('\n')
  return words(some) === words(others)
}
