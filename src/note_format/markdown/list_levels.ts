import type { ListToken, MarkdownToken } from './tokens.ts'
import { LIST_BLOCK_TYPES, MarkdownBlockType } from './tokens.ts'

interface Level {
  /** What the indentation gave. */
  readonly raw: number
  readonly depth: number
  readonly outer: Level | undefined
}

const TAB_WIDTH = 4

/** Makes the levels of neighbouring list lines dense: each deeper line lies one level below the one it follows. */
export class ListLevels {
  /** Where each line stands, so that a list that is still being received goes on as it began. */
  private readonly known = new WeakMap<MarkdownToken, Level>()
  private readonly isLoose: boolean

  /** A loose list goes on behind blank lines and behind what belongs to an item. */
  constructor(isLoose = false) {
    this.isLoose = isLoose
  }

  beautify(tokens: readonly MarkdownToken[], previous?: MarkdownToken): void {
    let top = previous && this.known.get(previous)
    for (const token of tokens) {
      const { indent = 0 } = token
      if (isList(token)) {
        const raw = this.isLoose ? Math.floor(indent / 2) : token.level
        while (top && top.raw > raw) top = top.outer
        if (top?.raw !== raw) top = { raw, depth: top ? top.depth + 1 : 0, outer: top }
        token.level = top.depth
      } else if (!this.isLoose || endsLooseList(token)) top = undefined
      else if (indent) token.itemDepth = depthOfText(indent, top)
      if (top) this.known.set(token, top)
    }
  }
}

function isList(token: MarkdownToken): token is ListToken {
  return LIST_BLOCK_TYPES.has(token.type)
}

/** How far a line is indented, in blanks. */
export function indentOf(line = ''): number {
  const blanks = /^\s*/.exec(line)?.[0] ?? ''
  return blanks.replaceAll('\t', ' '.repeat(TAB_WIDTH)).length
}

/** Of the items that are open, a text belongs to the last one that begins left of it. */
function depthOfText(indent: number, last: Level | undefined): number {
  let item = last
  while (item && item.raw * 2 >= indent) item = item.outer
  return item ? item.depth + 1 : 0
}

const endsLooseList = ({ type, text }: MarkdownToken): boolean =>
  type === MarkdownBlockType.Heading ||
  type === MarkdownBlockType.Horizontal ||
  (type === MarkdownBlockType.Paragraph && /^\S/.test(text))
