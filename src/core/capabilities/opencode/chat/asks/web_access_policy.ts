/** The assistant fetches only pages whose address the user has written in this turn's message, and never searches the web. */
import { isLocalApi } from '../../../../../base/loopback_host.ts'
import { findStructuralBoundary } from '../../../../../base/utils/bracket_end.ts'
import { trimText } from '../../common/text_utils.ts'
import type { PermissionAsk } from './permission_ask.ts'

const MAX_SEARCHED_CHARS = 20_000
const ADDRESS = /(?<!\w)(?:https?:\/\/|www\.)[^\s<>"“”`，。！？、；：]+/gi
/** What may end the sentence around an address. */
const SENTENCE_MARKS = /[.,;:!?'…]+$/

/** The address that a request goes to; undefined for anything but http. The fragment never leaves this computer. */
function normalizeWebfetchUrl(text: unknown): string | undefined {
  if (typeof text !== 'string') return undefined
  const address = /^www\./i.test(text) ? `https://${text}` : text
  if (!/^https?:\/\//i.test(address) || !URL.canParse(address)) return undefined
  const url = new URL(address)
  // The user may have pasted a text that holds it.
  if (isLocalApi(url)) return undefined
  url.hash = ''
  return url.href
}

/** Chinese follows an address without a blank, and may also be part of it: both readings are the user's own words. */
export function extractExplicitWebfetchUrlsFromText(text: unknown): string[] {
  const runs = trimText(text, MAX_SEARCHED_CHARS).match(ADDRESS) ?? []
  const readings = runs.flatMap((run) => [run, run.replace(/\P{ASCII}.*$/su, '')])
  return [
    ...new Set(
      readings.flatMap(
        (run) => normalizeWebfetchUrl(run.slice(0, findStructuralBoundary(run)).replace(SENTENCE_MARKS, '')) ?? [],
      ),
    ),
  ]
}

export const isWebAccessPermissionEvent = ({ permission }: PermissionAsk): boolean =>
  permission === 'webfetch' || permission === 'websearch'

/** An address counts as it would be requested, to the letter: each sign that a page may choose could carry something out. */
export function shouldAllowExplicitWebfetchPermission(
  { permission, patterns, metadata }: PermissionAsk,
  written: readonly string[],
): boolean {
  const addresses = [...patterns, metadata.url].filter(Boolean).map(normalizeWebfetchUrl)
  const isWritten = addresses.every((address) => address !== undefined && written.includes(address))
  return permission === 'webfetch' && addresses.length > 0 && isWritten
}
