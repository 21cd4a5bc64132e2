import type { RequestHandler } from 'express'
import { CLI_DATA_ACCESS_DENIED_MESSAGE, isCliDataAccessAllowed } from '../../base/node/cli_settings.ts'
import { getDisabledMessage } from '../../base/node/open_model_config.ts'
import { openModelLabel } from '../../base/open_model_routes.ts'
import type { OpenModelFeature } from '../../base/page_records.ts'
import { UserContext } from '../platform/runtime/user_context.ts'
import { isOpenToCaller } from './caller.ts'
import { OpenModelError, toError } from './handler.ts'
import { OpenModelNoteIndexRuntime } from './note/search/runtime.ts'

export function guardFeature(feature: OpenModelFeature): RequestHandler {
  return (_request, response, next) => {
    // Only a search waits for the index to open.
    if (feature === 'note') void OpenModelNoteIndexRuntime.getInstance().syncFeatureState()
    const refusal = refusalOf(feature)
    if (refusal) response.send(toError(refusal))
    else next()
  }
}

/** Why the caller may not use the feature just now. */
export function refusalOf(feature: OpenModelFeature): OpenModelError | undefined {
  if (!isOpenToCaller(feature)) return new OpenModelError(503, getDisabledMessage(feature, openModelLabel(feature)))
  if (feature === 'book' || feature === 'common' || isCliDataAccessAllowed(feature, UserContext.getInstance()))
    return undefined
  return new OpenModelError(403, CLI_DATA_ACCESS_DENIED_MESSAGE)
}
