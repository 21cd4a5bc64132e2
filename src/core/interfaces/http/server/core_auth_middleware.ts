import { timingSafeEqual } from 'node:crypto'
import type { Request, RequestHandler } from 'express'
import { isFromOwnUser } from '../../../../base/node/connection_owner.ts'
import { canonicalRequest, hmacHex, sha256Hex } from '../../../../base/node/core_request_signature.ts'
import { ResponseUtils } from '../common/response_utils.ts'
import { type CoreAuthRuntime, getCoreAuthRuntime, getRequestAuthMode, isCoreAuthEnabled } from './core_auth_runtime.ts'
import { isForeign } from './foreign_request.ts'
import { NonceCache } from './nonce_cache.ts'
import { rawBodyOf } from './raw_body.ts'

const nonceCache = new NonceCache()

interface Rejection {
  readonly code: number
  readonly msg: string
}

const UNAUTHORIZED: Rejection = { code: 401, msg: 'Unauthorized' }

/**
 * Stands before the body parsers, so that no stranger makes the core read and parse megabytes. The order of the checks,
 * here and in `coreAuthMiddleware`, decides which refusal a request gets.
 */
export const coreTokenMiddleware = guard((request, runtime) =>
  isCoreAuthEnabled(runtime) && hasSessionToken(request) ? undefined : UNAUTHORIZED,
)

/** Sent by our own program, whether or not its route needs that. */
function hasSessionToken(request: Request): boolean {
  const { sessionToken } = getCoreAuthRuntime()
  return sessionToken !== '' && isSame(request.get('Authorization'), `Bearer ${sessionToken}`)
}

/** Lets through what the main process has signed; behind `coreTokenMiddleware` and the body parsers. */
export const coreAuthMiddleware = guard((request, runtime) => checkSignature(request, runtime, Date.now()))

/** Public routes need no signature, but a website or another user of this computer gets into them with one only. */
function guard(check: (request: Request, runtime: CoreAuthRuntime) => Rejection | undefined): RequestHandler {
  return async (request, response, next) => {
    const runtime = getCoreAuthRuntime()
    const isPublic = getRequestAuthMode(request.method, request.path, runtime) === 'public'
    const isOpen = isPublic && !isForeign(request) && (await isFromOwnUser(request.socket))
    const rejection = isOpen ? undefined : check(request, runtime)
    if (rejection) response.send(ResponseUtils.error(rejection.code, rejection.msg))
    else next()
  }
}

function checkSignature(request: Request, runtime: CoreAuthRuntime, now: number): Rejection | undefined {
  const { signSecret, maxSkewMs, replayWindowMs } = runtime
  const timestamp = request.get('X-Core-Timestamp')
  const skew = Math.abs(now - Number(timestamp))
  if (!timestamp || !(skew <= maxSkewMs)) return { code: 401, msg: 'Request expired' }

  const nonce = request.get('X-Core-Nonce')
  if (!nonce || nonceCache.has(nonce, now, replayWindowMs)) return { code: 409, msg: 'Replay request' }

  const bodySha256 = request.get('X-Core-Body-Sha256')
  if (!isSame(bodySha256, sha256Hex(rawBodyOf(request)))) return { code: 401, msg: 'Body hash mismatch' }

  // what follows a second "?" is not signed, but the query parser would read it
  const hasUnsignedRest = request.originalUrl.split('?').length > 2
  const signed = canonicalRequest({ method: request.method, target: request.originalUrl, timestamp, nonce, bodySha256 })
  if (hasUnsignedRest || !isSame(request.get('X-Core-Signature'), hmacHex(signSecret, signed)))
    return { code: 401, msg: 'Signature invalid' }

  nonceCache.add(nonce, now)
  return undefined
}

/** In constant time for texts of one length. */
function isSame(given: string | undefined, expected: string): given is string {
  const [one, other] = [Buffer.from(given ?? '', 'utf8'), Buffer.from(expected, 'utf8')]
  return one.length === other.length && timingSafeEqual(one, other)
}
