import { type RequestHandler, Router, json, urlencoded } from 'express'
import type { OPEN_MODEL_NOTE_ROUTES } from '../../../../base/open_model_routes.ts'
import { hasSessionToken } from './core_auth_middleware.ts'
import { keepRawBody } from './raw_body.ts'

/** A batch of notes arrives as one form field each. */
const MAX_FORM_FIELDS = 100_000
/** A whole note comes in one request. */
const NEW_NOTE: keyof typeof OPEN_MODEL_NOTE_ROUTES = '/open-model-note/file/create'

const ofOurProgram = parserUpTo('50mb')
const ofNewNote = parserUpTo('5mb')
const ofOutsideTool = parserUpTo('1mb')

/** While a body is parsed the core does nothing else, so outside tools may send less than our own program. */
export const parseBody: RequestHandler = (request, response, next) => {
  const parser = hasSessionToken(request) ? ofOurProgram : request.path === NEW_NOTE ? ofNewNote : ofOutsideTool
  parser(request, response, next)
}

function parserUpTo(limit: string): RequestHandler {
  return Router().use(
    json({ limit, verify: keepRawBody }),
    urlencoded({ extended: true, limit, parameterLimit: MAX_FORM_FIELDS, verify: keepRawBody }),
  )
}
