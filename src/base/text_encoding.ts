const SAMPLE_BYTES = 200_000
const UTF8_CHARACTERS = /[\xc2-\xdf][\x80-\xbf]|[\xe0-\xef][\x80-\xbf]{2}|[\xf0-\xf4][\x80-\xbf]{3}/g

/** The text of a file that does not name its encoding: Unicode, GBK or Big5. */
export const decodeText = (bytes: Uint8Array): string => new TextDecoder(encodingOf(bytes)).decode(bytes)

export function encodingOf(bytes: Uint8Array): string {
  const [a, b] = bytes
  if (a === 0xff && b === 0xfe) return 'utf-16le'
  if (a === 0xfe && b === 0xff) return 'utf-16be'
  const sample = bytes.subarray(0, SAMPLE_BYTES)
  const zeros = [0, 0]
  for (const [i, byte] of sample.entries()) if (!byte) zeros[i % 2] = (zeros[i % 2] ?? 0) + 1
  const [even = 0, odd = 0] = zeros
  // line ends and digits have a zero on one side, Chinese text seldom has any
  if (even + odd > sample.length / 1000) return even > odd ? 'utf-16be' : 'utf-16le'
  if (isUtf8(sample)) return 'utf-8'
  return isBig5(sample) ? 'big5' : 'gb18030'
}

/** Some bytes may be damaged. Of words in GBK or Big5, a third of the bytes look like characters of UTF-8, too. */
function isUtf8(bytes: Uint8Array): boolean {
  const text = Array.from(bytes, (byte) => String.fromCharCode(byte)).join('')
  const countOf = (pattern: RegExp) => text.match(pattern)?.join('').length ?? 0
  return countOf(UTF8_CHARACTERS) >= 0.8 * countOf(/[\x80-\xff]+/g)
}

/** Common characters have their second byte above 0xA0 in GBK; in Big5 every third lies below 0x7F. */
function isBig5(bytes: Uint8Array): boolean {
  let [pairs, low, outside] = [0, 0, 0]
  for (let i = 0; i + 1 < bytes.length; i++) {
    const [lead = 0, trail = 0] = [bytes[i], bytes[i + 1]]
    if (lead < 0x81) continue
    pairs += 1
    if (trail < 0x7f) low += 1
    else if (trail < 0xa1) outside += 1
    i += 1
  }
  return pairs > 0 && low / pairs > 0.15 && outside / pairs < 0.02
}
