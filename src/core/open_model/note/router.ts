import { OPEN_MODEL_NOTE_ROUTES } from '../../../base/open_model_routes.ts'
import { featureRouter } from '../handler.ts'
import { OpenModelNoteController } from './controller.ts'

export const openModelNoteRouter = featureRouter(OPEN_MODEL_NOTE_ROUTES, {
  '/open-model-note/health': OpenModelNoteController.health,
  '/open-model-note/list': OpenModelNoteController.getList,
  '/open-model-note/fileList': OpenModelNoteController.getFileList,
  '/open-model-note/file/create': OpenModelNoteController.createFile,
  '/open-model-note/folder/create': OpenModelNoteController.createFolder,
  '/open-model-note/file/delete': OpenModelNoteController.deleteFile,
  '/open-model-note/folder/delete': OpenModelNoteController.deleteFolder,
  '/open-model-note/file/content': OpenModelNoteController.getFileContent,
  '/open-model-note/search': OpenModelNoteController.search,
  '/open-model-note/file/rename': OpenModelNoteController.renameFile,
  '/open-model-note/folder/rename': OpenModelNoteController.renameFolder,
  '/open-model-note/file/move': OpenModelNoteController.moveFile,
  '/open-model-note/folder/move': OpenModelNoteController.moveFolder,
})
