/** The signature on every request to the core's local door, as the main process makes it and the core checks it. */
import { createHash, createHmac, randomBytes } from 'node:crypto'
import type { CoreRequestSignature } from '../page_records.ts'

/** Drawn anew for each start of the core; it never enters a page, a file or a log. */
export interface CoreSessionSecurity {
  readonly sessionToken: string
  readonly signSecret: string
  /** In ms. */
  readonly createdAt: number
}

export interface RequestToSign {
  readonly method?: string | undefined
  readonly path?: string | undefined
  /** Only a text counts; any other body is signed as the empty text. */
  readonly body?: unknown
  /** In place of a long body, which need not cross to the signer. */
  readonly bodySha256?: string | undefined
}

export const makeCoreSessionSecurity = (): CoreSessionSecurity => ({
  sessionToken: randomBytes(24).toString('hex'),
  signSecret: randomBytes(32).toString('hex'),
  createdAt: Date.now(),
})

/** The headers of exactly one request. */
export function signRequest(
  { sessionToken, signSecret }: CoreSessionSecurity,
  { method, path, body, bodySha256: known = '' }: RequestToSign,
): CoreRequestSignature {
  const timestamp = String(Date.now())
  const nonce = randomBytes(16).toString('hex')
  const bodySha256 = /^[0-9a-f]{64}$/.test(known) ? known : sha256Hex(typeof body === 'string' ? body : '')
  const canonical = canonicalRequest({ method, target: withoutOrigin(path ?? ''), timestamp, nonce, bodySha256 })
  return {
    Authorization: `Bearer ${sessionToken}`,
    'X-Core-Timestamp': timestamp,
    'X-Core-Nonce': nonce,
    'X-Core-Body-Sha256': bodySha256,
    'X-Core-Signature': hmacHex(signSecret, canonical),
  }
}

/** What is signed: five lines, in the words of the request itself. */
export function canonicalRequest(request: {
  method?: string | undefined
  target: string
  timestamp: string
  nonce: string
  bodySha256: string
}): string {
  const { method, target, timestamp, nonce, bodySha256 } = request
  return [(method || 'GET').toUpperCase(), canonicalPath(target), timestamp, nonce, bodySha256].join('\n')
}

export const sha256Hex = (content: string | Uint8Array): string => createHash('sha256').update(content).digest('hex')

export const hmacHex = (secret: string, text: string): string =>
  createHmac('sha256', secret).update(text, 'utf8').digest('hex')

/** Path and query; whatever follows a second "?" does not count, nor does an empty query. */
function canonicalPath(target: string): string {
  const [path = '', query = ''] = target.split('?')
  return `${path.startsWith('/') ? '' : '/'}${path}${query ? `?${query}` : ''}`
}

function withoutOrigin(path: string): string {
  if (!/^https?:\/\//i.test(path) || !URL.canParse(path)) return path
  const { pathname, search } = new URL(path)
  return pathname + search
}
