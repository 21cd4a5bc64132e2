/** Whose request is being served: that of a program on this computer, or of one of the assistant's own tools. */
import { AsyncLocalStorage } from 'node:async_hooks'
import { randomBytes, timingSafeEqual } from 'node:crypto'
import type { RequestHandler } from 'express'
import { isEnabled } from '../../base/node/open_model_config.ts'
import type { OpenModelFeature } from '../../base/page_records.ts'

/** New in every core. The assistant's tools send it as `Authorization: Bearer`. */
export const ASSISTANT_TOOLS_KEY = randomBytes(24).toString('hex')

const EXPECTED = Buffer.from(`Bearer ${ASSISTANT_TOOLS_KEY}`)
const assistantCall = new AsyncLocalStorage<true>()

export const recogniseAssistant: RequestHandler = (request, _response, next) => {
  const given = Buffer.from(request.get('Authorization') ?? '')
  const isAssistant = given.length === EXPECTED.length && timingSafeEqual(given, EXPECTED)
  if (isAssistant) assistantCall.run(true, next)
  else next()
}

/** The switches are for programs of other makers: what they close stays open to the user's own assistant. */
export const isOpenToCaller = (feature: OpenModelFeature): boolean =>
  assistantCall.getStore() === true || isEnabled(feature)
