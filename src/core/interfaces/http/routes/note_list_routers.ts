import { DirController } from '../controllers/dir_controller.ts'
import { NimbleController } from '../controllers/nimble_controller.ts'
import { NoteListController as List } from '../controllers/note_list_controller.ts'
import { RecycleController } from '../controllers/recycle_controller.ts'
import { TagController } from '../controllers/tag_controller.ts'
import { coreRouter } from './core_router.ts'

export const note_list_router = coreRouter('/list', {
  '/list': List.list,
  '/getPreviews': List.getPreviews,
  '/listInDirById': List.listInDirById,
  '/listTop': List.listTop,
  '/setTop': List.setTop,
  '/cancelTop': List.cancelTop,
  '/setEncrypt': List.setEncrypt,
  '/cancelEncrypt': List.cancelEncrypt,
  '/updateTag': List.updateTag,
  '/isNoteHasKeyword': List.isNoteHasKeyword,
  '/move': List.moveFolder,
  '/getById': List.getNoteById,
  '/renameNote': List.renameNote,
  '/updateNoteSort': List.updateNoteSort,
  '/updateNoteViewMode': List.updateNoteViewMode,
})

export const recycle_routers = coreRouter('/recycle', {
  '/listInRecycle': RecycleController.listInRecycle,
  '/recycleNote': RecycleController.recycleNote,
  '/recoverNote': RecycleController.recoverNote,
  '/removeNote': RecycleController.removeNote,
  '/removeAllNote': RecycleController.removeAllNote,
})

export const dir_routers = coreRouter('/dir', {
  '/list': DirController.list,
  '/listAll': DirController.listAll,
  '/create': DirController.create,
  '/rename': DirController.rename,
  '/delete': DirController.delete,
  '/removeToRecycle': DirController.removeToRecycle,
  '/updateSort': DirController.updateSort,
})

export const tag_routers = coreRouter('/tag', {
  '/list': TagController.list,
  '/create': TagController.create,
  '/rename': TagController.rename,
  '/delete': TagController.delete,
})

export const nimble_router = coreRouter('/nimble', {
  '/list': NimbleController.list,
  '/update': NimbleController.update,
  '/setIsTop': NimbleController.setIsTop,
  '/setIsDel': NimbleController.setIsDel,
  '/duringList': NimbleController.duringList,
})
