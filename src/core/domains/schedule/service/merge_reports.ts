import { Parser } from 'htmlparser2'

/** A paragraph, a list, an item of a list. */
interface Block {
  readonly tag: string
  readonly html: string
  readonly inner: readonly [start: number, end: number]
  /** Two blocks with the same words are the same. */
  readonly words: string
}

/**
 * Two versions of a report that were changed apart, as one text: what both have stands once, and all else of either
 * stays in its place. A version that is already part of the other adds nothing.
 */
export function mergeReports(own: string, other: string): string {
  if (own === other) return own
  const [mine, theirs] = [blocksOf(own), blocksOf(other)]
  const merged: string[] = []
  let [i, j] = [0, 0]
  for (const [nextMine, nextTheirs] of [...commonBlocks(mine, theirs), [mine.length, theirs.length] as const]) {
    merged.push(mergeGap(mine.slice(i, nextMine), theirs.slice(j, nextTheirs)), mine[nextMine]?.html ?? '')
    ;[i, j] = [nextMine + 1, nextTheirs + 1]
  }
  return merged.join('')
}

function mergeGap(mine: readonly Block[], theirs: readonly Block[]): string {
  const [list, otherList] = [mine[0], theirs[0]]
  const areLists = mine.length === 1 && theirs.length === 1 && list?.tag === otherList?.tag
  if (!areLists || !list || !otherList || !/^[ou]l$/.test(list.tag))
    return [...mine, ...theirs].map(({ html }) => html).join('')
  const [start, end] = list.inner
  const items = mergeReports(list.html.slice(start, end), otherList.html.slice(...otherList.inner))
  return list.html.slice(0, start) + items + list.html.slice(end)
}

/** The places of the longest sequence of blocks that both have. */
function commonBlocks(mine: readonly Block[], theirs: readonly Block[]): (readonly [number, number])[] {
  const lengths = Array.from({ length: mine.length + 1 }, () => new Uint16Array(theirs.length + 1))
  const lengthAt = (i: number, j: number) => lengths[i]?.[j] ?? 0
  for (const [i, row] of [...lengths.entries()].toReversed())
    for (let j = theirs.length - 1; i < mine.length && j >= 0; j -= 1) {
      const isSame = mine[i]?.words === theirs[j]?.words
      row[j] = isSame ? lengthAt(i + 1, j + 1) + 1 : Math.max(lengthAt(i + 1, j), lengthAt(i, j + 1))
    }
  const found: (readonly [number, number])[] = []
  for (let i = 0, j = 0; i < mine.length && j < theirs.length;) {
    if (mine[i]?.words === theirs[j]?.words) found.push([i++, j++])
    else if (lengthAt(i + 1, j) >= lengthAt(i, j + 1)) i += 1
    else j += 1
  }
  return found
}

function blocksOf(html: string): Block[] {
  const blocks: Block[] = []
  let [depth, start, innerStart, words] = [0, 0, 0, '']
  const add = (tag: string, innerEnd: number, end: number) => {
    const text = html.slice(start, end)
    // without a word, as a picture or a line, a block is known by its tags
    if (text.trim())
      blocks.push({
        tag,
        html: text,
        inner: [innerStart - start, innerEnd - start],
        words: words.replace(/\s+/g, ' ').trim() || text,
      })
    ;[start, words] = [end, '']
  }
  const parser = new Parser({
    onopentag() {
      if (depth === 0 && parser.startIndex > start) add('', start, parser.startIndex)
      if (depth === 0) innerStart = parser.endIndex + 1
      depth += 1
    },
    ontext: (text) => void (words += text),
    onclosetag(tag, isImplied) {
      depth -= 1
      if (depth === 0) add(tag, isImplied ? innerStart : parser.startIndex, parser.endIndex + 1)
    },
  })
  parser.end(html)
  if (start < html.length) add('', start, html.length)
  return blocks
}
