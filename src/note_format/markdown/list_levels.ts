import type { ListToken, MarkdownToken } from './tokens.ts'
import { LIST_BLOCK_TYPES, MarkdownBlockType } from './tokens.ts'

interface Level {
  /** The level that the indentation gave. */
  readonly raw: number
  readonly depth: number
  readonly outer: Level | undefined
}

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
      if (isList(token)) {
        while (top && top.raw > token.level) top = top.outer
        if (top?.raw !== token.level) top = { raw: token.level, depth: top ? top.depth + 1 : 0, outer: top }
        token.level = top.depth
      } else if (!this.isLoose || endsLooseList(token)) top = undefined
      if (top) this.known.set(token, top)
    }
  }
}

function isList(token: MarkdownToken): token is ListToken {
  return LIST_BLOCK_TYPES.has(token.type)
}

const endsLooseList = ({ type, text }: MarkdownToken): boolean =>
  type === MarkdownBlockType.Heading ||
  type === MarkdownBlockType.Horizontal ||
  (type === MarkdownBlockType.Paragraph && /^\S/.test(text))
