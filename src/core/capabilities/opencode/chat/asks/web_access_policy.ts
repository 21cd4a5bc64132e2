/** The assistant fetches only pages whose address the user has written in this turn's message, and never searches the web. */
import { trimText } from '../../common/text_utils.ts'
import type { PermissionAsk } from './permission_ask.ts'

const MAX_ADDRESS_CHARS = 2000
const MAX_SEARCHED_CHARS = 20_000
const ADDRESS = /(?<!\w)(?:https?:\/\/|www\.)[^\s<>"'`，。！？、）)\]}]+/gi
const LEADING_MARKS = /^[<("'[\s]+/
const TRAILING_MARKS = /[>)"'\]\s]+$/
const TRAILING_FULL_WIDTH_MARKS = /[，。！？、；：]+$/

/** Empty for anything but an http address; the fragment is left out. */
export function normalizeWebfetchUrl(value: unknown): string {
  const text = trimText(value, MAX_ADDRESS_CHARS)
    .replace(LEADING_MARKS, '')
    .replace(TRAILING_MARKS, '')
    .replace(TRAILING_FULL_WIDTH_MARKS, '')
  const address = /^www\./i.test(text) ? `https://${text}` : text
  if (!/^https?:\/\//i.test(address) || !URL.canParse(address)) return ''
  const url = new URL(address)
  url.hash = ''
  return url.href
}

export function extractExplicitWebfetchUrlsFromText(text: unknown): string[] {
  const found = trimText(text, MAX_SEARCHED_CHARS).match(ADDRESS) ?? []
  return [...new Set(found.map(normalizeWebfetchUrl).filter(Boolean))]
}

export const isWebAccessPermissionEvent = ({ permission }: PermissionAsk): boolean =>
  permission === 'webfetch' || permission === 'websearch'

export function shouldAllowExplicitWebfetchPermission(
  { permission, patterns, metadata }: PermissionAsk,
  written: readonly string[],
): boolean {
  // Whole texts: the address that a search finds in "https://a.com).evil.com" may be the user's own.
  const addresses = [...patterns, metadata.url].filter(Boolean)
  const isWritten = addresses.every((address) => written.includes(normalizeWebfetchUrl(address)))
  return permission === 'webfetch' && addresses.length > 0 && isWritten
}
