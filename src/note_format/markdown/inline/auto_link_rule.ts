/*
 * Turns bare web addresses into links, but only in text between tags and outside a, code and pre
 * elements. Each candidate is cut back to the address proper, and what was cut off follows the
 * link as plain text.
 */
import { findStructuralBoundary } from '../../../base/utils/bracket_end.ts'
import type { InlineRule } from '../tokens.ts'
import { escapeAttribute, unescapeHtml } from './escape_html.ts'
import { OpenTags, splitTags } from './tags.ts'

/** Up to a blank; angle brackets are written as entities by now. */
const CANDIDATE = /(?:https?:\/\/|www\.)(?:(?!&[lg]t;)[^\s<])*/g
const SENTENCE_MARK = /[，。！？；：、]/

/** Web addresses written as they are. */
export class AutoLinkRule implements InlineRule {
  render({ text }: { readonly text: string }): string {
    return text.includes('://') || text.includes('www.') ? linkifyHtmlText(text) : text
  }
}

function linkifyHtmlText(html: string): string {
  const tags = new OpenTags((_tag, name) => /^(?:a|code|pre)$/.test(name))
  return splitTags(html)
    .map((part, index) => {
      // Even parts are text and odd ones tags, which update what is open for the text after them.
      if (index % 2 === 0) return tags.isProtected ? part : part.replace(CANDIDATE, renderLink)
      tags.updateOpenTags(part)
      return part
    })
    .join('')
}

function renderLink(candidate: string): string {
  const link = splitUrlBoundary(candidate)
  if (!link) return candidate
  // Unescaped first, or `&amp;` would end up as `&amp;amp;`.
  const href = escapeAttribute(normalizeHref(link))
  return `<a href="${href}" target="_blank" rel="noopener noreferrer">${link}</a>${candidate.slice(link.length)}`
}

/** The address without what belongs to the sentence around it. */
function splitUrlBoundary(candidate: string): string {
  const [address = ''] = candidate.split(SENTENCE_MARK, 1)
  let end = findStructuralBoundary(address)
  while (end > 0 && '.,!?;:'.includes(candidate[end - 1] ?? '') && !endsWithEntity(candidate, end)) end--
  return candidate.slice(0, end)
}

function endsWithEntity(text: string, end: number): boolean {
  // Six characters are enough for the longest of these, `&quot;`.
  return text[end - 1] === ';' && /&(?:amp|quot|#39);$/.test(text.slice(Math.max(0, end - 6), end))
}

function normalizeHref(link: string): string {
  const address = unescapeHtml(link)
  // Without a scheme a browser would resolve the address against the page's own.
  return address.startsWith('www.') ? `https://${address}` : address
}
