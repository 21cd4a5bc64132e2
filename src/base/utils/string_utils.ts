/** What the text functions read of a mind-map node; they never change one. */
export interface TextNode {
  readonly data?: { readonly text?: string; readonly _oldText?: string }
  readonly children?: readonly TextNode[]
}

/** Digits only; six of them unless told otherwise. */
export function randomString(count = 0): string {
  const length = count || 6
  let digits = ''
  while (digits.length < length)
    for (const byte of crypto.getRandomValues(new Uint8Array(length)))
      // 250 is the largest multiple of ten in a byte: beyond it some digits would come more often.
      if (byte < 250 && digits.length < length) digits += byte % 10
  return digits
}

/** Whatever the name says, no hexadecimal digits: the text as UTF-16 in the machine's byte order. */
export function strToHexCharCode(text: string): Uint8Array {
  return new Uint8Array(Uint16Array.from({ length: text.length }, (_, index) => text.charCodeAt(index)).buffer)
}

/** A parameter of the current page's address; empty when absent. */
export function getQueryString(name: string): string {
  const { location } = globalThis as { location?: { search: string } }
  return findParameter(location?.search.slice(1) ?? '', name)
}

/** A parameter of any address. Escaped reserved characters, such as "%2F", stay escaped. */
export function getUrlParamsString(url: string, name: string): string {
  return findParameter(url.slice(url.indexOf('?') + 1), name)
}

/** Drops line breaks, comments and blanks before tags. */
export function trimHtml(html: string): string {
  return html
    .replace(/\r?\n/g, '')
    .replace(/<!--[\s\S]*?-->/g, '')
    .replace(/\/\*[\s\S]*?\*\//g, '')
    .replace(/(?<! ) +(?=<)/g, '')
}

/** Escapes what has a meaning in regular expressions. */
export function Quote(text: string): string {
  return text.replace(/[.?*+^$[\]\\(){}|-]/g, String.raw`\$&`)
}

/** A title fit for a file name, in which no sign turns an ending around: "gpj.exe" would read "exe.jpg". */
export function pathFormat(title: unknown): string {
  if (typeof title !== 'string') return ''
  return title
    .replace(/\p{Bidi_Control}/gu, '')
    .replace(/[?":,()'&%#<>*\\/|]/g, (character) => FILE_NAME_CHARACTERS[character] ?? '-')
}

export function removeEmoji(text: string): string {
  return text
}

/** The beginning of a note's HTML; it may end inside a tag. */
export function summaryHtml(html: string): string {
  return html ? html.slice(0, 1500) : ''
}

/** The first 80 characters of a mind map's texts. */
export function summaryMind(root: TextNode): string {
  const texts: string[] = []
  let length = -1
  const visit = (node: TextNode): void => {
    if (length >= 80) return
    const text = nodeText(node)
    if (text) {
      texts.push(text)
      length += text.length + 1
    }
    node.children?.forEach(visit)
  }
  visit(root)
  return texts.join(' ').slice(0, 80)
}

export function getAllTexts(root: TextNode): string[] {
  const text = nodeText(root)
  return [...(text ? [text] : []), ...(root.children ?? []).flatMap(getAllTexts)]
}

export function escapeHtmlEntities(text: string): string {
  return text ? text.replace(/[&<>"’/]/g, (character) => HTML_ENTITIES[character] ?? character) : ''
}

/** A line of text as HTML. Its indentation and its double blanks stay, as code needs them. */
export const escapeLine = (line: string): string => keepBlanks(escapeHtmlEntities(line))

export const keepBlanks = (line: string): string => line.replaceAll('\t', '    ').replace(/^ | $| (?= )/g, '\u00A0')

/** At most `length` units, and never half a surrogate pair. */
export function cutText(text: string, length: number): string {
  if (text.length <= length) return text
  return text.slice(0, Math.max(0, length)).replace(/[\ud800-\udbff]$/, '')
}

/** Drops the half of a surrogate pair that any other cut has left. */
export const wholeCharacters = (text: string): string => text.replaceAll(/\p{Surrogate}/gu, '')

export const utf8Length = (text: string): number => new TextEncoder().encode(text).length

/** As much of the text's beginning as fits into so many bytes; no character is cut in two. */
export function cutToUtf8Length(text: string, bytes: number): string {
  return text.slice(0, new TextEncoder().encodeInto(text, new Uint8Array(Math.max(0, bytes))).read)
}

/** Lone surrogates, which cannot be encoded, become the replacement character. */
export function safeEncodeURIComponent(text: string): string {
  return text ? encodeURIComponent(text.toWellFormed()) : ''
}

const FILE_NAME_CHARACTERS: Readonly<Record<string, string>> = {
  '?': '？',
  '"': '“',
  ':': '：',
  ',': '，',
  '(': '（',
  ')': '）',
  "'": '`',
}

const HTML_ENTITIES: Readonly<Record<string, string>> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  '’': '&#x2019;',
  '/': '&#x2F;',
}

function findParameter(query: string, name: string): string {
  const start = `${name}=`
  const pair = query.split('&').find((one) => one.startsWith(start))
  return pair ? decodeURI(pair.slice(start.length)) : ''
}

function nodeText({ data }: TextNode): string {
  return data?.text || data?._oldText || ''
}
