import type { AssistantHandlers } from './assistant_handler.ts'
import { assistantRouter } from './assistant_router.ts'
import { AUTOMATION_ROUTES } from './automation_routes.ts'
import { CHAT_ROUTES } from './chat_routes.ts'
import { REMOTE_ROUTES } from './remote_routes.ts'
import { SETTINGS_ROUTES } from './settings_routes.ts'
import { SKILL_ROUTES } from './skill_routes.ts'
import { TURN_ROUTES } from './turn_routes.ts'

/** Does not compile while a route of the table has no handler. A new subject adds its line here. */
const OpencodeController: AssistantHandlers = {
  ...CHAT_ROUTES,
  ...SKILL_ROUTES,
  ...TURN_ROUTES,
  ...SETTINGS_ROUTES,
  ...AUTOMATION_ROUTES,
  ...REMOTE_ROUTES,
}

export const opencode_router = assistantRouter(OpencodeController)
