import type { ScheduleRecord } from '../../model/schedule_model.ts'

/** To-dos, and the pop-ups that the editor opens for them; a `request` is JSON text: { rect, thing }. */
export interface PlannerEvents {
  'layer-time': [request: string]
  'layer-folder': [request: string]
  'layer-dialog-cancel': [request: string]
  /** In the core: events as they are stored now, also deleted ones; their days wait for a push. */
  'events-changed': [events: readonly ScheduleRecord[]]
  sync_one_things: [thing: { localId: string | undefined }]
}
