import type { FrontMatterToken, MarkdownBlockRule, ParsedBlock } from '../tokens.ts'
import { MarkdownBlockType } from '../tokens.ts'

const FENCE = '---'

/** "key:value" lines at the start of a text; the tokenizer asks this rule for the first line only. */
export class FrontMatterRule implements MarkdownBlockRule<FrontMatterToken> {
  parse(lines: readonly string[], index: number): ParsedBlock<FrontMatterToken> | undefined {
    if (index !== 0 || lines[0]?.trim() !== FENCE) return undefined
    const content = new Map<string, string>()
    let end = 1
    for (; end < lines.length && lines[end]?.trim() !== FENCE; end++) {
      const line = lines[end] ?? ''
      const colon = line.indexOf(':')
      const key = (colon < 0 ? line : line.slice(0, colon)).trim()
      if (key || colon >= 0) content.set(key, colon < 0 ? '' : line.slice(colon + 1).trim())
    }
    return {
      token: { type: MarkdownBlockType.FrontMatter, text: '', content },
      index: Math.min(end, lines.length - 1),
    }
  }
}
