import { SyncController } from '../controllers/sync_controller.ts'
import { coreRouter } from './core_router.ts'

export const sync_router = coreRouter('/sync', {
  '/status': { method: 'get', handler: SyncController.status },
  '/hasUnsentChanges': SyncController.hasUnsentChanges,
  '/pushOneNote': SyncController.pushOneNote,
  '/downloadNote': SyncController.downloadNote,
  '/downloadNoteAttachments': SyncController.downloadNoteAttachments,
  '/shareNote': SyncController.shareNote,
  '/markNoteResErr': SyncController.markNoteResErr,
  '/marMixNoteAudioErr': SyncController.marMixNoteAudioErr,
  '/syncThings': SyncController.syncThings,
  '/pushOneThings': SyncController.pushOneThings,
  '/pushOneThingsDir': SyncController.pushOneThingsDir,
  '/syncBook': SyncController.syncBook,
  '/pushOneBook': SyncController.pushOneBook,
  '/pushOneBookDir': SyncController.pushOneBookDir,
  '/syncSchedule': SyncController.syncSchedule,
  '/pushOneSchedule': SyncController.pushOneSchedule,
})
