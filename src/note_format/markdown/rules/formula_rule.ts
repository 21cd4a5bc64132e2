import type { MarkdownBlockRule, ParagraphToken, ParsedBlock } from '../tokens.ts'
import { MarkdownBlockType } from '../tokens.ts'

const OPENING = /^\s*(?:\$\$|\\\[)/
const CLOSINGS: Readonly<Record<string, string>> = { $$: '$$', '\\[': '\\]' }

/** A formula that begins on one line and ends on another. A blank line ends it too, as in TeX: then it was none. */
export class FormulaRule implements MarkdownBlockRule<ParagraphToken> {
  parse(lines: readonly string[], index: number): ParsedBlock<ParagraphToken> | undefined {
    const opening = OPENING.exec(lines[index] ?? '')?.[0] ?? ''
    const closing = CLOSINGS[opening.trim()]
    if (!closing || lines[index]?.includes(closing, opening.length)) return undefined
    let end = index + 1
    while (end < lines.length && lines[end]?.trim() && !lines[end]?.includes(closing)) end++
    if (end < lines.length && !lines[end]?.trim() && end < lines.length - 1) return undefined
    const text = lines.slice(index, end + 1).join('\n')
    return { token: { type: MarkdownBlockType.Paragraph, text }, index: Math.min(end, lines.length - 1) }
  }
}

/** Its signs mean something in TeX, and nothing in Markdown. */
export const isFormula = (text: string): boolean => OPENING.test(text) && text.includes('\n')
