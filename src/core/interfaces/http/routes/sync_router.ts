import { SyncController } from '../controllers/sync_controller.ts'
import { coreRouter } from './core_router.ts'

export const sync_router = coreRouter(
  '/sync',
  Object.assign({}, SyncController, { status: { method: 'get', handler: SyncController.status } }),
)
