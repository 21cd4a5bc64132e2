import { assistantRouter } from './assistant_router.ts'
import { AUTOMATION_ROUTES } from './automation_routes.ts'

export const automation_router = assistantRouter(AUTOMATION_ROUTES)
