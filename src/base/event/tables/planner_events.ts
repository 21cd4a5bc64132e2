/** To-dos, and the pop-ups that the editor opens for them; a `request` is JSON text. */
export interface PlannerEvents {
  'layer-time': [request: unknown]
  'layer-folder': [request: unknown]
  'layer-dialog-cancel': [request: unknown]
  'layer-things-update': [thing: unknown]
  sync_one_things: [thing: { localId: string | undefined }]
}
