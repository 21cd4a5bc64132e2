import { SyncController } from '../controllers/sync_controller.ts'
import { coreRouter } from './core_router.ts'

export const sync_router = coreRouter('/sync', {
  '/status': { method: 'get', handler: SyncController.status },
  '/pushOneNote': SyncController.pushOneNote,
  '/downloadNote': SyncController.downloadNote,
  '/downloadNoteAttachments': SyncController.downloadNoteAttachments,
  '/shareNote': SyncController.shareNote,
  '/markNoteResErr': SyncController.markNoteResErr,
  '/marMixNoteAudioErr': SyncController.marMixNoteAudioErr,
})
