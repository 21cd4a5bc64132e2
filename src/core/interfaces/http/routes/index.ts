import { ASSISTANT_ROUTE_PREFIX } from '../../../../base/assistant/assistant_routes.ts'
import { shouldDisableOpenModelServiceFromArgs } from '../../../../base/node/open_model_config.ts'
import { book_router } from './book_router.ts'
import { common_router } from './common_router.ts'
import { mountAll } from './core_router.ts'
import { mentra_chat_local_router } from './mentra_chat_local_router.ts'
import { note_content_router } from './note_content_router.ts'
import { noteHistoryRouter } from './note_history_router.ts'
import { dir_routers, nimble_router, note_list_router, recycle_routers, tag_routers } from './note_list_routers.ts'
import { openModelMount } from './open_model_mount.ts'
import { opencodeMount } from './opencode_mount.ts'
import { schedule_report_router, schedule_router } from './schedule_routers.ts'
import { sync_router } from './sync_router.ts'
import { things_router } from './things_router.ts'

/** Every router of the core, in the order in which they are asked. A new subject adds its line here. */
export const routes = mountAll([
  note_content_router,
  noteHistoryRouter,
  note_list_router,
  recycle_routers,
  dir_routers,
  tag_routers,
  nimble_router,
  schedule_router,
  schedule_report_router,
  things_router,
  book_router,
  mentra_chat_local_router,
  sync_router,
  common_router,
])
if (!shouldDisableOpenModelServiceFromArgs()) routes.use(openModelMount)
routes.use(ASSISTANT_ROUTE_PREFIX, opencodeMount)
