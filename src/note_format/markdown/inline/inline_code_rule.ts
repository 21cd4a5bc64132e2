import type { MarkdownConverterOptions } from '../options.ts'
import type { InlineRule } from '../tokens.ts'
import { BLOCK_TYPE } from '../../../base/stored_html.ts'
import { quoteHtml } from './escape_html.ts'
import { BEHIND_CODE } from './tags.ts'

export class InlineCodeRule implements InlineRule {
  private readonly options: MarkdownConverterOptions

  constructor(options: MarkdownConverterOptions) {
    this.options = options
  }

  render({ text }: { readonly text: string }): string {
    if (this.options.eableHighlightDoubleBacktick && text.includes('``')) {
      // a single backtick may stand in the code, two end it
      const html = this.replaceSpans(text, '``')
      if (html !== text) return html
    }
    return this.renderSingle(text)
  }

  protected renderSingle(text: string): string {
    return this.replaceSpans(text, '`')
  }

  private replaceSpans(text: string, fence: string): string {
    const { keepsCode, eableHighlight } = this.options
    if (!keepsCode) return replaceSpans(text, fence, renderCodeBlock)
    return replaceSpans(text, fence, (code) =>
      eableHighlight ? codeSpan(literalCode(code)) : fence + literalCode(code) + fence,
    )
  }
}

/** The first group in square brackets names the handwriting behind the code; no such group is part of the code. */
export function renderCodeBlock(source: string): string {
  // a tag in code is meant to be read
  const code = source.replaceAll('<', '&lt;').replaceAll('>', '&gt;')
  const end = code.lastIndexOf(']') + 1
  const groups = code.slice(0, end)
  const label = /\[([^\]]+)\]/.exec(groups)?.[1]
  const handwriting = label === undefined ? '' : ` data-handwrite="${quoteHtml(label)}"`
  const rest = groups.replace(/\[[^\]]+\]/g, '') + code.slice(end)
  return codeSpan(rest, handwriting)
}

/** The signs that begin or end markup stand as references, which the rules to come leave alone. */
const literalCode = (code: string): string =>
  code.replace(/[^\p{L}\p{N}\s&#;]/gu, (sign) => `&#${sign.codePointAt(0)};`)

const codeSpan = (html: string, attributes = ''): string =>
  `<span data-mce-type="${BLOCK_TYPE.INLINE_CODE}" class="code"${attributes}>${html}</span>${BEHIND_CODE}`

function replaceSpans(text: string, fence: string, render: (code: string) => string): string {
  let html = ''
  let done = 0
  let open = text.indexOf(fence)
  while (open >= 0) {
    const start = open + fence.length
    const end = text.indexOf(fence, start)
    if (end < 0) break
    if (end === start) {
      open++
      if (!text.startsWith(fence, open)) open = text.indexOf(fence, open)
      continue
    }
    html += text.slice(done, open) + render(text.slice(start, end))
    done = end + fence.length
    open = text.indexOf(fence, done)
  }
  return html + text.slice(done)
}
