import { NoteHistoryController as History } from '../controllers/note_history_controller.ts'
import { coreRouter } from './core_router.ts'

export const noteHistoryRouter = coreRouter('/note-history', {
  capture: { method: 'post', handler: History.capture },
  list: { method: 'get', handler: History.list },
  read: { method: 'get', handler: History.read },
  'delete-version': { method: 'post', handler: History.deleteVersion },
  restore: { method: 'post', handler: History.restore },
  'create-rich-note': { method: 'post', handler: History.createRichNote },
  'create-mind-note': { method: 'post', handler: History.createMindNote },
})
