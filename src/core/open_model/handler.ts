/** What the handlers of all features share: the check of parameters, and the envelope around result or failure. */
import type { RequestHandler } from 'express'
import type { CoreAnswer } from '../../base/core_routes.ts'
import type { OpenModelRoute } from '../../base/open_model_routes.ts'
import { checkParams, requestFields } from '../interfaces/http/common/required.ts'
import { ResponseUtils } from '../interfaces/http/common/response_utils.ts'

/** Query and body as one record. */
export type OpenModelParams = Readonly<Record<string, unknown>>
export type OpenModelHandler = (params: OpenModelParams) => CoreAnswer | Promise<CoreAnswer>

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

/** Unlike the pages' routes these leave no trace of their parameters, which hold search words and note text. */
export function serve({ required = [] }: OpenModelRoute, handler: OpenModelHandler): RequestHandler {
  return async (request, response) => {
    try {
      const refusal = checkParams(request, required)
      if (refusal) throw new Error(refusal)
      response.send(await handler(requestFields(request)))
    } catch (error) {
      response.send(toError(error))
    }
  }
}

/** A JSON body may give a number where a form gives text, and a list where a form has commas. */
export function toText(value: unknown): string {
  if (Array.isArray(value)) return value.map(toText).join(',')
  return typeof value === 'string' || typeof value === 'number' || typeof value === 'boolean' ? String(value) : ''
}

export function toOptionalTime(value: unknown): number | undefined {
  const text = toText(value).trim()
  return text && Number.isFinite(Number(text)) ? Number(text) : undefined
}

export function toOptionalBoolean(value: unknown): boolean | undefined {
  const word = toText(value).trim().toLowerCase()
  if (['1', 'true', 'yes', 'y', 'on'].includes(word)) return true
  return ['0', 'false', 'no', 'n', 'off'].includes(word) ? false : undefined
}
