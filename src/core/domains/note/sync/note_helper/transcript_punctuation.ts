const SIGNS = '。？！，；：,.?!;:'

/** Speech recognition puts a sentence's final punctuation at the start of the next segment; this moves it back. */
export function movePunctuation<T extends { readonly content: string }>(segments: readonly T[]): T[] {
  const moved: T[] = []
  for (const segment of segments) {
    const content = segment.content.trim()
    const previous = moved.at(-1)
    const sign = previous && content && SIGNS.includes(content.charAt(0)) ? content.charAt(0) : ''
    if (previous && sign) moved[moved.length - 1] = { ...previous, content: previous.content + sign }
    moved.push({ ...segment, content: content.slice(sign.length) })
  }
  return moved
}
