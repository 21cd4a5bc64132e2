const PREFIX = 'strivo-'
const LETTERS = 'abcdefghijklmnopqrstuvwxyz0123456789'

/** The id of a new block: other parts know it by its exact length. */
export function generateId(): string {
  const bytes = crypto.getRandomValues(new Uint8Array(16))
  return PREFIX + Array.from(bytes, (byte) => LETTERS[byte % LETTERS.length]).join('')
}
