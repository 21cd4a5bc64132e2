import { OPEN_MODEL_OFFICE_ROUTES } from '../../../base/open_model_routes.ts'
import { featureRouter } from '../handler.ts'
import { OpenModelOfficeController } from './controller.ts'

export const openModelOfficeRouter = featureRouter(OPEN_MODEL_OFFICE_ROUTES, {
  '/open-model-office/health': OpenModelOfficeController.health,
  '/open-model-office/list': OpenModelOfficeController.list,
  '/open-model-office/document/content': OpenModelOfficeController.readDocument,
  '/open-model-office/document/rename': OpenModelOfficeController.renameDocument,
  '/open-model-office/document/move': OpenModelOfficeController.moveDocument,
  '/open-model-office/document/delete': OpenModelOfficeController.deleteDocument,
  '/open-model-office/folder/create': OpenModelOfficeController.createFolder,
  '/open-model-office/folder/rename': OpenModelOfficeController.renameFolder,
  '/open-model-office/folder/move': OpenModelOfficeController.moveFolder,
  '/open-model-office/folder/delete': OpenModelOfficeController.deleteFolder,
})
