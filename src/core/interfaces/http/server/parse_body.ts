import { Router, json, urlencoded } from 'express'
import { keepRawBody } from './raw_body.ts'

/** A batch of notes arrives as one form field each. */
const MAX_FORM_FIELDS = 100_000
const OPTIONS = { limit: '50mb', verify: keepRawBody }

export const parseBody = Router().use(
  json(OPTIONS),
  urlencoded({ ...OPTIONS, extended: true, parameterLimit: MAX_FORM_FIELDS }),
)
