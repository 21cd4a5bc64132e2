/** "<" alone is escaped. */
export const encodelg = (text: string): string => text.replace(/</g, '&lt;')

/** Leaves full screen where the page can; tells whether it could. */
export function exitFullscreen(): boolean {
  if (typeof document.exitFullscreen !== 'function') return false
  document.exitFullscreen().catch(() => {}) // it was not in full screen
  return true
}

/** An ordering by the field `key`, the greatest first; values that read as numbers compare as numbers. */
export function compareObj<K extends string>(key: K) {
  return (a: Readonly<Record<K, unknown>>, b: Readonly<Record<K, unknown>>): number => {
    const [left, right] = [a[key], b[key]]
    const areNumbers = [left, right].every((value) => value !== '' && value !== null && !Number.isNaN(Number(value)))
    if (areNumbers) return Number(right) - Number(left)
    const [first, second] = [String(left), String(right)]
    return first === second ? 0 : first > second ? -1 : 1
  }
}

interface AddressParts {
  href: string
  protocol: string
  host: string
  hostname: string
  port: string | undefined
  pathname: string
  search: string
  hash: string
}

/** The parts of a web address; nothing for any other text. */
export function getLocation(address: string): AddressParts | undefined {
  const match = /^(https?:)\/\/(([^:/?#]*)(?::(\d+))?)([^?#]*)(\?[^#]*|)(#.*|)$/.exec(address)
  if (!match) return undefined
  const [href, protocol = '', host = '', hostname = '', port, pathname = '', search = '', hash = ''] = match
  return { href, protocol, host, hostname, port, pathname, search, hash }
}

/** The page's content can no longer be dragged. */
export function listenDrag(): void {
  document.addEventListener('dragstart', (event) => event.preventDefault())
}
