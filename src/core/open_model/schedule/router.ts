import { OPEN_MODEL_SCHEDULE_ROUTES } from '../../../base/open_model_routes.ts'
import { featureRouter } from '../handler.ts'
import { OpenModelScheduleController } from './controller.ts'

export const openModelScheduleRouter = featureRouter(OPEN_MODEL_SCHEDULE_ROUTES, {
  '/open-model-schedule/health': OpenModelScheduleController.health,
  '/open-model-schedule/overview': OpenModelScheduleController.overview,
  '/open-model-schedule/item': OpenModelScheduleController.getItem,
  '/open-model-schedule/task/list': OpenModelScheduleController.getTaskList,
  '/open-model-schedule/nimble/list': OpenModelScheduleController.getNimbleList,
  '/open-model-schedule/nimble/detail': OpenModelScheduleController.getNimbleDetail,
  '/open-model-schedule/create': OpenModelScheduleController.create,
  '/open-model-schedule/update': OpenModelScheduleController.update,
  '/open-model-schedule/delete': OpenModelScheduleController.delete,
  '/open-model-schedule/operate': OpenModelScheduleController.operate,
})
