import { Router } from 'express'
import { fieldsOf } from '../../../../base/is_record.ts'
import { ResponseUtils } from '../common/response_utils.ts'
import type { AssistantHandlers } from './assistant_handler.ts'

/** Requests are not traced: their bodies hold the user's words and API keys. */
export function assistantRouter(handlers: Partial<AssistantHandlers>): Router {
  const router = Router({ caseSensitive: true })
  for (const [route, handler] of Object.entries(handlers)) {
    const [method, pattern = ''] = route.split(' ')
    router[method === 'GET' ? 'get' : method === 'DELETE' ? 'delete' : 'post'](pattern, async (request, response) => {
      const path = Object.fromEntries(Object.entries(request.params).map(([name, value]) => [name, String(value)]))
      const data = await handler({ body: fieldsOf(request.body), query: request.query, path, request, response })
      if (!response.headersSent) response.send(ResponseUtils.success(data))
    })
  }
  return router
}
