/** What the handlers of all features share: the check of parameters, and the envelope around result or failure. */
import { type RequestHandler, Router } from 'express'
import type { CoreAnswer } from '../../base/core_routes.ts'
import { isRecord } from '../../base/is_record.ts'
import type { OpenModelRoute } from '../../base/open_model_routes.ts'
import type { DirResult } from '../domains/note/service/dir_service.ts'
import { checkParams, requestFields } from '../interfaces/http/common/required.ts'
import { answerRecords } from '../interfaces/http/common/record_answer.ts'
import { ResponseUtils } from '../interfaces/http/common/response_utils.ts'

/** Query and body as one record. */
export type OpenModelParams = Readonly<Record<string, unknown>>
export type OpenModelHandler = (params: OpenModelParams, body: unknown) => CoreAnswer | Promise<CoreAnswer>

/** A failure that is answered with a code of its own instead of 500. */
export class OpenModelError extends Error {
  readonly code: number

  constructor(code: number, message: string) {
    super(message)
    this.code = code
  }
}

export const toError = (error: unknown): CoreAnswer<never> =>
  ResponseUtils.error(
    error instanceof OpenModelError ? error.code : ResponseUtils.CODE_ERROR,
    error instanceof Error ? error.message : '服务异常',
  )

/** The compiler sees to it that each route of the table has its handler. */
export function featureRouter<Path extends string>(
  routes: Readonly<Record<Path, OpenModelRoute>>,
  handlers: Readonly<Record<NoInfer<Path>, OpenModelHandler>>,
): Router {
  const router = Router({ caseSensitive: true })
  for (const path in routes) {
    const { method, required } = routes[path]
    router[method === 'GET' ? 'get' : method === 'POST' ? 'post' : 'all'](path, serve(handlers[path], required))
  }
  return router
}

/** Unlike the pages' routes these leave no trace of their parameters, which hold search words and note text. */
export function serve(handler: OpenModelHandler, required: OpenModelRoute['required'] = []): RequestHandler {
  return async (request, response) => {
    try {
      const refusal = checkParams(request, required)
      if (refusal) throw new Error(refusal)
      const params = requestFields(request)
      assertTexts(params, required)
      const answer = await handler(params, request.body)
      if (Array.isArray(answer.data))
        await answerRecords(response, answer.data, (item) => Buffer.from(JSON.stringify(item)))
      else response.send(answer)
    } catch (error) {
      if (!response.headersSent) response.send(toError(error))
    }
  }
}

/** A value that has no text would be stored as an empty one. */
function assertTexts(params: OpenModelParams, required: NonNullable<OpenModelRoute['required']>): void {
  for (const param of required) {
    const [key, isNeeded] = typeof param === 'string' ? [param, true] : [param.key, false]
    if (!toText(params[key]) && (isNeeded || isRecord(params[key]))) throw new Error(`参数${key}无效`)
  }
}

/** A refusal of a folder store is thrown with its text. */
export function accepted<T>(result: DirResult<T>): T {
  if ('refused' in result) throw new Error(result.refused)
  return result.data
}

/** The first of the values that is not empty, as text; fails as a missing parameter `name` when there is none. */
export function requiredText(name: string, ...values: unknown[]): string {
  const text = values.map(toText).find(Boolean)
  if (!text) throw new Error(`缺少参数${name}`)
  return text
}

/** A JSON body may give a number where a form gives text, and a list where a form has commas. */
export function toText(value: unknown): string {
  if (Array.isArray(value)) return value.map(toText).join(',')
  return typeof value === 'string' || typeof value === 'number' || typeof value === 'boolean' ? String(value) : ''
}

/** A field that is stored as JSON text, which a JSON body may also hold as it is. */
export const toJsonText = (value: unknown): string =>
  typeof value === 'object' && value !== null ? JSON.stringify(value) : toText(value)

/** Ids separated by commas, each once. */
export const toIdList = (value: unknown): string[] => [
  ...new Set(
    toText(value)
      .split(',')
      .flatMap((id) => id.trim() || []),
  ),
]

export function toOptionalTime(value: unknown): number | undefined {
  const text = toText(value).trim()
  return text && Number.isFinite(Number(text)) ? Number(text) : undefined
}

export function toOptionalBoolean(value: unknown): boolean | undefined {
  const word = toText(value).trim().toLowerCase()
  if (['1', 'true', 'yes', 'y', 'on'].includes(word)) return true
  return ['0', 'false', 'no', 'n', 'off'].includes(word) ? false : undefined
}
