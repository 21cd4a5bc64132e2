import { DeviceNoteController } from '../controllers/device_note_controller.ts'
import { MixtureNoteController } from '../controllers/mixture_note_controller.ts'
import { NoteContentController } from '../controllers/note_content_controller.ts'
import { coreRouter } from './core_router.ts'

export const note_content_router = coreRouter(
  '/note',
  Object.assign({}, DeviceNoteController, MixtureNoteController, NoteContentController, {
    saveRecordNote: { method: ['get', 'post'], handler: DeviceNoteController.saveRecordNote },
  }),
)
