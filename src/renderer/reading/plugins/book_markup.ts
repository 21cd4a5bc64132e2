/** Reads the markup of a book's documents, which is rarely as strict as it should be. */

const VOID_TAGS = 'area|base|br|col|embed|hr|img|input|link|meta|param|source|track|wbr'
/** In HTML such an element would go on to the end of its parent. */
const CLOSED_IN_ITSELF = new RegExp(String.raw`<(?!(?:${VOID_TAGS})\b)([a-z][\w:.-]*)((?:\s[^<>]*?)?)/>`, 'gi')

/** A document that loads and runs nothing. */
export const parseHtml = (text: string): Document =>
  new DOMParser().parseFromString(text.replaceAll(CLOSED_IN_ITSELF, '<$1$2></$1>'), 'text/html')

export function parseXml(text: string): Document {
  const document = new DOMParser().parseFromString(text.trimStart(), 'application/xml')
  // a stray sign spoils a whole XML document; as HTML the rest of it can still be read
  return document.getElementsByTagName('parsererror').length ? parseHtml(text) : document
}

export function decodeXml(buffer: ArrayBuffer): string {
  const bytes = new Uint8Array(buffer)
  const [a, b] = bytes
  if (a === 0xff && b === 0xfe) return new TextDecoder('utf-16le').decode(bytes)
  if (a === 0xfe && b === 0xff) return new TextDecoder('utf-16be').decode(bytes)
  const start = new TextDecoder('latin1').decode(bytes.subarray(0, 1024))
  const named = /^[^<]*<\?xml[^>]*encoding\s*=\s*["']([\w-]+)["']/i.exec(start)?.[1]
  try {
    return new TextDecoder(named ?? 'utf-8').decode(bytes)
  } catch {
    return new TextDecoder().decode(bytes) // an encoding that nobody knows
  }
}
