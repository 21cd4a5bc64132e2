import { ThingsController } from '../controllers/things_controller.ts'
import { ThingsDirController } from '../controllers/things_dir_controller.ts'
import { coreRouter } from './core_router.ts'

export const things_router = coreRouter('/things', Object.assign({}, ThingsController, ThingsDirController))
