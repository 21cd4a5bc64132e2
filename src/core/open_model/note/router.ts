import { Router } from 'express'
import { OPEN_MODEL_NOTE_ROUTES } from '../../../base/open_model_routes.ts'
import { type OpenModelHandler, serve } from '../handler.ts'
import { OpenModelNoteController } from './controller.ts'

export const openModelNoteRouter = Router({ caseSensitive: true })

const route = (path: keyof typeof OPEN_MODEL_NOTE_ROUTES, handler: OpenModelHandler) =>
  openModelNoteRouter.all(path, serve(OPEN_MODEL_NOTE_ROUTES[path], handler))

route('/open-model-note/health', OpenModelNoteController.health)
route('/open-model-note/list', OpenModelNoteController.getList)
route('/open-model-note/fileList', OpenModelNoteController.getFileList)
route('/open-model-note/file/content', OpenModelNoteController.getFileContent)
route('/open-model-note/search', OpenModelNoteController.search)
