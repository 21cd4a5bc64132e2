import { timingSafeEqual } from 'node:crypto'
import type { NextFunction, Request, Response } from 'express'
import { canonicalRequest, hmacHex, sha256Hex } from '../../../../base/node/core_request_signature.ts'
import { ResponseUtils } from '../common/response_utils.ts'
import { type CoreAuthRuntime, getCoreAuthRuntime, getRequestAuthMode, isCoreAuthEnabled } from './core_auth_runtime.ts'
import { NonceCache } from './nonce_cache.ts'
import { rawBodyOf } from './raw_body.ts'

const nonceCache = new NonceCache()

interface Rejection {
  readonly code: number
  readonly msg: string
}

const UNAUTHORIZED: Rejection = { code: 401, msg: 'Unauthorized' }

/** Lets through what the main process has signed, and what needs no signature. */
export function coreAuthMiddleware(request: Request, response: Response, next: NextFunction): void {
  const rejection = reject(request, getCoreAuthRuntime())
  if (rejection) response.send(ResponseUtils.error(rejection.code, rejection.msg))
  else next()
}

function reject(request: Request, runtime: CoreAuthRuntime): Rejection | undefined {
  if (getRequestAuthMode(request.method, request.path, runtime) === 'public' && !isForeign(request)) return undefined
  if (!isCoreAuthEnabled(runtime)) return UNAUTHORIZED
  return checkSignature(request, runtime, Date.now())
}

/**
 * A website in the user's browser, also one whose name points at this machine. It sends its own `Origin`, a sandboxed
 * frame "null", or at least its own host name; it gets in with a signature only.
 */
function isForeign({ headers: { origin, host } }: Request): boolean {
  return (origin !== undefined && origin !== 'file://') || (host !== undefined && !LOOPBACK_HOST.test(host))
}
const LOOPBACK_HOST = /^(localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/i

/** The order of the checks decides which refusal a request gets. */
function checkSignature(request: Request, runtime: CoreAuthRuntime, now: number): Rejection | undefined {
  const { sessionToken, signSecret, maxSkewMs, replayWindowMs } = runtime
  if (!isSame(request.get('Authorization'), `Bearer ${sessionToken}`)) return UNAUTHORIZED

  const timestamp = request.get('X-Core-Timestamp')
  const skew = Math.abs(now - Number(timestamp))
  if (!timestamp || !(skew <= maxSkewMs)) return { code: 401, msg: 'Request expired' }

  const nonce = request.get('X-Core-Nonce')
  if (!nonce || nonceCache.has(nonce, now, replayWindowMs)) return { code: 409, msg: 'Replay request' }

  const bodySha256 = request.get('X-Core-Body-Sha256')
  if (!isSame(bodySha256, sha256Hex(rawBodyOf(request)))) return { code: 401, msg: 'Body hash mismatch' }

  const signed = canonicalRequest({ method: request.method, target: request.originalUrl, timestamp, nonce, bodySha256 })
  if (!isSame(request.get('X-Core-Signature'), hmacHex(signSecret, signed)))
    return { code: 401, msg: 'Signature invalid' }

  nonceCache.add(nonce, now)
  return undefined
}

/** In constant time for texts of one length. */
function isSame(given: string | undefined, expected: string): given is string {
  const [one, other] = [Buffer.from(given ?? '', 'utf8'), Buffer.from(expected, 'utf8')]
  return one.length === other.length && timingSafeEqual(one, other)
}
