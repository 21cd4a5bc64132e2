/** Tags that a note's text may carry where `eableHtmlTag` is on. */
export const htmlTagWhitelist = {
  tags: new Set('b br em h1 h2 h3 h4 h5 h6 hr i p span strong u'.split(' ')),
  globalAttrs: new Set(['title']),
  attrsByTag: new Map<string, ReadonlySet<string>>(),
} as const

const VOID_TAGS = new Set(['br', 'hr'])
const ENTITIES: Readonly<Record<string, string>> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' }
const CHARACTERS: Readonly<Record<string, string>> = {
  '&amp;': '&',
  '&lt;': '<',
  '&gt;': '>',
  '&quot;': '"',
  '&#39;': "'",
}
const CLOSING_TAG = /^<\s*\/\s*([a-z][\w:-]*)\s*>$/i
const OPENING_TAG = /^<\s*([a-z][\w:-]*)([^]*)>$/i
const ATTRIBUTE = /([^\s"'<>/=]+)(?:\s*=\s*(?:"([^"]*)"|'([^']*)'|([^\s"'=<>`]+)))?/g

/** A block's text for HTML. Decimal character references count as their character. */
export function escapeHtmlText(text: string, keepAllowedTags = false): string {
  const plain = text.includes('&#') ? text.replace(/&#(\d+);/g, (_all, digits: string) => characterOf(digits)) : text
  return keepAllowedTags ? escapeAroundTags(plain) : escapeText(plain)
}

/** A character reference that stands in the text itself, so that reading does not turn it into its character. */
export function protectReferences(text: string): string {
  return text.includes('&#') ? text.replace(/&(?=#\d)/g, '&#38;') : text
}

export function escapeAttribute(text: string): string {
  return text.replace(/[&<>"]/g, (character) => ENTITIES[character] ?? character)
}

/** Text that is already escaped, or holds tags, as the value of an attribute. */
export function quoteHtml(html: string): string {
  return html.replace(/[<>"]/g, (character) => ENTITIES[character] ?? character)
}

export function unescapeHtml(text: string): string {
  return text.replace(/&(?:amp|lt|gt|quot|#39);/g, (entity) => CHARACTERS[entity] ?? entity)
}

/** A comment or tag as it may stand in HTML: an admitted tag with its admitted attributes, anything else as text. */
export function sanitizeHtmlTag(tagText: string): string {
  if (tagText.startsWith('<!--')) return escapeText(tagText)
  const closing = CLOSING_TAG.exec(tagText)?.[1]?.toLowerCase()
  if (closing) return htmlTagWhitelist.tags.has(closing) ? `</${closing}>` : escapeText(tagText)
  const opening = OPENING_TAG.exec(tagText)
  const name = opening?.[1]?.toLowerCase() ?? ''
  if (!htmlTagWhitelist.tags.has(name)) return escapeText(tagText)
  const rest = (opening?.[2] ?? '').trimEnd()
  const attributes = rest.endsWith('/') ? rest.slice(0, -1) : rest
  const kept = [...attributes.matchAll(ATTRIBUTE)].flatMap(([, attribute = '', ...values]) => {
    const key = attribute.toLowerCase()
    if (!htmlTagWhitelist.globalAttrs.has(key) && !htmlTagWhitelist.attrsByTag.get(name)?.has(key)) return []
    return [` ${key}="${escapeAttribute(values.find((value) => value !== undefined) ?? '')}"`]
  })
  return `<${name}${kept.join('')}${rest.endsWith('/') || VOID_TAGS.has(name) ? '/>' : '>'}`
}

function escapeText(text: string): string {
  return text.replace(/[&<>]/g, (character) => ENTITIES[character] ?? character)
}

function escapeAroundTags(text: string): string {
  let html = ''
  let done = 0
  let commentsEnd = true
  for (let open = text.indexOf('<'); open >= 0; open = text.indexOf('<', done)) {
    let end = -1
    if (commentsEnd && text.startsWith('<!--', open)) {
      end = text.indexOf('-->', open + 4)
      if (end < 0) commentsEnd = false
      else end += 3
    }
    if (end < 0) end = text.indexOf('>', open) + 1
    if (end === 0) break
    html += escapeText(text.slice(done, open)) + sanitizeHtmlTag(text.slice(open, end))
    done = end
  }
  return html + escapeText(text.slice(done))
}

/** As browsers read the reference: numbers without a character give U+FFFD, 128 to 159 mean Windows-1252. */
function characterOf(digits: string): string {
  const code = Number(digits)
  if (code >= 0x80 && code <= 0x9f) return new TextDecoder('windows-1252').decode(Uint8Array.of(code))
  return code === 0 || code > 0x10ffff || (code >= 0xd800 && code <= 0xdfff) ? '\uFFFD' : String.fromCodePoint(code)
}
