import { Router } from 'express'
import { fieldsOf } from '../../../../base/is_record.ts'
import { ResponseUtils } from '../common/response_utils.ts'
import type { AssistantHandlers } from './assistant_handler.ts'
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

export const opencode_router = Router({ caseSensitive: true })

// Requests are not traced: their bodies hold the user's words and API keys.
for (const [route, handler] of Object.entries(OpencodeController)) {
  const [method, pattern = ''] = route.split(' ')
  opencode_router[method === 'GET' ? 'get' : method === 'DELETE' ? 'delete' : 'post'](
    pattern,
    async (request, response) => {
      const path = Object.fromEntries(Object.entries(request.params).map(([name, value]) => [name, String(value)]))
      const data = await handler({ body: fieldsOf(request.body), query: request.query, path, request, response })
      if (!response.headersSent) response.send(ResponseUtils.success(data))
    },
  )
}
