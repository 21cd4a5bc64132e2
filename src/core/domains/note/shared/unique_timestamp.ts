let last = 0

/** Now in ms, and never the same twice: for names made of a time. */
export function uniqueTimestamp(): number {
  last = Math.max(Date.now(), last + 1)
  return last
}
