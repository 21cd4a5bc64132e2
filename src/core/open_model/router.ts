import { Router } from 'express'
import { OPEN_MODEL_SYNC_PATH, openModelLabel } from '../../base/open_model_routes.ts'
import { OPEN_MODEL_FEATURES } from '../../base/page_records.ts'
import { OpenModelBookController, openModelBookRouter } from './book/controller.ts'
import { OpenModelCommonController, openModelCommonRouter } from './common/controller.ts'
import { recogniseAssistant } from './caller.ts'
import { OpenModelController } from './controller.ts'
import { guardFeature } from './guard.ts'
import { serve } from './handler.ts'
import { openModelNoteRouter } from './note/router.ts'
import { openModelOfficeRouter } from './office/router.ts'
import { openModelScheduleRouter } from './schedule/router.ts'

/** Every route of the API for outside tools. The mount has refused web pages already. */
export const openModelRouter = Router({ caseSensitive: true })

openModelRouter.use(recogniseAssistant)

// These answer whatever is switched off.
openModelRouter.all(OPEN_MODEL_SYNC_PATH, serve(OpenModelController.sync))
openModelRouter.all('/open-model-book/health', serve(OpenModelBookController.health))
openModelRouter.all('/open-model-common/health', serve(OpenModelCommonController.health))

for (const feature of OPEN_MODEL_FEATURES) openModelRouter.use(`/${openModelLabel(feature)}`, guardFeature(feature))
openModelRouter.use(
  openModelNoteRouter,
  openModelBookRouter,
  openModelOfficeRouter,
  openModelCommonRouter,
  openModelScheduleRouter,
)
