import { isLocalPath, linkedFileAddress } from '../../../base/utils/path_text.ts'
import { renderPicturePreview } from '../rules/file_uri_rule.ts'
import type { InlineRule } from '../tokens.ts'
import { escapeAttribute, unescapeHtml } from './escape_html.ts'
import { renderLink } from './markdown_link_rule.ts'
import { mapText } from './tags.ts'

/** The address may hold blanks and pairs of brackets, and a title behind it. */
const PICTURE = /!\[([^\]\n]*)\]\(([^()\n]*(?:\([^()\n]*\)[^()\n]*)*)\)/g
const TITLE = /\s+(["'])[^]*\1$/

/** A picture from the web is only linked: fetched unasked, its address could carry data out. */
export class PictureRule implements InlineRule {
  render({ text }: { readonly text: string }): string {
    return text.includes('![') ? mapText(text, (part) => part.replace(PICTURE, renderPicture)) : text
  }
}

function renderPicture(source: string, title: string, target: string): string {
  const given = unescapeHtml(target)
    .trim()
    .replace(TITLE, '')
    .replace(/^<(.*)>$/, '$1')
  const address = isLocalPath(given) ? linkedFileAddress(given) : given
  if (/^file:\/\/\//i.test(address)) return renderPicturePreview(address, title)
  if (/^data:image\//i.test(address))
    return `<img src="${escapeAttribute(address)}" alt="${escapeAttribute(unescapeHtml(title))}"/>`
  return /^https?:/i.test(address) ? renderLink(address, title || escapeAttribute(address)) : source
}
