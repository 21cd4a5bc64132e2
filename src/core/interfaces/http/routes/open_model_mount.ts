import type { NextFunction, Request, Response } from 'express'
import { OPEN_MODEL_SYNC_PATH, openModelLabel } from '../../../../base/open_model_routes.ts'
import { OPEN_MODEL_FEATURES } from '../../../../base/page_records.ts'
import { ResponseUtils } from '../common/response_utils.ts'
import { isFromWebPage } from '../server/foreign_request.ts'

const PREFIXES = [OPEN_MODEL_SYNC_PATH, ...OPEN_MODEL_FEATURES.map((feature) => `/${openModelLabel(feature)}`)]

/** Hands the requests of outside tools to their API, which is loaded at the first one. */
export async function openModelMount(request: Request, response: Response, next: NextFunction): Promise<void> {
  if (!PREFIXES.some((prefix) => `${request.path}/`.startsWith(`${prefix}/`))) return next()
  if (!isLocalProgram(request)) return void response.send(ResponseUtils.error(401, 'Unauthorized'))
  const { openModelRouter } = await import('../../../open_model/router.ts')
  openModelRouter(request, response, next)
}

/**
 * Stricter than for the core's other open routes, since these change notes at a GET: nothing that a browser sends passes,
 * not even "none", with which it opens a link of a mail or a PDF.
 */
function isLocalProgram(request: Request): boolean {
  const isLoopback = /^(::1|(::ffff:)?127\..*)$/.test(request.socket.remoteAddress ?? '')
  return isLoopback && !isFromWebPage(request) && request.get('Sec-Fetch-Site') === undefined
}
