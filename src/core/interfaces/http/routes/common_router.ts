import { CommonController } from '../controllers/common_controller.ts'
import { coreRouter } from './core_router.ts'

export const common_router = coreRouter('/common', CommonController)
