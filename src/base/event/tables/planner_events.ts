import type { ScheduleRecord } from '../../model/schedule_model.ts'

/** To-dos, and the pop-ups that the editor opens for them; a `request` is JSON text. */
export interface PlannerEvents {
  'layer-time': [request: unknown]
  'layer-folder': [request: unknown]
  'layer-dialog-cancel': [request: unknown]
  'layer-things-update': [thing: unknown]
  /** In the core: events as they are stored now, also deleted ones; their days wait for a push. */
  'events-changed': [events: readonly ScheduleRecord[]]
  sync_one_things: [thing: { localId: string | undefined }]
}
