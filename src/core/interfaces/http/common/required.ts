import type { Request, Response } from 'express'
import type { CoreAnswer, CoreRoute, CoreRoutes, ReceivedParams } from '../../../../base/core_routes.ts'
import { errorMessage } from '../../../../base/error_message.ts'
import { isRecord } from '../../../../base/is_record.ts'
import { maskValue } from '../../../../base/log_mask.ts'
import { LOG_ERR, logLine } from '../../../platform/logging/core_log.ts'
import { sendAnswer } from './content_answer.ts'
import { ResponseUtils } from './response_utils.ts'

/** The request of one route; `params` reads it. */
interface RouteRequest<R extends CoreRoute> extends Request {
  readonly route: { readonly of?: R }
}
type RouteResponse<R extends CoreRoute> = Response<CoreAnswer<CoreRoutes[R]['data']>>
/** What a route answers to its parameters. */
export type Answer<R extends CoreRoute> = (
  sent: ReceivedParams<R>,
) => CoreAnswer<CoreRoutes[R]['data']> | Promise<CoreAnswer<CoreRoutes[R]['data']>>
export type RouteHandler<R extends CoreRoute> = (request: RouteRequest<R>, response: RouteResponse<R>) => Promise<void>

type ParamName<R extends CoreRoute> = keyof CoreRoutes[R]['params'] & string
/** A name alone refuses the empty text; a default stands in for an absent parameter. */
type Spec<Name> = Name | { readonly key: Name; readonly default?: unknown; readonly noEmpty?: boolean }
export type ParamSpec<R extends CoreRoute> = Spec<ParamName<R>>

type Fields = Record<string, unknown>

/** Query and body as one record; a body field wins. */
export function params<R extends CoreRoute>(request: RouteRequest<R>): ReceivedParams<R> {
  return requestFields(request) as ReceivedParams<R>
}

export const requestFields = (request: Request): Fields => ({ ...request.query, ...bodyFields(request) })

/**
 * Guards a controller's handler: logs the request, answers for missing and empty parameters, and turns a failure of
 * the handler into an answer.
 */
export function Required<R extends CoreRoute>(
  specs: readonly ParamSpec<R>[],
  handler: RouteHandler<R>,
): RouteHandler<R> {
  return async (request, response) => {
    try {
      traceRequest(request, specs)
      const refusal = checkParams(request, specs)
      if (refusal) response.send(ResponseUtils.error(ResponseUtils.CODE_ERROR, refusal))
      else await handler(request, response)
    } catch (error) {
      LOG_ERR(`[http] ${request.method} ${request.path} failed`, error)
      if (response.headersSent) response.end()
      else response.status(502).send(ResponseUtils.error(ResponseUtils.CODE_ERROR, `服务异常${errorMessage(error)}`))
    }
  }
}

/** The same for a handler that needs no more than the parameters, and gives its answer. */
export const Answers = <R extends CoreRoute>(specs: readonly ParamSpec<R>[], answer: Answer<R>): RouteHandler<R> =>
  Required<R>(specs, answering(answer))

/** Without the guard. */
export function answering<R extends CoreRoute>(answer: Answer<R>): RouteHandler<R> {
  return async (request, response) => {
    await sendAnswer(response, await answer(params(request)))
  }
}

function traceRequest(request: Request, specs: readonly unknown[]): void {
  const [query, body, route] = [request.query, request.body as unknown, request.params].map((part) =>
    JSON.stringify(maskValue(part)),
  )
  const [path] = request.originalUrl.split('?')
  logLine('trace', 'info', `from ip:${request.ip},url:${path},query:${query},body:${body},params:${route}`)
  logLine('trace', 'info', JSON.stringify(specs))
}

/** Puts the defaults into the query, and gives the refusal of a missing or empty parameter. */
export function checkParams(request: Request, specs: readonly Spec<string>[]): string | undefined {
  const body = bodyFields(request)
  const query = ownQuery(request)
  for (const spec of specs) {
    const { key, noEmpty = true, ...rest } = typeof spec === 'string' ? { key: spec } : spec
    const hasDefault = 'default' in rest && rest.default !== undefined
    const source = Object.hasOwn(body, key) ? body : Object.hasOwn(query, key) ? query : undefined
    if (source) {
      if (source[key] === '' && noEmpty && !hasDefault) return `参数${key}为空`
    } else if (hasDefault) query[key] = rest.default
    else return `缺少参数${key}`
  }
  return undefined
}

/** The framework parses the query anew at each access; defaults need one that stays. */
function ownQuery(request: Request): Fields {
  const query: Fields = { ...request.query }
  Object.defineProperty(request, 'query', { value: query, configurable: true, enumerable: true })
  return query
}

const bodyFields = (request: Request): Fields => {
  const body: unknown = request.body
  return isRecord(body) ? body : {}
}
