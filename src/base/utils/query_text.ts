/** Form and query texts. The same text is signed and sent, so both sides of every signed call use this module. */

export type QueryFields = Record<string, string | string[]>

/** A list gives one pair per element; what is no text, finite number or flag travels as an empty value. */
export function stringifyQuery(fields: object): string {
  return Object.entries(fields)
    .flatMap(([name, value]) => (Array.isArray(value) ? value : [value]).map((one) => [name, queryValue(one)] as const))
    .map(([name, value]) => `${encode(name)}=${encode(value)}`)
    .join('&')
}

/** "+" reads as a space; a name that occurs more than once gives a list. */
export function parseQuery(text: string): QueryFields {
  const fields = new Map<string, string | string[]>()
  for (const [name, value] of new URLSearchParams(text)) {
    const earlier = fields.get(name)
    fields.set(name, earlier === undefined ? value : [earlier, value].flat())
  }
  return Object.fromEntries(fields)
}

function queryValue(value: unknown): string {
  if (typeof value === 'string') return value
  if (typeof value === 'boolean' || typeof value === 'bigint' || Number.isFinite(value)) return String(value)
  return ''
}

// half an emoji, as a cut text may end with, would make the encoder throw
const encode = (text: string): string => encodeURIComponent(text.toWellFormed())
