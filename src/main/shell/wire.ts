/**
 * The text form of messages between pages and main process: JSON in which bytes stand as {$bytes: base64} and an
 * absent element of a list as {$absent: true}. in_page/page_host.ts writes and reads the same form.
 */
export function encode(value: unknown): string {
  return JSON.stringify(value, function (this: Record<string, unknown>, key, encoded: unknown) {
    // a Buffer has turned itself into a list of numbers by now, so look at the original
    const original = this[key]
    if (original instanceof Uint8Array) {
      return { $bytes: Buffer.from(original.buffer, original.byteOffset, original.byteLength).toString('base64') }
    }
    if (original === undefined && Array.isArray(this)) return { $absent: true }
    return encoded
  })
}

export function decode(text: string): unknown {
  return JSON.parse(text, (_key, value: unknown) => {
    if (typeof value !== 'object' || value === null) return value
    if ('$bytes' in value && typeof value.$bytes === 'string') return Buffer.from(value.$bytes, 'base64')
    return '$absent' in value ? undefined : value
  })
}
