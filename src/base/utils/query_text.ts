/** Form and query texts. The same text is signed and sent, so both sides of every signed call use this module. */

export type QueryFields = Record<string, string | string[]>

/** A list gives one pair per element; what is no text, finite number or flag travels as an empty value. */
export function stringifyQuery(fields: object): string {
  return queryPairs(fields)
    .map(([name, value]) => `${encodeURIComponent(name)}=${encodeURIComponent(value)}`)
    .join('&')
}

/** What the other side reads from the text of these fields. */
export const queryFields = (fields: object): QueryFields => joinPairs(queryPairs(fields))

/** "+" is read as a space, and repeated names make a list. */
export const parseQuery = (text: string): QueryFields => joinPairs(new URLSearchParams(text))

function joinPairs(pairs: Iterable<readonly [name: string, value: string]>): QueryFields {
  const fields = new Map<string, string | string[]>()
  for (const [name, value] of pairs) {
    const earlier = fields.get(name)
    fields.set(name, earlier === undefined ? value : [earlier, value].flat())
  }
  return Object.fromEntries(fields)
}

function queryPairs(fields: object): (readonly [name: string, value: string])[] {
  return Object.entries(fields).flatMap(([name, value]) =>
    // half an emoji, as a cut text may end with, would make the encoder throw
    (Array.isArray(value) ? value : [value]).map(
      (one) => [name.toWellFormed(), queryValue(one).toWellFormed()] as const,
    ),
  )
}

function queryValue(value: unknown): string {
  if (typeof value === 'string') return value
  if (typeof value === 'boolean' || typeof value === 'bigint' || Number.isFinite(value)) return String(value)
  return ''
}
