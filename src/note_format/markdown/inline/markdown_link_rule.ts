import type { InlineRule } from '../tokens.ts'
import { escapeAttribute, unescapeHtml } from './escape_html.ts'
import { CODE, mapTextAroundCode } from './tags.ts'

const TARGET = /[^\s()]+(?:\([^\s()]*\)[^\s()]*)*\)/y

/** "[text](target)" */
export class MarkdownLinkRule implements InlineRule {
  render({ text }: { readonly text: string }): string {
    return text.includes('](') ? mapTextAroundCode(text, renderTextSegment) : text
  }
}

/** Refuses addresses that run a script, however disguised, and data other than pictures. */
export function isAllowedUrl(url: string): boolean {
  // oxlint-disable-next-line no-control-regex -- browsers skip these characters
  const address = url.replace(/[\u0000-\u001F\u007F\s]/g, '').toLowerCase()
  if (address.startsWith('javascript:') || address.startsWith('vbscript:')) return false
  return !address.startsWith('data:') || address.startsWith('data:image/')
}

/** The text may hold markup. */
export function renderLink(target: string, text: string): string {
  const address = escapeAttribute(target)
  return (
    `<a href="${address}" data-md-link="true" data-md-href="${address}"` +
    ` target="_blank" rel="noopener noreferrer">${text}</a>`
  )
}

function renderTextSegment(text: string): string {
  let html = ''
  let done = 0
  /** Where the text of the next link may begin: behind the last "]". */
  let from = 0
  for (let end = text.indexOf(']'); end >= 0; end = text.indexOf(']', from)) {
    const open = text[end + 1] === '(' ? findOpening(text, from, end, done) : -1
    from = end + 1
    if (open < 0) continue
    TARGET.lastIndex = end + 2
    const found = TARGET.exec(text)?.[0]
    if (!found) continue
    const target = unescapeHtml(found.slice(0, -1))
    if (target.includes(CODE) || !isAllowedUrl(target)) continue
    html += text.slice(done, open) + renderLink(target, text.slice(open + 1, end))
    done = from = end + 2 + found.length
  }
  return html + text.slice(done)
}

/** The first "[" with text behind it; one character that is no "!" and no part of another link stands before it. */
function findOpening(text: string, from: number, end: number, done: number): number {
  for (let open = from; open < end - 1; open++) {
    if (text[open] === '[' && (open === 0 || (open > done && text[open - 1] !== '!'))) return open
  }
  return -1
}
