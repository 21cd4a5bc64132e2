/** The editor's AI panels; each reports its result under its own name. */
export type AiModule = 'write_text' | 'record_summary' | 'record_focus'

/** The window's rich-text editor and the views that borrow it. */
export interface EditorEvents extends Record<AiModule, [result: unknown]> {
  /** The assistant's workspace names itself as `source`, and gives the editor's `rect`. */
  'show-mce': [request?: unknown]
  'hide-mce': [request?: unknown]
  click_mceditor: []
  click_mceditor_fns: []
  'mce-content-input': [change: { session: unknown }]
  'mce-content-changed': [change: { reason: string; session: unknown }]
  'save-rich': [request: { noteId: string | undefined; session?: unknown }]
  'mentra-note-workspace-save-request': [change: { reason: string; session: unknown }]
  'layer-change-mceStyleTab': [tab: unknown]
  'layer-toggle-mceStyle': [style: unknown]
  'meeting-generate-result': [result: unknown]
  'weekly-report-generate-result': [result: unknown]
  'weekly-report-notify-ids': [ids: unknown]
  'generate-report-manually': []
}
