import type { IncomingMessage } from 'node:http'
import { LOOPBACK_HOST } from '../../../../base/loopback_host.ts'

/** A page on another port of this machine counts as "same-site". */
const FROM_OTHER_ORIGIN = /^(cross|same)-site$/i

/**
 * Sent by a page in a browser, our own pages too. A script's request has an `Origin`; a picture or a link has none,
 * but `Sec-Fetch-Site`; and a site whose name points at this machine sends that name as `Host`.
 */
export function isFromWebPage({ headers }: Pick<IncomingMessage, 'headers'>): boolean {
  return (
    headers.origin !== undefined || FROM_OTHER_ORIGIN.test(headers['sec-fetch-site'] ?? '') || hasForeignHost(headers)
  )
}

/** Sent by a page in a browser, and not by a script of our own pages; a sandboxed frame's origin is "null". */
export function isForeign(request: Pick<IncomingMessage, 'headers'>): boolean {
  const { headers } = request
  return headers.origin === 'file://' ? hasForeignHost(headers) : isFromWebPage(request)
}

const hasForeignHost = ({ host }: IncomingMessage['headers']): boolean =>
  host !== undefined && !LOOPBACK_HOST.test(host)
