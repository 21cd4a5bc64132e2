import { DirController } from '../controllers/dir_controller.ts'
import { NimbleController } from '../controllers/nimble_controller.ts'
import { NoteListController } from '../controllers/note_list_controller.ts'
import { RecycleController } from '../controllers/recycle_controller.ts'
import { TagController } from '../controllers/tag_controller.ts'
import { coreRouter } from './core_router.ts'

const { moveFolder: move, getNoteById: getById, ...others } = NoteListController
export const note_list_router = coreRouter('/list', { ...others, move, getById })
export const recycle_routers = coreRouter('/recycle', RecycleController)
export const dir_routers = coreRouter('/dir', DirController)
export const tag_routers = coreRouter('/tag', TagController)
export const nimble_router = coreRouter('/nimble', NimbleController)
