/** The editor's AI panels; each reports its result under its own name. */
export type AiModule = 'write_text' | 'record_summary' | 'record_focus'

/** How the writing of a text has ended. */
export interface AiResult {
  /** An `AI_CODE`, or another one that the service gave. */
  readonly code: number
  /** Names the text in the user's feedback; empty when there is none. */
  readonly sid: string
  readonly msg: string
}

/** In px of the window. */
export interface WindowRect {
  readonly left: number
  readonly top: number
  readonly width: number
  readonly height: number
}

/** Where the shared editor stands while the assistant's workspace uses it. */
export interface EditorPlacement {
  readonly source: 'mentra-note-workspace'
  readonly rect: WindowRect
}

/**
 * The window's rich-text editor and the views that borrow it. Those that name the editor's session are declared
 * beside it.
 */
export interface EditorEvents extends Record<AiModule, [result: AiResult]> {
  'show-mce': [placement?: EditorPlacement]
  'hide-mce': [request?: Pick<EditorPlacement, 'source'>]
  click_mceditor: []
  click_mceditor_fns: []
  'layer-change-mceStyleTab': [tab: number]
  /** "1" official, "2" elegant. */
  'layer-toggle-mceStyle': [style: '1' | '2']
  'meeting-generate-result': [result: AiResult]
  'weekly-report-generate-result': [result: AiResult]
  /** Ids of notes, joined by ",". */
  'weekly-report-notify-ids': [ids: string]
  'generate-report-manually': []
}
