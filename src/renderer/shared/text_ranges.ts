import { Quote } from '../../base/utils/string_utils.ts'

export function textsIn(root: Node): Text[] {
  const walker = document.createTreeWalker(root, NodeFilter.SHOW_TEXT)
  const texts: Text[] = []
  while (walker.nextNode()) texts.push(walker.currentNode as Text)
  return texts
}

/** Where the words stand, in any case, in texts that read as one. */
export function rangesOf(texts: readonly Text[], words: string): Range[] {
  const starts: number[] = []
  let whole = ''
  for (const { data } of texts) {
    starts.push(whole.length)
    whole += data
  }
  const letters = Array.from(words, (letter) => (/\s/.test(letter) ? String.raw`\s` : Quote(letter)))
  // the caret beside a link stands in a sign that nobody sees
  const pattern = new RegExp(letters.join('\uFEFF?'), 'gi')
  return [...whole.matchAll(pattern)].flatMap(({ index, 0: { length } }) => {
    const first = starts.findLastIndex((start) => start <= index)
    const last = starts.findLastIndex((start) => start < index + length)
    const [from, to] = [texts[first], texts[last]]
    if (!from || !to || !length) return []
    const range = from.ownerDocument.createRange()
    range.setStart(from, index - (starts[first] ?? 0))
    range.setEnd(to, index + length - (starts[last] ?? 0))
    return [range]
  })
}
