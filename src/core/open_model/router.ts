import { type RequestHandler, Router } from 'express'
import { CLI_DATA_ACCESS_DENIED_MESSAGE, isCliDataAccessAllowed } from '../../base/node/cli_settings.ts'
import { getDisabledMessage, isEnabled } from '../../base/node/open_model_config.ts'
import { OPEN_MODEL_SYNC_PATH, openModelLabel } from '../../base/open_model_routes.ts'
import { OPEN_MODEL_FEATURES, type OpenModelFeature } from '../../base/page_records.ts'
import { ResponseUtils } from '../interfaces/http/common/response_utils.ts'
import { UserContext } from '../platform/runtime/user_context.ts'
import { OpenModelController } from './controller.ts'
import { openModelNoteRouter } from './note/router.ts'
import { OpenModelNoteIndexRuntime } from './note/search/runtime.ts'

/** Every route of the API for outside tools. The mount has refused web pages already. */
export const openModelRouter = Router({ caseSensitive: true })

openModelRouter.all(OPEN_MODEL_SYNC_PATH, (_request, response) => void response.send(OpenModelController.sync()))
for (const feature of OPEN_MODEL_FEATURES) openModelRouter.use(`/${openModelLabel(feature)}`, guardFeature(feature))
openModelRouter.use(openModelNoteRouter)

function guardFeature(feature: OpenModelFeature): RequestHandler {
  const isAllowed = () =>
    feature === 'book' || feature === 'common' || isCliDataAccessAllowed(feature, UserContext.getInstance())
  return (_request, response, next) => {
    // Only a search waits for the index to open.
    if (feature === 'note') void OpenModelNoteIndexRuntime.getInstance().syncFeatureState()
    if (!isEnabled(feature))
      response.send(ResponseUtils.error(503, getDisabledMessage(feature, openModelLabel(feature))))
    else if (!isAllowed()) response.send(ResponseUtils.error(403, CLI_DATA_ACCESS_DENIED_MESSAGE))
    else next()
  }
}
