import { Parser } from 'htmlparser2'

/** A paragraph, a list, an item of a list. */
interface Block {
  readonly tag: string
  readonly html: string
  readonly inner: readonly [start: number, end: number]
  /** Two blocks with the same words are the same. */
  readonly words: string
}

/** Whether both texts have the same lines, in any order. */
export function hasSameWords(one: string, other: string): boolean {
  const [words, others] = [wordsOf(one), wordsOf(other)]
  return words.size === others.size && [...words].every((line) => others.has(line))
}

type Stays = (block: Block) => boolean

/**
 * Two versions of a report that were changed apart, as one text: what both have stands once, and all else of either
 * stays in its place. A version that is already part of the other adds nothing.
 *
 * The origins are what each version was made from, as far as it is known. A line that one version still has and the
 * other one, made from it, has not was deleted or changed there, and does not come back.
 */
export function mergeReports(own: string, other: string, ownOrigin = '', otherOrigin = ownOrigin): string {
  if (own === other) return own
  const [ownLines, otherLines] = [linesOf(own), linesOf(other)]
  // Each line counts as often as it stands there. One that was only moved stays where the own version has it.
  const deleted = without(ownLines, [...otherLines, ...without(ownLines, linesOf(otherOrigin))])
  const added = without(otherLines, [...ownLines, ...without(linesOf(ownOrigin), ownLines)])
  return mergeTexts(
    own,
    other,
    ({ words }) => !takeOut(deleted, words),
    (block) => takeOut(added, block.words) || isBlank(block),
  )
}

function mergeTexts(own: string, other: string, ownStays: Stays, otherStays: Stays): string {
  const [mine, theirs] = [blocksOf(own), blocksOf(other)]
  const merged: string[] = []
  let [i, j] = [0, 0]
  for (const [nextMine, nextTheirs] of [...commonBlocks(mine, theirs), [mine.length, theirs.length] as const]) {
    const gap = [mine.slice(i, nextMine), theirs.slice(j, nextTheirs)] as const
    merged.push(mergeGap(...gap, ownStays, otherStays), mine[nextMine]?.html ?? '')
    ;[i, j] = [nextMine + 1, nextTheirs + 1]
  }
  return merged.join('')
}

function mergeGap(mine: readonly Block[], theirs: readonly Block[], ownStays: Stays, otherStays: Stays): string {
  const [list, otherList] = [mine[0], theirs[0]]
  const areLists = mine.length === 1 && theirs.length === 1 && list?.tag === otherList?.tag
  if (!areLists || !list || !otherList || !isList(list)) return keep(mine, ownStays) + keep(theirs, otherStays)
  return withItems(list, mergeTexts(innerHtml(list), innerHtml(otherList), ownStays, otherStays))
}

function keep(blocks: readonly Block[], stays: Stays): string {
  const kept = blocks.map((block) => {
    if (!isList(block)) return stays(block) ? block.html : ''
    return withItems(block, keep(blocksOf(innerHtml(block)), stays))
  })
  return kept.join('')
}

/** Nothing when no item is left. */
const withItems = ({ html, inner: [start, end] }: Block, items: string): string =>
  items && html.slice(0, start) + items + html.slice(end)

const isList = ({ tag }: Block): boolean => /^[ou]l$/.test(tag)
const innerHtml = ({ html, inner }: Block): string => html.slice(...inner)

const isBlank = ({ html, words }: Block): boolean => words === html && !html.includes('<img')

/** The words of each paragraph and each item of a list. */
const wordsOf = (html: string): Set<string> => new Set(linesOf(html))
const linesOf = (html: string): string[] =>
  blocksOf(html).flatMap((block) => (isList(block) ? linesOf(innerHtml(block)) : block.words))

/** The first lines less the others, each as often as it stands in both. */
function without(lines: readonly string[], others: readonly string[]): string[] {
  const rest = [...others]
  return lines.filter((line) => !takeOut(rest, line))
}

/** Answers whether the line was there. One that stands there several times is taken out once. */
function takeOut(lines: string[], line: string): boolean {
  const place = lines.indexOf(line)
  if (place >= 0) lines.splice(place, 1)
  return place >= 0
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
